/*
 * Checks and trims raw text before it is parsed into entries.
 */
#include "frame/config/DownloadedText.h"

#include "engine/Engine.h"

bool SetsKnownKey(std::string_view text, const std::function<bool(std::string_view key)>& isKnown) {
  text = WithoutByteOrderMark(text);
  // After each key the search jumps to the next line, so later equals signs in a value are
  // ignored.
  for (size_t equals = text.find('='); equals != text.npos; equals = text.find('=', text.find('\n', equals))) {
    // On the first line rfind finds nothing, and npos + 1 wraps to 0.
    const size_t lineStart = text.rfind('\n', equals) + 1;
    if (isKnown(Str::Trim(text.substr(lineStart, equals - lineStart)))) return true;
  }
  return false;
}

std::string_view WithoutByteOrderMark(std::string_view text) {
  constexpr std::string_view kMark = "\uFEFF";
  return text.starts_with(kMark) ? text.substr(kMark.size()) : text;
}
