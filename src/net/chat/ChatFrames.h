#pragma once

#include "engine/Engine.h"

/// The chat server's format: a length of four blank-padded digits, then that many bytes of UTF-8.
class ChatFrames {
public:
  static constexpr size_t header_length = 4;
  static constexpr size_t max_body_length = 512;

  struct Line {
    uint32_t playerId = 0;
    std::string playerName;
    std::string chat;

    bool operator==(const Line&) const = default;
  };

  /// A text that is too long loses its end, by whole characters.
  static std::string PrepareWriteStream(std::string_view text);
  /// Of ":CNT=7", the number of people in the room; nothing for any other body.
  static std::optional<int> ParseCount(std::string_view body);
  /// Of ":id:name:text". A body of another shape is all text.
  static Line ParseLine(std::string_view body);

  /// Takes bytes as they arrive, and gives the bodies of the frames that they complete.
  std::vector<std::string> ProcessReadStream(std::string_view bytes);

private:
  std::string readStream;
};
