#pragma once

#include <string>

/// The settings of the account client.
class CloudSave_Config {
public:
  static inline const std::string cloudSaveSceneName = "CloudSave";
  static constexpr bool useEncryption = false;

  /// Appended to a text before its digest is taken; shared with the server.
  static std::string md5salt();
};
