#pragma once

#include <openssl/ssl.h>

#include <filesystem>
#include <memory>
#include <mutex>
#include <string>

/// The server's TLS identity: two PEM files in the data folder. Missing ones are made, self-signed and
/// good for `host` and for loopback, at the start; an operator may put his own in their place, and renew them while the
/// server runs.
class Certificate {
public:
  /// Throws when the files cannot be used.
  Certificate(const std::filesystem::path& folder, std::string host);

  /// Reads the files, which may be new, for the connections to come. When it throws, the former stay in use. What the
  /// operator should know of them goes into the log.
  void Read();
  /// To a peer that has just connected. Safe on any thread.
  bool Show(SSL& connection) const;

private:
  struct Identity;

  void Make() const;

  const std::filesystem::path file, keyFile;
  const std::string host;
  mutable std::mutex mutex;
  std::shared_ptr<const Identity> identity;
};
