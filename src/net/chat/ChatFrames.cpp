/*
 * Turns chat text into length-prefixed frames and back, keeping the bytes of an unfinished frame
 * in readStream until a later call completes it, so each connection needs an instance of its own.
 */
#include "net/chat/ChatFrames.h"

#include "net/ParseId.h"

std::string ChatFrames::PrepareWriteStream(std::string_view text) {
  const std::string body = Str::CutToBytes(text, max_body_length);
  return fmt::format("{:>{}}{}", body.size(), header_length, body);
}

std::optional<int> ChatFrames::ParseCount(std::string_view body) {
  constexpr std::string_view kMarker = ":CNT=";
  if (!body.starts_with(kMarker) || body == kMarker) return std::nullopt;
  return Str::ParseInt(body.substr(kMarker.size())).value_or(0);
}

ChatFrames::Line ChatFrames::ParseLine(std::string_view body) {
  const size_t second = body.starts_with(':') ? body.find(':', 1) : body.npos;
  const size_t third = second == body.npos ? body.npos : body.find(':', second + 1);
  if (third == body.npos) return {0, "", std::string(body)};
  return {ParseId(body.substr(1, second - 1)).value_or(0), std::string(body.substr(second + 1, third - second - 1)),
          std::string(body.substr(third + 1))};
}

std::vector<std::string> ChatFrames::ProcessReadStream(std::string_view bytes) {
  readStream += bytes;
  std::vector<std::string> bodies;
  while (readStream.size() >= header_length) {
    // A header that is negative or not a number counts as length 0: its four bytes are dropped, an
    // empty body is given, and reading goes on with the next four.
    const size_t length = std::max(Str::ParseInt(readStream.substr(0, header_length)).value_or(0), 0);
    if (readStream.size() < header_length + length) break;
    bodies.push_back(readStream.substr(header_length, length));
    readStream.erase(0, header_length + length);
  }
  return bodies;
}
