#pragma once

#include <array>
#include <cstdint>
#include <filesystem>
#include <map>
#include <optional>
#include <string>

/// Short-lived proofs of a user id. The web server issues one over TLS, and a relay, whose traffic is not
/// encrypted, accepts it once. The relays of other regions need a copy of the key file.
class Tickets {
public:
  static constexpr int64_t kLifetimeSeconds = 60;

  /// Makes the file, readable by its owner only, when it is missing.
  explicit Tickets(const std::filesystem::path& keyFile);

  /// `now` is in seconds of the wall clock.
  std::string Issue(const std::string& userId, int64_t now) const;
  /// The user id, unless the ticket is forged, stale or used.
  std::optional<std::string> Redeem(const std::string& ticket, int64_t now);

private:
  std::string Seal(const std::string& claim) const;

  std::array<unsigned char, 32> key{};
  /// The expiry of each redeemed ticket; only the relay's thread uses it.
  std::map<std::string, int64_t> redeemed;
};
