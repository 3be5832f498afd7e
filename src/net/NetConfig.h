#pragma once

#include "engine/Engine.h"

ENUM(DebugLevel, None, Errors, Warnings, Notice, AllInternal);

/// The settings of the networking library.
struct NetConfig {
  static inline std::string chatHost;
  /// One port to a room. The first is the global chat.
  static inline std::vector<int> chatRoomPorts;
  static inline std::vector<std::string> chatRoomNames;

  static constexpr int sendPingIntervalMs = 1000;
  static constexpr int playerRTTProbesCount = 10;
  static constexpr uint8_t defaultSessionMaxPlayersCount = 4;

  /// `None` silences the library's errors too, for a peer can provoke them.
  static inline DebugLevel debugLevel = DebugLevel::None;
  static inline bool debugInternalLog = false;
  static inline bool outputToDefaultLog = true;
};
