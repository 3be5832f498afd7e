#include "cloud/requests/AccountRequests.h"

#include "cloud/account/CloudSave_UserSession.h"
#include "cloud/requests/AccountForm.h"
#include "cloud/requests/AccountReply.h"
#include "cloud/save/CloudSave_GameInterface.h"
#include "frame/server/CloudSave_Utils.h"

COMPONENT(CloudSave_ServerCoroutine_LoadGameSave);
COMPONENT(CloudSave_ServerCoroutine_StoreGameSave);
COMPONENT(CloudSave_ServerCoroutine_ChangePassword);
COMPONENT(CloudSave_ServerCoroutine_SendResetPassword);
COMPONENT(CloudSave_ServerCoroutine_SetNewsletter);
COMPONENT(CloudSave_ServerCoroutine_DeleteAccount);
COMPONENT(CloudSave_ServerCoroutine_RedeemCode);

namespace {

HttpFields With(HttpFields form, const HttpFields& further) {
  form.insert(form.end(), further.begin(), further.end());
  return form;
}

}  // namespace

HttpFields CloudSave_ServerCoroutine_LoadGameSave::BuildForm() {
  return With(AccountForm::OfSession("LoadGameSave"), {{"SaveName", CloudSave_GameInterface::instance->GetSaveName()}});
}

bool CloudSave_ServerCoroutine_LoadGameSave::Accept(const AccountReply& reply) {
  const std::optional<std::string> save = reply.ParseSaveFromServer();
  if (!save) InfoMessage("tCloudErrorSaveDamaged", true);
  loadedSave = save.value_or("");
  return save.has_value();
}

HttpFields CloudSave_ServerCoroutine_StoreGameSave::BuildForm() {
  if (CloudSave_Debug::debugLog) Log::Info("{}", saveGame);
  return With(AccountForm::OfSession("StoreGameSave"), {{"SaveName", CloudSave_GameInterface::instance->GetSaveName()},
                                                        {"SaveData", CloudSave_Utils::AES_encrypt(saveGame)},
                                                        {"DataMD5", CloudSave_Utils::MD5_encryptWithSalt(saveGame)}});
}

bool CloudSave_ServerCoroutine_ChangePassword::CanSend() const {
  return CloudSave_UserSession::IsLoggedIn() && !oldPassword.empty() && !newPassword.empty();
}

HttpFields CloudSave_ServerCoroutine_ChangePassword::BuildForm() {
  return With(AccountForm::Signed("ChangePassword", CloudSave_UserSession::logged_email, oldPassword),
              {{"NewPassword", CloudSave_Utils::MD5_encrypt(newPassword)}});
}

HttpFields CloudSave_ServerCoroutine_SendResetPassword::BuildForm() {
  return With(AccountForm::Anonymous("SendResetPassword", email),
              {{"lang", CloudSave_GameInterface::instance->GetTextsLanguageID()}});
}

HttpFields CloudSave_ServerCoroutine_SetNewsletter::BuildForm() {
  return With(AccountForm::OfSession("SetNewsletter"), {{"Newsletter", consent ? "1" : "0"}});
}

HttpFields CloudSave_ServerCoroutine_DeleteAccount::BuildForm() {
  return AccountForm::Signed("DeleteAccount", CloudSave_UserSession::logged_email, password);
}

HttpFields CloudSave_ServerCoroutine_RedeemCode::BuildForm() {
  return With(AccountForm::OfSession("RedeemCode"), {{"Code", code}});
}

bool CloudSave_ServerCoroutine_RedeemCode::Accept(const AccountReply& reply) {
  resultSku = reply.Value("SKU").value_or("");
  return true;
}
