/*
 * Defines what each request to the account server sends and what its answer changes. `BuildForm`
 * makes the form, `Judge` looks at the ended request, and `Accept` takes over the reply's content.
 * Redeeming a code and setting the newsletter go through the `Outbox` instead: `Keep` stores them
 * as errands, and effects registered at start-up apply their answers. Those effects therefore do
 * not depend on the request object that asked.
 */
#include "cloud/requests/AccountRequests.h"

#include "cloud/account/CloudSave_StoreLogin.h"
#include "cloud/account/CloudSave_UserSession.h"
#include "cloud/requests/AccountForm.h"
#include "cloud/requests/AccountReply.h"
#include "cloud/save/CloudSave_Controller.h"
#include "cloud/save/CloudSave_GameInterface.h"
#include "cloud/screens/CloudSave_Screen_RedeemCode.h"
#include "frame/server/CloudSave_Utils.h"

COMPONENT(CloudSave_ServerCoroutine_LoadGameSave);
COMPONENT(CloudSave_ServerCoroutine_StoreGameSave);
COMPONENT(CloudSave_ServerCoroutine_GetCareerOwner);
COMPONENT(CloudSave_ServerCoroutine_ChangePassword);
COMPONENT(CloudSave_ServerCoroutine_SendResetPassword);
COMPONENT(CloudSave_ServerCoroutine_SetNewsletter);
COMPONENT(CloudSave_ServerCoroutine_DeleteAccount);
COMPONENT(CloudSave_ServerCoroutine_RedeemCode);

namespace {

using Session = CloudSave_UserSession;

void OnCodeRedeemed(const Errand&, const std::string& reply) {
  const auto sku = AccountReply(reply).Value("SKU");
  // Without an SKU tag there is no reward, as when the code was refused.
  if (!sku) return;
  CloudSave_GameInterface::instance->OnUsePromoCode(*sku);
  // Also when this is the answer to a repeat that he knows nothing of.
  if (auto* screen = Scene::FindComponent<CloudSave_Screen_RedeemCode>()) screen->ShowReward(*sku);
}

/// A login in between has brought the server's older value.
void OnNewsletterSet(const Errand& errand, const std::string& reply) {
  // The value comes from the errand's first field, as the reply only confirms it.
  if (AccountReply(reply).Has("<OK>")) Session::newsletter_agree = errand.fields.front().second == "1";
}

// The second effect is registered only if the first call returns true.
const bool kEffectsSet =
    Outbox::SetEffect("RedeemCode", OnCodeRedeemed) && Outbox::SetEffect("SetNewsletter", OnNewsletterSet);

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
  // Emptied on failure as well, so that no save of an earlier request remains. The return value
  // tells a damaged save from an account that has none.
  loadedSave = save.value_or("");
  return save.has_value();
}

HttpFields CloudSave_ServerCoroutine_StoreGameSave::BuildForm() {
  if (CloudSave_Debug::debugLog) Log::Info("{}", saveGame);
  // The digest is taken from the plain save, not from what `AES_encrypt` returns.
  HttpFields form =
      With(AccountForm::OfSession("StoreGameSave"), {{"SaveName", CloudSave_GameInterface::instance->GetSaveName()},
                                                     {"SaveData", CloudSave_Utils::AES_encrypt(saveGame)},
                                                     {"DataMD5", CloudSave_Utils::MD5_encryptWithSalt(saveGame)}});
  const std::string& known = Session::cloudSave;
  // Names the cloud save that this device last knew, so that the server can tell if another has
  // taken its place. It uses the same salted digest as DataMD5. Empty means that none is known.
  form.emplace_back("ReplacesMD5", known.empty() ? "" : CloudSave_Utils::MD5_encryptWithSalt(known));
  return form;
}

void CloudSave_ServerCoroutine_StoreGameSave::Judge(const HttpRequest& ended) {
  // The refusal comes in the body of a request that itself succeeded, so both are tested. It is
  // set anew for each ended request.
  overtaken = ended.Succeeded() && Str::Contains(ended.Body(), "tCloudErrorSaveChanged");
  // Its owner looks at the other save first: it may be this device's own, whose answer was lost.
  if (!overtaken) CloudSave_ServerCoroutine::Judge(ended);
}

