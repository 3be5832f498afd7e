/*
 * Sends account requests straight to the server named in the settings. Form builds the fields,
 * Post sends them and blocks until the reply is there, and the other calls are Posts with fields
 * of their own.
 */
#include "harness/TestAccount.h"

#include <chrono>
#include <thread>

#include "engine/core/Encoding.h"
#include "engine/services/Settings.h"

HttpFields TestAccount::Form(const std::string& action, const HttpFields& fields) const {
  HttpFields form{{"Action", action},
                  {"Hash", Settings::Get("game_token")},
                  {"GameName", "Galleonix"},
                  {"GameVersion", "1.0.0.0"},
                  {"SID", ""},
                  {"Mail", email},
                  {"Password", Encoding::Md5(password)}};
  // These are appended and replace nothing, so a key used above would be sent twice.
  form.insert(form.end(), fields.begin(), fields.end());
  return form;
}

std::string TestAccount::Post(const std::string& action, const HttpFields& fields) const {
  return Finished(HttpRequest::Post(Settings::Get("server_url") + "/Game/Server.php", Form(action, fields))).Body();
}

int TestAccount::Register() const {
  constexpr std::string_view kTag = "<ACCOUNT_ID=";
  const std::string reply = Post("Register", {{"Newsletter", "0"}});
  const size_t tag = reply.find(kTag);
  // In "<ACCOUNT_ID=42>" the number starts right after the tag, and stoi stops at the bracket.
  return tag == reply.npos ? 0 : std::stoi(reply.substr(tag + kTag.size()));
}

// The checksum covers the save followed by the salt from the settings.
std::string TestAccount::StoreSave(const std::string& save) const {
  return Post(
      "StoreGameSave",
      {{"SaveName", "gameplay"}, {"SaveData", save}, {"DataMD5", Encoding::Md5(save + Settings::Get("save_salt"))}});
}

HttpRequest Finished(HttpRequest request) {
  while (!request.IsDone()) std::this_thread::sleep_for(std::chrono::microseconds(200));
  return request;
}
