#pragma once

#include <filesystem>
#include <string>

/// The server's TLS identity: two PEM files in the data folder. Missing ones are made, self-signed and
/// good for `host` and for loopback; an operator may put his own in their place.
struct Certificate {
  Certificate(const std::filesystem::path& folder, const std::string& host);

  const std::filesystem::path file;
  const std::filesystem::path keyFile;
};
