/*
 * Decides from configuration text what is promoted at a given UTC time. Lines are split at spaces,
 * and both readers share one period check, which excludes the two end points and fails when either
 * time cannot be parsed.
 */
#include "store/shop/Promotions.h"

namespace {

std::optional<DateTime> ParseUtc(std::string_view word) {
  if (word.ends_with('Z')) word.remove_suffix(1);
  return DateTime::Parse(Str::Replace(word, "_", "T"));
}

bool IsBetween(DateTime now, std::string_view startWord, std::string_view endWord) {
  const std::optional<DateTime> start = ParseUtc(startWord), end = ParseUtc(endWord);
  return start && end && *start < now && now < *end;
}

}  // namespace

FreeBonus FreeBonus::Choose(const std::vector<std::string>& lines, DateTime utcNow) {
  for (const std::string& line : lines) {
    const std::vector<std::string> words = Str::Split(line, ' ');
    const std::optional<int> id = words[0] == "*" ? kEveryPurchase : Str::ParseInt(words[0]);
    if (!id || words.size() < 2) continue;
    // Without a period the offer applies at once, so later lines are never reached.
    if (words.size() < 4) return {*id, words[1], {}};
    if (IsBetween(utcNow, words[2], words[3])) return {*id, words[1], *ParseUtc(words[3])};
  }
  return {};
}

bool IsPromotionOn(const std::string& value, DateTime utcNow) {
  const std::vector<std::string> words = Str::Split(value, ' ');
  return Str::ParseInt(words[0]).value_or(0) != 0 && (words.size() < 3 || IsBetween(utcNow, words[1], words[2]));
}
