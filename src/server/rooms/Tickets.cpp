// A ticket is "expiry.nonce.userId.seal".
#include "server/rooms/Tickets.h"

#include <fmt/format.h>
#include <sodium.h>

#include <fstream>

#include "engine/core/Str.h"

namespace fs = std::filesystem;

Tickets::Tickets(const fs::path& keyFile) {
  if (sodium_init() < 0) throw std::runtime_error("libsodium cannot start");
  char* const bytes = reinterpret_cast<char*>(key.data());
  // A file shorter than the key fails this read too, and gets a new key.
  if (std::ifstream(keyFile, std::ios::binary).read(bytes, key.size())) return;

  crypto_auth_keygen(key.data());
  std::ofstream file(keyFile, std::ios::binary);
  // Access is narrowed while the file is still empty, before any byte of the key is in it.
  if (file) fs::permissions(keyFile, fs::perms::owner_read | fs::perms::owner_write);
  if (!file.write(bytes, key.size()).flush()) throw std::runtime_error(keyFile.string() + " cannot be written");
}

std::string Tickets::Seal(const std::string& claim) const {
  std::array<unsigned char, crypto_auth_BYTES> seal;
  crypto_auth(seal.data(), reinterpret_cast<const unsigned char*>(claim.data()), claim.size(), key.data());
  return fmt::format("{}.{:02x}", claim, fmt::join(seal, ""));
}

std::string Tickets::Issue(const std::string& userId, int64_t now) const {
  // Without it, two tickets for one user in the same second would be equal, and redeeming one
  // would use up the other.
  uint64_t nonce = 0;
  randombytes_buf(&nonce, sizeof nonce);
  return Seal(fmt::format("{}.{:x}.{}", now + kLifetimeSeconds, nonce, userId));
}

std::optional<std::string> Tickets::Redeem(const std::string& ticket, int64_t now) {
  // With no dot at all, the whole text counts as the claim, and its sealed form is longer than the
  // ticket, so the size test refuses it.
  const std::string genuine = Seal(ticket.substr(0, ticket.rfind('.')));
  if (genuine.size() != ticket.size() || sodium_memcmp(genuine.data(), ticket.data(), ticket.size()) != 0)
    return std::nullopt;

  const std::vector<std::string> fields = Str::Split(ticket, '.');
  const int64_t expiry = Str::ParseInt64(fields.at(0)).value_or(0);
  // Tickets sort by expiry, with which they begin.
  while (!redeemed.empty() && redeemed.begin()->second < now) redeemed.erase(redeemed.begin());
  // A ticket issued at 1000 expires at 1060: it is good at 1060 and stale at 1061. Only entries
  // that this test would refuse anyway have been purged, so a repeat still meets its entry and
  // `emplace` fails.
  if (expiry < now || !redeemed.emplace(ticket, expiry).second) return std::nullopt;
  return fields.at(2);
}
