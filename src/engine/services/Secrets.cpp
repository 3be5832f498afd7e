/*
 * Keeps secrets in the desktop keyring through libsecret, with a map in front that answers
 * repeated questions. Get fills the map from the keyring, while Set and Delete change the map
 * first and the keyring after. The keyring calls are synchronous and hold up the caller until they
 * return.
 */
#include "engine/services/Secrets.h"

#include <libsecret/secret.h>

#include "engine/Engine.h"
#include "engine/services/Device.h"

namespace {

// Storing, looking up and clearing must name the same attributes, or entries are not found again.
const SecretSchema kSchema = {
    "com.galleonix.Secret",
    SECRET_SCHEMA_NONE,
    {{"folder", SECRET_SCHEMA_ATTRIBUTE_STRING}, {"key", SECRET_SCHEMA_ATTRIBUTE_STRING}},
};

/// By data folder and key: what this run has read or written, so that the keyring is asked only once.
std::map<std::pair<std::string, std::string>, std::optional<std::string>> known;

std::optional<std::string> LookUp(const std::string& folder, const std::string& key) {
  const std::unique_ptr<gchar, decltype(&secret_password_free)> secret(
      secret_password_lookup_sync(&kSchema, nullptr, nullptr, "folder", folder.c_str(), "key", key.c_str(), nullptr),
      secret_password_free);
  // A failed lookup looks the same as a missing secret, since no error is asked for.
  if (!secret) return std::nullopt;
  return secret.get();
}

}  // namespace

std::optional<std::string> Secrets::Get(const std::string& key) {
  const std::string folder = Device::DataFolder();
  const auto [entry, isNew] = known.try_emplace({folder, key});
  // A missing secret is remembered too, as nullopt.
  if (isNew) entry->second = LookUp(folder, key);
  return entry->second;
}

bool Secrets::Set(const std::string& key, const std::string& value) {
  const std::string folder = Device::DataFolder();
  known[{folder, key}] = value;
  const bool kept = secret_password_store_sync(&kSchema, SECRET_COLLECTION_DEFAULT, "Galleonix", value.c_str(), nullptr,
                                               nullptr, "folder", folder.c_str(), "key", key.c_str(), nullptr);
  if (!kept) Log::Warning("Secrets: there is no keyring to remember {} in", key);
  return kept;
}

void Secrets::Delete(const std::string& key) {
  const std::string folder = Device::DataFolder();
  // Kept as nullopt, not erased, so that the next Get does not ask the keyring again.
  known[{folder, key}] = std::nullopt;
  secret_password_clear_sync(&kSchema, nullptr, nullptr, "folder", folder.c_str(), "key", key.c_str(), nullptr);
}
