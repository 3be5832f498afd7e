#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

/// Text and number helpers. Texts are UTF-8, and nothing here depends on the locale.
namespace Str {

/// Keeps empty pieces: "a,,b" gives three and "" gives one.
std::vector<std::string> Split(std::string_view text, char separator);
std::vector<std::string> Split(std::string_view text, std::string_view separator);
/// The non-empty runs between any of the separators.
std::vector<std::string> Words(std::string_view text, std::string_view separators = " \t\r\n");
std::string Join(const std::vector<std::string>& pieces, std::string_view separator);
std::string Trim(std::string_view text);
std::string Replace(std::string_view text, std::string_view what, std::string_view with);
bool Contains(std::string_view text, std::string_view what);

// Case, for Latin, Greek and Cyrillic letters.

std::string ToLower(std::string_view text);
std::string ToUpper(std::string_view text);
bool EqualsIgnoreCase(std::string_view a, std::string_view b);
bool ContainsIgnoreCase(std::string_view text, std::string_view what);

// Characters, as opposed to bytes.

/// A malformed sequence becomes U+FFFD.
std::u32string Decode(std::string_view text);
std::string Encode(std::u32string_view characters);
std::string Encode(char32_t character);
int Length(std::string_view text);
/// Out-of-range bounds are cut to the text.
std::string Slice(std::string_view text, int first, int count = INT32_MAX);
/// The longest start of whole characters that fits in `maxBytes`.
std::string CutToBytes(std::string_view text, size_t maxBytes);

// Numbers. The whole text must be the number, but for blanks around it and a leading "+".

std::optional<int> ParseInt(std::string_view text);
std::optional<int64_t> ParseInt64(std::string_view text);
/// Refuses infinities and NaN.
std::optional<float> ParseFloat(std::string_view text);
/// The shortest text that reads back as the same value, with no exponent.
std::string FromFloat(float value);
std::string FromFloat(float value, int decimals);

}  // namespace Str
