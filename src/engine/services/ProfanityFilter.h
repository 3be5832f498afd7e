#pragma once

#include <string>
#include <string_view>

/// Finds foul language in what players write. Only whole words and phrases count, in any letter case, so that an
/// honest word is never caught for a part of it; a capital after a small letter begins a word, as it does in names.
///
/// The words are those of the baked lists in `profanity/`, less the ones in `text/profanity_allowed.txt`, which
/// may also name honest phrases with a foul word in them.
namespace ProfanityFilter {

bool HasBadWord(std::string_view text);
/// More than three punctuation marks in a row.
bool HasRunOfMarks(std::string_view text);
/// With an asterisk for each character of a bad word.
std::string Mask(std::string_view text);

}  // namespace ProfanityFilter
