/*
 * Splits, joins, trims, recases and slices UTF-8 text, and turns numbers into text and back. Work
 * on characters goes through one pair of helpers: TakeCharacter eats a character from the front of
 * a view, and Append writes one back as bytes. Case mapping, decoding, slicing and length all rest
 * on that pair, so malformed input is treated alike in each of them. Splitting and searching
 * compare plain bytes. Number parsing shares one strict template that yields nothing unless the
 * whole trimmed text was used.
 */
#include "engine/core/Str.h"

#include <fmt/core.h>

#include <algorithm>
#include <charconv>
#include <cmath>

namespace {

constexpr std::string_view kBlanks = " \t\r\n";
constexpr char32_t kReplacementCharacter = 0xFFFD;

bool IsContinuation(char byte) { return (byte & 0xC0) == 0x80; }

/// Takes one character off the front of a non-empty text.
char32_t TakeCharacter(std::string_view& text) {
  const auto lead = static_cast<unsigned char>(text.front());
  text.remove_prefix(1);
  if (lead < 0x80) return lead;
  // 0x80 to 0xBF only continue a character, 0xC0 and 0xC1 could only start overlong forms, and
  // anything above 0xF4 lies beyond U+10FFFF.
  if (lead < 0xC2 || lead > 0xF4) return kReplacementCharacter;
  const int following = lead < 0xE0 ? 1 : lead < 0xF0 ? 2 : 3;
  // The mask keeps the lead byte's payload: 0x1F, 0x0F or 0x07 for one, two or three following
  // bytes.
  char32_t character = lead & (0x3F >> following);
  for (int i = 0; i < following; ++i) {
    // The byte that does not fit stays in the text, so a good character after a broken one is
    // still read.
    if (text.empty() || !IsContinuation(text.front())) return kReplacementCharacter;
    character = character << 6 | (text.front() & 0x3F);
    text.remove_prefix(1);
  }
  // Indexed by the number of following bytes: a smaller value was written with more bytes than it
  // needs and is refused.
  constexpr char32_t kSmallest[] = {0, 0x80, 0x800, 0x10000};
  const bool surrogate = character >= 0xD800 && character <= 0xDFFF;
  return character < kSmallest[following] || character > 0x10FFFF || surrogate ? kReplacementCharacter : character;
}

/// Capitals from `first` to `last`, every `stride`th, whose small letters lie `shift` further on.
struct CaseRun {
  char32_t first, last, stride, shift;

  bool HasCapital(char32_t c) const { return c >= first && c <= last && (c - first) % stride == 0; }
};

// Stride 2 is for alphabets where capitals and small letters alternate: 0x100 pairs with 0x101,
// 0x102 with 0x103. The runs leave out 0xD7 and 0x3A2, which are no capitals.
constexpr CaseRun kCaseRuns[] = {{'A', 'Z', 1, 32},     {0xC0, 0xD6, 1, 32},   {0xD8, 0xDE, 1, 32},
                                 {0x100, 0x12E, 2, 1},  {0x132, 0x136, 2, 1},  {0x139, 0x147, 2, 1},
                                 {0x14A, 0x176, 2, 1},  {0x179, 0x17D, 2, 1},  {0x391, 0x3A1, 1, 32},
                                 {0x3A3, 0x3A9, 1, 32}, {0x400, 0x40F, 1, 80}, {0x410, 0x42F, 1, 32}};

char32_t Lower(char32_t c) {
  if (c < 0x80) return c >= 'A' && c <= 'Z' ? c + 32 : c;
  for (const CaseRun& run : kCaseRuns) {
    if (run.HasCapital(c)) return c + run.shift;
  }
  return c;
}

char32_t Upper(char32_t c) {
  for (const CaseRun& run : kCaseRuns) {
    // For a character smaller than the shift the unsigned subtraction wraps to a huge value, which
    // lies in no run.
    if (run.HasCapital(c - run.shift)) return c - run.shift;
  }
  return c;
}

void Append(std::string& text, char32_t character) {
  if (character < 0x80) {
    text += char(character);
    return;
  }
  const int following = character < 0x800 ? 1 : character < 0x10000 ? 2 : 3;
  // The shifted constant has 0xC0, 0xE0 or 0xF0 as its low byte, and the cast drops the rest.
  // U+00E9 has one following byte, so it becomes 0xC0 | 3 = 0xC3 and then 0xA9.
  text += char(0xFF80 >> following | character >> 6 * following);
  for (int i = following - 1; i >= 0; --i) text += char(0x80 | (character >> 6 * i & 0x3F));
}

std::string MapCharacters(std::string_view text, char32_t (*map)(char32_t)) {
  std::string mapped;
  while (!text.empty()) Append(mapped, map(TakeCharacter(text)));
  return mapped;
}

std::string_view Trimmed(std::string_view text) {
  // In a text of blanks alone the search gives npos, which the minimum turns into the full size.
  // The empty rest then gives npos + 1 = 0 below.
  text.remove_prefix(std::min(text.size(), text.find_first_not_of(kBlanks)));
  return text.substr(0, text.find_last_not_of(kBlanks) + 1);
}

template <class Number>
std::optional<Number> ParseNumber(std::string_view text) {
  text = Trimmed(text);
  // from_chars takes a minus but no plus. In "+-5" the plus stays, so that parsing fails instead
  // of giving -5.
  if (text.starts_with('+') && !text.starts_with("+-")) text.remove_prefix(1);
  Number value{};
  const char* end = text.data() + text.size();
  const auto [stop, error] = std::from_chars(text.data(), end, value);
  // Stopping early is a failure too: "12px" is no number, nor is one that overflows the type.
  if (error != std::errc() || stop != end) return std::nullopt;
  return value;
}

}  // namespace

