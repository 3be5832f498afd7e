#pragma once

#include <string>
#include <string_view>
#include <vector>

/// Binary messages as text, which people can read and the fuzzer can change without breaking every length.
///
/// A line is one message: its sender, its type, and its fields, all between tabs. `7` is a 32-bit integer, `7.5` a
/// float, `yes` and `no` are a byte, `'text` has its length in front, and anything else stands for its own bytes.
struct NotedMessage {
  int sender = 0;
  int type = 0;
  std::string payload;

  static std::vector<NotedMessage> ParseAll(std::string_view text);
};
