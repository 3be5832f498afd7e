/*
 * Draws random text and hashes, compares and verifies secrets with libsodium. Both password
 * functions first take one of four turns, shared by all threads, and wait when none is left, which
 * holds their hashing memory to about 256 MB. The other functions take no turn.
 */
#include "server/base/Crypto.h"

#include <sodium.h>

#include <condition_variable>

namespace {

/// A password hash takes 64 MB while it runs, so only a few run at once.
class HashingTurn {
public:
  HashingTurn() {
    std::unique_lock lock(mutex);
    freed.wait(lock, [] { return free > 0; });
    --free;
  }
  ~HashingTurn() {
    const std::lock_guard lock(mutex);
    ++free;
    freed.notify_one();
  }

private:
  static inline std::mutex mutex;
  static inline std::condition_variable freed;
  static inline int free = 4;
};

}  // namespace

std::string Crypto::RandomText(size_t length, std::string_view alphabet) {
  std::string text(length, ' ');
  // `alphabet` must not be empty. Each of the default 16 letters adds 4 bits, so 8 letters hold
  // 32.
  for (char& letter : text) letter = alphabet[randombytes_uniform(uint32_t(alphabet.size()))];
  return text;
}

std::string Crypto::Hash(std::string_view text) {
  std::array<unsigned char, crypto_generichash_BYTES> hash;
  crypto_generichash(hash.data(), hash.size(), reinterpret_cast<const unsigned char*>(text.data()), text.size(),
                     nullptr, 0);
  return fmt::format("{:02x}", fmt::join(hash, ""));
}

bool Crypto::Equal(std::string_view a, std::string_view b) {
  // The length test comes first, since sodium_memcmp reads `a.size()` bytes of both.
  return a.size() == b.size() && sodium_memcmp(a.data(), b.data(), a.size()) == 0;
}

std::string Crypto::HashPassword(std::string_view password) {
  // Lives until the function ends, so the turn comes back even after the throw below.
  const HashingTurn turn;
  char hash[crypto_pwhash_STRBYTES];
  if (crypto_pwhash_str_alg(hash, password.data(), password.size(), crypto_pwhash_OPSLIMIT_INTERACTIVE,
                            crypto_pwhash_MEMLIMIT_INTERACTIVE, crypto_pwhash_ALG_ARGON2ID13) != 0) {
    throw std::runtime_error("no memory to hash a password");
  }
  return hash;
}

bool Crypto::VerifyPassword(const std::string& hash, std::string_view password) {
  const HashingTurn turn;
  return crypto_pwhash_str_verify(hash.c_str(), password.data(), password.size()) == 0;
}
