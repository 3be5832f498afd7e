/*
 * Reads the account client's settings through `Settings` on each call and shapes them for use.
 */
#include "cloud/account/CloudSave_Config.h"

#include "engine/core/Str.h"
#include "engine/services/Settings.h"

std::string CloudSave_Config::ServerUrl() {
  // Strips each slash at the end, so that `URLtoServer` joins its path with exactly one.
  std::string url = Settings::Get("server_url");
  while (url.ends_with('/')) url.pop_back();
  return url;
}

std::string CloudSave_Config::URLtoServer() { return ServerUrl() + "/Game/Server.php"; }

std::string CloudSave_Config::gameHashCode() { return Settings::Get("game_token"); }

std::string CloudSave_Config::md5salt() { return Settings::Get("save_salt"); }

uint32_t CloudSave_Config::accountCodeMask() {
  // A value that does not parse counts as 0, which leaves account codes unscrambled.
  return uint32_t(Str::ParseInt64(Settings::Get("account_code_mask")).value_or(0));
}
