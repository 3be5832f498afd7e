#pragma once

#include <string>

/// The remembered login. The password goes to the secret store, all else to the preferences.
class CloudSave_StoreLogin {
public:
  static void SetString(const std::string& key, const std::string& val);
  static void Save();
};
