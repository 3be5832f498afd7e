#include "cloud/requests/AccountForm.h"

#include "cloud/account/CloudSave_Config.h"
#include "cloud/account/CloudSave_UserSession.h"
#include "cloud/save/CloudSave_GameInterface.h"
#include "frame/server/CloudSave_Utils.h"

HttpFields AccountForm::Anonymous(const std::string& action, const std::string& email) {
  const CloudSave_GameInterface& game = *CloudSave_GameInterface::instance;
  return {{"Action", action},
          {"Hash", CloudSave_Config::gameHashCode()},
          {"GameName", game.GetGameID()},
          {"GameVersion", game.GetGameVersion()},
          {"SID", CloudSave_UserSession::session_id},
          {"Mail", CloudSave_Utils::AES_encrypt(email)}};
}

HttpFields AccountForm::Signed(const std::string& action, const std::string& email, const std::string& password) {
  HttpFields form = Anonymous(action, email);
  form.emplace_back("Password", CloudSave_Utils::MD5_encrypt(password));
  return form;
}

HttpFields AccountForm::OfSession(const std::string& action) {
  return Signed(action, CloudSave_UserSession::logged_email, CloudSave_UserSession::logged_password);
}

HttpRequest AccountForm::Post(const HttpFields& form) {
  return HttpRequest::Post(CloudSave_Utils::GetUrlWithSecureProtocol(CloudSave_Config::URLtoServer()), form);
}
