/*
 * Turns tab-separated lines into binary messages: ParseAll splits the text, and FieldBytes picks
 * each field's encoding from its form. Lines with fewer than two fields are skipped.
 */
#include "fuzz/Notation.h"

#include <charconv>

#include "engine/core/Str.h"

namespace {

template <class Number>
std::string BytesOf(Number number) {
  // Bytes in this machine's order: 7 as an int32_t is 07 00 00 00 on a little-endian one.
  return {reinterpret_cast<const char*>(&number), sizeof number};
}

std::string FieldBytes(const std::string& field) {
  // The quote is not counted: 'text gives the length 4, then "text".
  if (field.starts_with('\'')) return BytesOf(int32_t(field.size() - 1)) + field.substr(1);
  if (field == "yes" || field == "no") return BytesOf(field == "yes");
  // Tried before the float, or 7 would become one. Larger numbers keep their low 32 bits:
  // 4294967297 becomes 1.
  if (const auto whole = Str::ParseInt64(field)) return BytesOf(int32_t(*whole));
  // Unlike the game's own reader, this one takes "nan" and "inf".
  float number = 0;
  const auto [end, error] = std::from_chars(field.data(), field.data() + field.size(), number);
  // The whole field must be a number, so 7.5x stands for its own bytes.
  return error == std::errc() && end == field.data() + field.size() ? BytesOf(number) : field;
}

}  // namespace

std::vector<NotedMessage> NotedMessage::ParseAll(std::string_view text) {
  std::vector<NotedMessage> messages;
  for (const std::string& line : Str::Split(text, '\n')) {
    const std::vector<std::string> fields = Str::Split(line, '\t');
    if (fields.size() < 2) continue;
    NotedMessage& message = messages.emplace_back();
    message.sender = Str::ParseInt(fields[0]).value_or(0);
    message.type = Str::ParseInt(fields[1]).value_or(0);
    for (size_t i = 2; i < fields.size(); ++i) message.payload += FieldBytes(fields[i]);
  }
  return messages;
}
