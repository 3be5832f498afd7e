/*
 * Routes each key of the remembered login to one of two stores. `IsSecret` decides by the key's
 * name, so reading, writing, looking up and deleting agree on the place.
 */
#include "cloud/account/CloudSave_StoreLogin.h"

#include "engine/services/Prefs.h"
#include "engine/services/Secrets.h"

namespace {

// A new key that holds a password must be added here, or it lands in the preferences as plain
// text.
bool IsSecret(const std::string& key) { return key == "CloudSave_password" || key == "CloudSave_newPassword"; }

}  // namespace

bool CloudSave_StoreLogin::HasKey(const std::string& key) {
  return IsSecret(key) ? Secrets::Get(key).has_value() : Prefs::HasKey(key);
}

std::string CloudSave_StoreLogin::GetString(const std::string& key) {
  return IsSecret(key) ? Secrets::Get(key).value_or("") : Prefs::GetString(key);
}

void CloudSave_StoreLogin::SetString(const std::string& key, const std::string& val) {
  if (IsSecret(key)) {
    Secrets::Set(key, val);
  } else {
    Prefs::SetString(key, val);
  }
}

// Numbers skip the test, so a secret must be stored as a string.
int CloudSave_StoreLogin::GetInt(const std::string& key) { return Prefs::GetInt(key); }

void CloudSave_StoreLogin::SetInt(const std::string& key, int val) { Prefs::SetInt(key, val); }

void CloudSave_StoreLogin::DeleteKey(const std::string& key) {
  if (IsSecret(key)) {
    Secrets::Delete(key);
  } else {
    Prefs::DeleteKey(key);
  }
}

void CloudSave_StoreLogin::Save() { Prefs::Save(); }
