#pragma once

#include <string>

/// The remembered login. Passwords go to the secret store, all else to the preferences.
class CloudSave_StoreLogin {
public:
  static bool HasKey(const std::string& key);
  static std::string GetString(const std::string& key);
  static void SetString(const std::string& key, const std::string& val);
  static int GetInt(const std::string& key);
  static void SetInt(const std::string& key, int val);
  static void DeleteKey(const std::string& key);
  static void Save();
};
