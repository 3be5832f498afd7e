// The configuration's text format, its lookups and its version numbers.

#include <limits>

#include "frame/config/DownloadedText.h"
#include "frame/config/GameConfig.h"
#include "frame/platform/Platform.h"

namespace {

/// A single slash starts a comment, unless it is the one of a web address.
std::string CutComment(const std::string& line) {
  const size_t slash = line.find('/');
  if (slash == std::string::npos) return line;
  const std::string before = Str::ToLower(line.substr(0, slash));
  for (std::string_view scheme : {"http:", "https:", "ftp:"}) {
    if (before.ends_with(scheme)) return line;
  }
  return Str::Trim(line.substr(0, slash));
}

ConfigList ReadLines(std::string_view text) {
  ConfigList entries;
  for (const std::string& raw : Str::Split(text, '\n')) {
    std::string line = Str::Trim(raw);
    // Whole-line comments must go before CutComment, which would leave them empty and so have them
    // logged as lines without an equals sign.
    if (line.empty() || line.starts_with("//")) continue;
    line = CutComment(line);
    const size_t equals = line.find('=');
    if (equals == std::string::npos) {
      Log::Error("GameConfig - incorrect line without = : {}", line);
      continue;
    }
    // The split is at the first equals sign, so a value may hold more of them: "a = b = c" gives
    // the key "a" and the value "b = c".
    entries.push_back({Str::Trim(line.substr(0, equals)), Str::Trim(line.substr(equals + 1))});
  }
  return entries;
}

int WeighVersion(std::string_view ver, const std::array<int, 4>& weights, std::string_view caller) {
  if (ver.empty()) return 0;
  const std::vector<std::string> parts = Str::Split(Str::Trim(ver), '.');
  if (parts.size() > weights.size()) {
    Log::Error("{} - too many parts in version (max 4): {}", caller, ver);
    return 0;
  }
  int64_t sum = 0;
  for (size_t i = 0; i < parts.size(); ++i) {
    const std::optional<int> part = Str::ParseInt(parts[i]);
    if (!part) {
      Log::Error("{} - a part of the version is not a number: {}", caller, ver);
      return 0;
    }
    // The sum has 64 bits so that the check below can notice a result that does not fit an int,
    // such as 3'000'000'000 for "3000".
    sum += int64_t(*part) * weights[i];
  }
  if (sum != int(sum)) {
    Log::Error("{} - version out of range: {}", caller, ver);
    return 0;
  }
  return int(sum);
}

}  // namespace

ConfigList GameConfig::ReadConfigValues(std::string_view text) {
  text = WithoutByteOrderMark(text);
  ConfigList entries = ReadLines(text);
  // A lookup takes the first match, so the developer's last line goes to the very front.
  const ConfigList overrides = ReadLines(Platform::dev_mode_contents);
  // Reverse iterators turn the developer's lines a=1, a=2 into a=2, a=1. GetConfigValues still
  // returns both, ahead of the values from the text.
  entries.insert(entries.begin(), overrides.rbegin(), overrides.rend());
  return entries;
}

// A missing key and an empty value look the same here. GetConfigValues tells them apart, as it
// returns no element for a missing key.
std::string GameConfig::GetConfigValue(const ConfigList& list, std::string_view key) {
  for (const ConfigEntry& entry : list) {
    if (Str::EqualsIgnoreCase(entry.key, key)) return entry.value;
  }
  return "";
}

std::vector<std::string> GameConfig::GetConfigValues(const ConfigList& list, std::string_view key) {
  std::vector<std::string> values;
  for (const ConfigEntry& entry : list) {
    if (Str::EqualsIgnoreCase(entry.key, key)) values.push_back(entry.value);
  }
  return values;
}

TwoStringArrays GameConfig::GetConfigKeysAndValuesStartingWith(const ConfigList& list, std::string_view prefix) {
  const std::string lowerPrefix = Str::ToLower(prefix);
  TwoStringArrays found;
  for (const ConfigEntry& entry : list) {
    if (!Str::ToLower(entry.key).starts_with(lowerPrefix)) continue;
    found.array1.push_back(entry.key);
    found.array2.push_back(entry.value);
  }
  return found;
}

int GameConfig::GetVersionNumber(std::string_view ver) {
  // Two digits are set aside for each part after the first, so versions compare in the right order
  // while those parts stay below 100.
  return WeighVersion(ver, {1'000'000, 10'000, 100, 1}, "GetVersionNumber");
}

int16_t GameConfig::GetVersionNumberShort(std::string_view ver) {
  constexpr int16_t kLargest = std::numeric_limits<int16_t>::max();
  const int number = WeighVersion(ver, {1'000, 100, 10, 1}, "GetVersionNumberShort");
  if (number <= kLargest) return int16_t(number);
  Log::Error("GetVersionNumberShort - version number too big");
  return kLargest;
}