HttpFields CloudSave_ServerCoroutine_GetCareerOwner::BuildForm() {
  // Needs no login: the save's own account and server are what the question is about.
  HttpFields form = AccountForm::Anonymous("GetCareerOwner", "");
  AccountForm::AddCareer(form);
  return form;
}

bool CloudSave_ServerCoroutine_GetCareerOwner::Accept(const AccountReply& reply) {
  AccountForm::FreeCareer(reply);
  // The reply has nothing else to offer, so a career that is not free is no failure.
  return true;
}

bool CloudSave_ServerCoroutine_ChangePassword::CanSend() const {
  return CloudSave_UserSession::IsLoggedIn() && !oldPassword.empty() && !newPassword.empty();
}

HttpFields CloudSave_ServerCoroutine_ChangePassword::BuildForm() {
  // Until the answer comes, any of them may be the right one.
  unanswered = CloudSave_StoreLogin::GetString(CloudSave_Controller::prefsKeyNewPassword);
  // Each attempt adds a line: after "aaaa" and "bbbb" without an answer the entry reads
  // "\naaaa\nbbbb". It is written before the form goes out, since the server may carry out a
  // change whose answer gets lost.
  CloudSave_StoreLogin::SetString(CloudSave_Controller::prefsKeyNewPassword, unanswered + '\n' + newPassword);
  // Signed with the old password as entered, not with the one the session holds.
  return With(AccountForm::Signed("ChangePassword", CloudSave_UserSession::logged_email, oldPassword),
              {{"NewPassword", CloudSave_Utils::MD5_encrypt(newPassword)}});
}

void CloudSave_ServerCoroutine_ChangePassword::Judge(const HttpRequest& ended) {
  // A refusal rules out only the password of this attempt; earlier unanswered ones stay in the
  // list. With no answer the longer list remains.
  if (ended.Body().starts_with("<ERROR="))
    CloudSave_StoreLogin::SetString(CloudSave_Controller::prefsKeyNewPassword, unanswered);
  CloudSave_ServerCoroutine::Judge(ended);
}

bool CloudSave_ServerCoroutine_ChangePassword::Accept(const AccountReply&) {
  // The session changes too, or the next form from `OfSession` would still be signed with the old
  // password. The list of candidates can go, now that the right one is known.
  Session::logged_password = newPassword;
  CloudSave_StoreLogin::DeleteKey(CloudSave_Controller::prefsKeyNewPassword);
  CloudSave_StoreLogin::SetString(CloudSave_Controller::prefsKeyPassword, newPassword);
  CloudSave_StoreLogin::Save();
  return true;
}

HttpFields CloudSave_ServerCoroutine_SendResetPassword::BuildForm() {
  // The address comes from the request itself, as nobody needs to be logged in.
  return With(AccountForm::Anonymous("SendResetPassword", email),
              {{"lang", CloudSave_GameInterface::instance->GetTextsLanguageID()}});
}

HttpFields CloudSave_ServerCoroutine_Errand::Keep(const std::string& action, const HttpFields& fields) {
  // The errand is held as a member because `Judge` settles this very one, so `BuildForm` has to
  // run first.
  errand = Outbox::Keep(action, fields);
  return errand.Form();
}

void CloudSave_ServerCoroutine_Errand::Judge(const HttpRequest& ended) {
  Outbox::Settle(errand, ended);
  CloudSave_ServerCoroutine::Judge(ended);
}

HttpFields CloudSave_ServerCoroutine_SetNewsletter::BuildForm() {
  // `OnNewsletterSet` reads the first field and compares it with "1", so the order and both values
  // must match it.
  return Keep("SetNewsletter", {{"Newsletter", consent ? "1" : "0"}});
}

HttpFields CloudSave_ServerCoroutine_DeleteAccount::BuildForm() {
  // Signed with this request's own password instead of the session's, so the server checks what
  // was entered for the deletion.
  return AccountForm::Signed("DeleteAccount", Session::logged_email, password);
}

bool CloudSave_ServerCoroutine_DeleteAccount::Accept(const AccountReply&) {
  CloudSave_Controller::Instance()->On_DeleteAccountScreen_Deleted();
  return true;
}

// The reward is not handled here but in `OnCodeRedeemed`, once the errand is answered.
HttpFields CloudSave_ServerCoroutine_RedeemCode::BuildForm() { return Keep("RedeemCode", {{"Code", code}}); }
