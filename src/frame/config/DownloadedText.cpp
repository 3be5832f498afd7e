#include "frame/config/DownloadedText.h"

#include "engine/Engine.h"

bool SetsKnownKey(std::string_view text, const std::function<bool(std::string_view key)>& isKnown) {
  constexpr std::string_view kByteOrderMark = "\uFEFF";
  if (text.starts_with(kByteOrderMark)) text.remove_prefix(kByteOrderMark.size());
  for (size_t equals = text.find('='); equals != text.npos; equals = text.find('=', text.find('\n', equals))) {
    const size_t lineStart = text.rfind('\n', equals) + 1;
    if (isKnown(Str::Trim(text.substr(lineStart, equals - lineStart)))) return true;
  }
  return false;
}
