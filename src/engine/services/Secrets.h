#pragma once

#include <optional>
#include <string>

/// Passwords, kept in the desktop's keyring and apart for each data folder. On a machine without a
/// keyring a secret lasts until the game closes; it is never written anywhere else.
class Secrets {
public:
  static std::optional<std::string> Get(const std::string& key);
  /// False when the secret will not outlast this run.
  static bool Set(const std::string& key, const std::string& value);
  static void Delete(const std::string& key);
};
