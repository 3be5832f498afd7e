/*
 * Turns a URL-encoded body into named fields, and hands them out through reads that check them.
 * The constructor splits and decodes everything once, and the form is not changed after that.
 * `Int` and `Digest` go through `Text`, so a missing or overlong field is refused there for them
 * too.
 */
#include "server/web/Form.h"

#include <charconv>

#include "engine/core/Str.h"

namespace {

constexpr std::ptrdiff_t kMostFields = 100;
constexpr size_t kDigestLength = 32;

/// Strict, unlike the web library's: a damaged save must be refused, not stored.
std::string Unescape(std::string_view text) {
  std::string plain;
  plain.reserve(text.size());
  for (size_t i = 0; i < text.size(); ++i) {
    if (text[i] != '%') {
      plain += text[i] == '+' ? ' ' : text[i];
      continue;
    }
    const std::string_view digits = text.substr(i + 1, 2);
    uint8_t byte = 0;
    // Parsing stops at the first character that is no hexadecimal digit, or at the end of the
    // text. So "%41" gives "A", while "%4", "%4G" and a lone "%" yield fewer than two digits and
    // are refused.
    if (std::from_chars(digits.data(), digits.data() + digits.size(), byte, 16).ptr - digits.data() != 2)
      throw Refusal();
    plain += char(byte);
    i += digits.size();
  }
  return plain;
}

}  // namespace

Form::Form(std::string_view body, std::string sender) : sender(std::move(sender)) {
  // Counted before anything is decoded: 99 separators, hence 100 fields, still pass.
  if (std::ranges::count(body, '&') >= kMostFields) throw Refusal();
  for (const std::string_view field : Str::Words(body, "&")) {
    const size_t equals = field.find('=');
    if (equals == field.npos) throw Refusal();
    // Decoding comes after the split, so an escaped "&" or "=" stays part of its value. Of two
    // fields with one name, `emplace` keeps the first.
    fields.emplace(Unescape(field.substr(0, equals)), Unescape(field.substr(equals + 1)));
  }
}

const std::string& Form::Text(std::string_view name, size_t maxBytes) const {
  const auto field = fields.find(name);
  if (field == fields.end() || field->second.size() > maxBytes) throw Refusal();
  return field->second;
}

int64_t Form::Int(std::string_view name, int64_t min, int64_t max) const {
  const std::optional<int64_t> number = Str::ParseInt64(Text(name));
  if (!number || *number < min || *number > max) throw Refusal();
  return *number;
}

const std::string& Form::Digest(std::string_view name) const {
  const std::string& digest = Text(name);
  if (digest.size() != kDigestLength || digest.find_first_not_of("0123456789abcdef") != digest.npos) throw Refusal();
  return digest;
}