std::vector<std::string> Str::Split(std::string_view text, char separator) {
  return Split(text, std::string_view(&separator, 1));
}

std::vector<std::string> Str::Split(std::string_view text, std::string_view separator) {
  std::vector<std::string> pieces;
  // An empty separator would match at once without using up any text, so the text stays whole;
  // Replace with an empty `what` therefore changes nothing.
  for (size_t at; !separator.empty() && (at = text.find(separator)) != text.npos;) {
    pieces.emplace_back(text.substr(0, at));
    text.remove_prefix(at + separator.size());
  }
  pieces.emplace_back(text);
  return pieces;
}

std::vector<std::string> Str::Words(std::string_view text, std::string_view separators) {
  std::vector<std::string> words;
  for (size_t first = text.find_first_not_of(separators); first != text.npos;) {
    const size_t end = text.find_first_of(separators, first);
    // When the last word runs to the end, `end` is npos: substr cuts the count to what is left,
    // and the next search gives npos and ends the loop.
    words.emplace_back(text.substr(first, end - first));
    first = text.find_first_not_of(separators, end);
  }
  return words;
}

std::string Str::Join(const std::vector<std::string>& pieces, std::string_view separator) {
  std::string joined;
  for (const std::string& piece : pieces) {
    // Compares addresses, not contents, so a later piece equal to the first still gets its
    // separator.
    if (&piece != &pieces.front()) joined += separator;
    joined += piece;
  }
  return joined;
}

std::string Str::Trim(std::string_view text) { return std::string(Trimmed(text)); }

std::string Str::Replace(std::string_view text, std::string_view what, std::string_view with) {
  return Join(Split(text, what), with);
}

bool Str::Contains(std::string_view text, std::string_view what) { return text.find(what) != text.npos; }
std::string Str::ToLower(std::string_view text) { return MapCharacters(text, Lower); }
std::string Str::ToUpper(std::string_view text) { return MapCharacters(text, Upper); }
bool Str::EqualsIgnoreCase(std::string_view a, std::string_view b) { return ToLower(a) == ToLower(b); }

bool Str::ContainsIgnoreCase(std::string_view text, std::string_view what) {
  return Contains(ToLower(text), ToLower(what));
}

std::u32string Str::Decode(std::string_view text) {
  std::u32string characters;
  while (!text.empty()) characters += TakeCharacter(text);
  return characters;
}

std::string Str::Encode(std::u32string_view characters) {
  std::string text;
  for (char32_t character : characters) Append(text, character);
  return text;
}

std::string Str::Encode(char32_t character) { return Encode(std::u32string_view(&character, 1)); }
int Str::Length(std::string_view text) { return int(Decode(text).size()); }

std::string Str::Slice(std::string_view text, int first, int count) {
  const std::u32string characters = Decode(text);
  // substr throws when it starts past the end, hence the clamp; a count that is too long is merely
  // cut.
  return Encode(characters.substr(std::clamp(first, 0, int(characters.size())), std::max(count, 0)));
}

std::string Str::CutToBytes(std::string_view text, size_t maxBytes) {
  while (maxBytes > 0 && maxBytes < text.size() && IsContinuation(text[maxBytes])) --maxBytes;
  return std::string(text.substr(0, maxBytes));
}

std::optional<int> Str::ParseInt(std::string_view text) { return ParseNumber<int>(text); }
std::optional<int64_t> Str::ParseInt64(std::string_view text) { return ParseNumber<int64_t>(text); }

std::optional<float> Str::ParseFloat(std::string_view text) {
  const std::optional<float> value = ParseNumber<float>(text);
  // from_chars also reads "inf" and "nan".
  return value && std::isfinite(*value) ? value : std::nullopt;
}

std::string Str::FromFloat(float value) {
  char digits[64];
  // The comparison also holds for negative zero, which is thus written as "0".
  return {digits, std::to_chars(digits, std::end(digits), value == 0 ? 0 : value, std::chars_format::fixed).ptr};
}

std::string Str::FromFloat(float value, int decimals) {
  std::string text = fmt::format("{:.{}f}", value, decimals);
  // Rounding can leave a sign on nothing: -0.04 with one decimal gives "-0.0", which becomes
  // "0.0".
  const bool negativeZero = text.starts_with('-') && text.find_first_not_of("-0.") == text.npos;
  return negativeZero ? text.substr(1) : text;
}
