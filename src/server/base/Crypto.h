#pragma once

#include <string>
#include <string_view>

/// Secrets: making, hashing and comparing them.
namespace Crypto {

/// Unguessable.
std::string RandomText(size_t length, std::string_view alphabet = "0123456789abcdef");
/// Quick, in hexadecimal digits: for random tokens, never for stored passwords.
std::string Hash(std::string_view text);
/// Takes the same time wherever two texts of one length differ.
bool Equal(std::string_view a, std::string_view b);

/// Argon2id: slow on purpose, so keep these two outside transactions.
std::string HashPassword(std::string_view password);
bool VerifyPassword(const std::string& hash, std::string_view password);

}  // namespace Crypto
