/*
 * Reads the server's marked-up replies and builds the strings sent to it. The tag readers rest on
 * TakeBetween, which cuts out one piece and moves the view behind it, so a single call finds the
 * first match and repeated calls walk through the text. The other functions form digests, encode,
 * split key lists, rewrite addresses and check input, and keep no state between calls.
 */
#include "frame/server/CloudSave_Utils.h"

#include "cloud/account/CloudSave_Config.h"
#include "engine/Engine.h"
#include "engine/core/Encoding.h"
#include "engine/services/HttpRequest.h"
#include "frame/platform/Platform.h"

namespace {

constexpr size_t npos = std::string_view::npos;

/// The text between the next `open` and the `close` after it; `rest` moves on behind them.
std::optional<std::string> TakeBetween(std::string_view& rest, std::string_view open, std::string_view close) {
  const size_t opening = rest.find(open);
  if (opening == npos) return std::nullopt;
  const size_t first = opening + open.size();
  const size_t closing = rest.find(close, first);
  // An unclosed marker fails here with `rest` still unchanged, which ParseErrorCode relies on.
  if (closing == npos) return std::nullopt;
  std::string inside(rest.substr(first, closing - first));
  // With "<a>1</a><a>2</a>" the first call returns "1" and leaves "<a>2</a>".
  rest.remove_prefix(closing + close.size());
  return inside;
}

std::optional<std::string> TakeBlock(std::string_view& rest, std::string_view tag) {
  // The formatted tags are temporaries, but they live until the full expression ends, so the views
  // on them stay valid during the call.
  return TakeBetween(rest, fmt::format("<{}>", tag), fmt::format("</{}>", tag));
}

bool HasScheme(std::string_view url, std::string_view scheme) {
  // substr stops at the end of a short address, which then simply differs from the scheme.
  return Str::EqualsIgnoreCase(url.substr(0, scheme.size()), scheme);
}

}  // namespace

std::string CloudSave_Utils::MD5_encrypt(std::string_view input) { return Encoding::Md5(input); }

std::string CloudSave_Utils::MD5_encryptWithSalt(std::string_view input) {
  // The salt goes after the input; the other order would give a different digest.
  return MD5_encrypt(std::string(input) + CloudSave_Config::md5salt());
}

std::string CloudSave_Utils::AES_encrypt(std::string_view input, bool MD5) {
  return MD5 ? MD5_encrypt(input) : std::string(input);
}

std::string CloudSave_Utils::AES_decrypt(std::string_view input) { return std::string(input); }

std::string CloudSave_Utils::RSA_encrypt(std::string_view toBeEncrypted) { return std::string(toBeEncrypted); }

std::string CloudSave_Utils::EncodeBase64(std::string_view plain) { return Encoding::ToBase64(plain); }

std::string CloudSave_Utils::DecodeBase64(std::string_view encoded) {
  return Encoding::FromBase64(encoded).value_or("");
}

bool CloudSave_Utils::GetValueInsideTag(std::string_view text, std::string_view tag, std::string& value) {
  // `text` is this function's own view, so moving it on leaves the caller's unchanged.
  const auto found = TakeBlock(text, tag);
  value = found.value_or("");
  return found.has_value();
}

std::vector<std::string> CloudSave_Utils::GetValuesInsideTags(std::string_view text, std::string_view tag) {
  // The loop ends at the first missing or unclosed block. Tags are not nested: "<a><a>1</a></a>"
  // gives "<a>1".
  std::vector<std::string> values;
  while (auto value = TakeBlock(text, tag)) values.push_back(std::move(*value));
  return values;
}

bool CloudSave_Utils::GetValueOfTag(std::string_view text, std::string_view valTag, std::string& outval) {
  const auto found = TakeBetween(text, valTag, ">");
  outval = found.value_or("");
  return found.has_value();
}

bool CloudSave_Utils::GetIntValueOfTag(std::string_view text, std::string_view valTag, int& outval) {
  // A missing marker becomes an empty string, so it ends like an unreadable number, with 0 and
  // false. "<N=12>" read with "<N=" gives 12.
  const auto number = Str::ParseInt(TakeBetween(text, valTag, ">").value_or(""));
  outval = number.value_or(0);
  return number.has_value();
}

bool CloudSave_Utils::ParseErrorCode(std::string_view text, std::string& errorText, std::string& errorExtCode) {
  constexpr std::string_view kMarker = "<ERROR=";
  const bool isError = Str::Contains(text, kMarker);
  // If the closing ">" is missing, the whole text serves as the error, so a truncated reply still
  // reports something.
  const std::string error = isError ? TakeBetween(text, kMarker, ">").value_or(std::string(text)) : "";
  const size_t hash = error.find('#');
  // "busy#12" splits into "busy" and "12". Without a '#', hash is npos and substr keeps the full
  // text.
  errorText = error.substr(0, hash);
  errorExtCode = hash == npos ? "" : error.substr(hash + 1);
  return isError;
}

std::map<std::string, std::string> CloudSave_Utils::ParseKeysAssignedValues(std::string_view text, char delimeter) {
  std::map<std::string, std::string> values;
  for (const std::string& piece : Str::Split(text, delimeter)) {
    // Blank pieces, as after a trailing delimiter, make no entry.
    if (Str::Trim(piece).empty()) continue;
    const size_t equals = piece.find('=');
    // The first '=' divides, so "a=1=2" maps "a" to "1=2". A piece without one gets an empty
    // value, and a repeated key keeps its last value.
    values[Str::Trim(piece.substr(0, equals))] = equals == npos ? "" : Str::Trim(piece.substr(equals + 1));
  }
  return values;
}

std::string CloudSave_Utils::GetUrlWithSecureProtocol(std::string_view url) {
  constexpr std::string_view kPlain = "http://";
  if (HasScheme(url, "https://")) return std::string(url);
  if (HasScheme(url, kPlain)) url.remove_prefix(kPlain.size());
  return "https://" + std::string(url);
}

std::string CloudSave_Utils::GetWebGLUrlProxy(std::string_view url) {
  const size_t slashes = url.find("//");
  const size_t path = url.find('/', slashes == npos ? 0 : slashes + 2);
  if (!Platform::webGL || path == npos) return std::string(url);
  return fmt::format("{}/WebGLProxy.php?url={}", url.substr(0, path), HttpRequest::EscapeURL(url.substr(path)));
}

std::string CloudSave_Utils::GenRandomString(int len) {
  constexpr std::string_view kAlphabet = "ABCDEFGHIJKLMNOPQRSTUVWXYZ0123456789";
  std::string text;
  // Draws from 36 characters; a length of zero or less gives an empty string.
  for (int i = 0; i < len; ++i) text += Random::Pick(kAlphabet);
  return text;
}

bool CloudSave_Utils::TestValidEmailFormat(std::string_view email) {
  const std::vector<std::string> halves = Str::Split(email, '@');
  return halves.size() == 2 && Str::Contains(halves[1], ".") && !halves[1].ends_with('.');
}
