/*
 * Wraps OpenSSL's digest and Base64 block functions for strings. Encoding sizes its buffer first
 * and then trims it to what the library wrote; decoding checks the padding itself before the
 * library sees the text.
 */
#include "engine/core/Encoding.h"

#include <fmt/core.h>
#include <openssl/evp.h>

#include "engine/core/Str.h"

namespace {

const unsigned char* Bytes(std::string_view text) { return reinterpret_cast<const unsigned char*>(text.data()); }
unsigned char* WritableBytes(std::string& text) { return reinterpret_cast<unsigned char*>(text.data()); }

}  // namespace

std::string Encoding::Md5(std::string_view bytes) {
  unsigned char digest[EVP_MAX_MD_SIZE];
  unsigned size = 0;
  EVP_Digest(bytes.data(), bytes.size(), digest, &size, EVP_md5(), nullptr);
  std::string hex;
  for (unsigned i = 0; i < size; ++i) hex += fmt::format("{:02x}", digest[i]);
  return hex;
}

std::string Encoding::ToBase64(std::string_view bytes) {
  // Every three bytes, or part of three, become four characters, and the library adds a closing
  // zero byte: 5 bytes need 8 + 1. The resize below drops that byte.
  std::string text((bytes.size() + 2) / 3 * 4 + 1, '\0');
  text.resize(EVP_EncodeBlock(WritableBytes(text), Bytes(bytes), int(bytes.size())));
  return text;
}

std::optional<std::string> Encoding::FromBase64(std::string_view text) {
  // Splitting into words and joining them again removes white space, so text broken over several
  // lines can be read.
  const std::string packed = Str::Join(Str::Words(text), "");
  // The library reads "=" as a zero wherever it stands, and counts the padding as data.
  const size_t digits = std::min(packed.find('='), packed.size());
  const size_t padding = packed.size() - digits;
  if (packed.size() % 4 != 0 || padding > 2 || packed.find_first_not_of('=', digits) != std::string::npos)
    return std::nullopt;

  std::string bytes(packed.size() / 4 * 3, '\0');
  if (EVP_DecodeBlock(WritableBytes(bytes), Bytes(packed), int(packed.size())) != int(bytes.size()))
    return std::nullopt;
  // "TQ==" decodes to three bytes, of which the two padding characters account for two, leaving
  // "M".
  bytes.resize(bytes.size() - padding);
  return bytes;
}
