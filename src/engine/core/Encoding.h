#pragma once

#include <optional>
#include <string>
#include <string_view>

/// Digests and Base64, as web servers expect them.
namespace Encoding {

/// 32 lower-case hexadecimal digits.
std::string Md5(std::string_view bytes);

std::string ToBase64(std::string_view bytes);
/// White space is skipped; anything else that is not Base64 gives nothing.
std::optional<std::string> FromBase64(std::string_view text);

}  // namespace Encoding
