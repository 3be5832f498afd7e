/*
 * Looks up lower-cased stretches of a text in word sets loaded on first use, and overwrites foul
 * ones with asterisks. Mask does the searching, and HasBadWord only asks whether it changed
 * anything; HasRunOfMarks needs no lists. Positions are shared between the written and the lowered
 * text, so lower-casing must keep the number of characters.
 */
#include "engine/services/ProfanityFilter.h"

#include <algorithm>
#include <set>

#include "engine/core/Content.h"
#include "engine/core/Json.h"
#include "engine/core/Str.h"

namespace {

constexpr int kMostMarksInARow = 3;
// In characters; a longer phrase in the lists is never found.
constexpr size_t kLongestPhrase = 40;

using WordList = std::set<std::u32string, std::less<>>;

std::u32string Lowered(std::string_view text) { return Str::Decode(Str::ToLower(text)); }

struct WordLists {
  WordList foul, honest;

  WordLists() {
    for (const std::string& path : Content::List("profanity", ".json")) {
      const Json list = Json::Parse(Content::Read(path));
      for (size_t i = 0; i < list.Size(); ++i) foul.insert(Lowered(list[i].AsString().value_or("")));
    }
    // Runs after the foul lists are loaded, so that an allowed word can be taken out of them.
    for (const std::string& line : Str::Words(Content::TextResource("profanity_allowed").value_or(""), "\r\n")) {
      foul.erase(Lowered(line));
      honest.insert(Lowered(line));
    }
  }
};

bool IsMark(char32_t c) {
  return (c > ' ' && c < '0') || (c > '9' && c < 'A') || (c > 'Z' && c < 'a') || (c > 'z' && c < 0xC0);
}

/// Of the alphabets that the lists are written in.
bool IsLetter(char32_t c) { return c >= 'A' && c < 0x530 && !IsMark(c); }

}  // namespace

std::string ProfanityFilter::Mask(std::string_view text) {
  static const WordLists words;
  const std::u32string written = Str::Decode(text);
  const std::u32string lowered = Lowered(text);
  const auto isBoundary = [&](size_t at) {
    if (at == 0 || at == written.size() || !IsLetter(written[at - 1]) || !IsLetter(written[at])) return true;
    // A small letter before a capital: "BigShip" may be split at 3, "BIGSHIP" nowhere inside.
    return written[at - 1] == lowered[at - 1] && written[at] != lowered[at];
  };

  std::u32string masked = written;
  for (size_t first = 0; first < written.size(); ++first) {
    if (!isBoundary(first)) continue;
    size_t foul = 0, honest = 0;
    // Goes on after a match, so the longest phrase of each kind counts.
    for (size_t length = 1; length <= std::min(kLongestPhrase, written.size() - first); ++length) {
      if (!isBoundary(first + length)) continue;
      const std::u32string_view phrase = std::u32string_view(lowered).substr(first, length);
      if (words.foul.contains(phrase)) foul = length;
      if (words.honest.contains(phrase)) honest = length;
    }
    // A word that is foul by itself may be part of an honest phrase.
    if (foul > honest) {
      masked.replace(first, foul, foul, U'*');
    } else if (honest > 0) {
      // The loop adds the last step: an honest phrase of 9 at 10 moves on to 19, so words inside
      // it are not judged alone.
      first += honest - 1;
    }
  }
  // Decoding and encoding might alter odd bytes, which HasBadWord would take for a foul word.
  return masked == written ? std::string(text) : Str::Encode(masked);
}

bool ProfanityFilter::HasBadWord(std::string_view text) { return Mask(text) != text; }

bool ProfanityFilter::HasRunOfMarks(std::string_view text) {
  int run = 0;
  for (const char32_t character : Str::Decode(text)) {
    run = IsMark(character) ? run + 1 : 0;
    if (run > kMostMarksInARow) return true;
  }
  return false;
}
