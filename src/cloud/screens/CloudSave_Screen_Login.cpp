/*
 * Logs a player in, or checks a registration form and passes it to the terms of use. Showing the
 * screen clears the session, then either logs in at once or fills the form from the stored login.
 * A press leads through OnLogin to LogIn or Register, and replies return to OnRequestEnded. Both a
 * login and a finished registration end in Welcome, which fills in the session, hands over the
 * cloud save and settles what becomes of a local save that belongs to another account.
 */
#include "cloud/screens/CloudSave_Screen_Login.h"

#include "cloud/account/CloudSave_StoreLogin.h"
#include "cloud/account/CloudSave_UserSession.h"
#include "cloud/requests/AccountRequests.h"
#include "cloud/requests/CloudSave_ServerCoroutine_Login.h"
#include "cloud/save/CloudSave_Controller.h"
#include "cloud/save/CloudSave_GameInterface.h"
#include "engine/render/Text.h"
#include "frame/components/CloudSave_Checkbox.h"
#include "ui/UI.h"
#include "ui/widgets/MUI_InputText.h"

COMPONENT(CloudSave_Screen_Login, BASE(CloudSave_Screen),
          FIELDS(loginTab, registerTab, loginButtonText, emailField, passwordField, repeatPasswordField,
                 newsletterToggle, onlyToRegister, onlyToLogIn),
          MESSAGES(OnClickLogin, OnClickSwitchRegister, OnClickSwitchLogin, OnClickShowInfo, OnClickResetPassword,
                   OnClickBack));

namespace {

using Session = CloudSave_UserSession;

/// The local save belongs to an account, and cannot move to another.
bool IsLocalSaveLinked() { return CloudSave_GameInterface::instance->GetSaveCloudUserId() != 0; }

AccountDetails LoadFromPreferences() {
  return {CloudSave_StoreLogin::GetString(CloudSave_Controller::prefsKeyEmail),
          CloudSave_StoreLogin::GetString(CloudSave_Controller::prefsKeyPassword)};
}

}  // namespace

// The automatic instance falls back on the session's password when none is stored, so that must be
// read before clearUser. It then returns without filling the form.
void CloudSave_Screen_Login::OnActivated() {
  AccountDetails remembered = LoadFromPreferences();
  if (IsAutoLogin() && remembered.password.empty()) remembered.password = Session::logged_password;
  Session::clearUser();
  if (IsAutoLogin()) return LogIn(remembered);

  emailField->SetText(remembered.email);
  passwordField->SetText(remembered.password);
  // With no stored address the player is taken for a new one and gets the registration form.
  SetMode(remembered.email.empty() ? Mode::Register : Mode::Login);
  if (!MUI_InputText::TouchScreenKeyboardSupported()) emailField->SetKeyboardInputActive(true);
}

// ---- The form ----

void CloudSave_Screen_Login::SetMode(Mode chosen) {
  mode = chosen;
  const bool registering = mode == Mode::Register;
  UI::SetSelected(registerTab, registering);
  UI::SetSelected(loginTab, !registering);
  for (Object* widget : onlyToRegister) SetActive(widget, registering);
  for (Object* widget : onlyToLogIn) SetActive(widget, !registering);
  UI::SetKey(loginButtonText, registering ? "tCloudButtonRegister" : "tCloudButtonLogin");
}

// Switching waits for a running request, as the password reset does; the info and back buttons
// work at any time.
void CloudSave_Screen_Login::OnClickSwitchRegister() {
  if (!IsBusy()) SetMode(Mode::Register);
}

void CloudSave_Screen_Login::OnClickSwitchLogin() {
  if (!IsBusy()) SetMode(Mode::Login);
}

void CloudSave_Screen_Login::OnClickShowInfo() { Controller().On_LoginScreen_ShowInfo(); }

void CloudSave_Screen_Login::OnClickResetPassword() {
  if (!IsBusy()) Controller().On_LoginScreen_ResetPassword();
}

void CloudSave_Screen_Login::OnClickBack() { Controller().On_LoginScreen_Back(); }

// Fills the repeated password too, so that an unchanged form passes the equality check at the next
// press.
void CloudSave_Screen_Login::OnBackFromTermsOfUse(const AccountDetails& details) {
  SetMode(Mode::Register);
  emailField->SetText(details.email);
  passwordField->SetText(details.password);
  repeatPasswordField->SetText(details.password);
  newsletterToggle->SetChecked(details.newsletter);
}

// ---- The attempt ----

void CloudSave_Screen_Login::OnLogin(bool confirmDeleteSaveOnRegister) {
  // The form is read anew at each press, so callers that restore a form must fill the fields
  // first. The flag matters only when registering: it says that the player has agreed to lose the
  // local save.
  const AccountDetails details{emailField->GetText(), passwordField->GetText(), newsletterToggle->isChecked()};
  if (IsBusy() || !RequireEmail(details.email) || !RequireLongPassword(details.password)) return;
  if (mode == Mode::Login) {
    LogIn(details);
  } else if (Require(details.password == repeatPasswordField->GetText(), "tCloudEnterRepeatPasswordDiffersMessage")) {
    Register(details, confirmDeleteSaveOnRegister);
  }
}

void CloudSave_Screen_Login::LogIn(const AccountDetails& details) {
  auto& request = NewRequest<CloudSave_ServerCoroutine_Login>();
  request.email = details.email;
  request.password = details.password;
  request.localSaveToCompare = CloudSave_GameInterface::instance->ExportGameSave();
  Send(request);
}

// A save with owner id 0, or one the player has agreed to lose, goes straight to the terms.
// Otherwise the form is parked in `registration`, because the owner request ends in a later call
// that does not carry it.
void CloudSave_Screen_Login::Register(const AccountDetails& details, bool confirmDeleteSave) {
  if (confirmDeleteSave || !IsLocalSaveLinked()) return Controller().ShowTermsOfUseScreen(details);
  registration = details;
  Send(NewRequest<CloudSave_ServerCoroutine_GetCareerOwner>());
}

void CloudSave_Screen_Login::OnCareerOwnerKnown(const AccountDetails& details) {
  // The link is tested again after the request: only an owner id that is still not 0 leads to the
  // question.
  if (!IsLocalSaveLinked()) return Controller().ShowTermsOfUseScreen(details);
  // The message screen shows this screen again before it calls back, and that refills the fields
  // from the stored login. The captured copy therefore has to be put back before OnLogin reads
  // them.
  AskToDeleteSave(this, [this, details](bool agreed) {
    OnBackFromTermsOfUse(details);
    if (agreed) OnLogin(true);
  });
}

void CloudSave_Screen_Login::AskToDeleteSave(CloudSave_Screen* backTo, std::function<void(bool)> answer) {
  Controller().ShowMessageScreen(TranslateText("tCloudMessageDeleteLocalSaveOnRegister"), true, backTo,
                                 std::move(answer));
}

// ---- The result ----

void CloudSave_Screen_Login::OnRequestEnded(CloudSave_ServerCoroutine& request) {
  const auto* login = dynamic_cast<CloudSave_ServerCoroutine_Login*>(&request);
  // This screen sends two kinds of request, so one that is not a login is the owner query.
  if (!login) return OnCareerOwnerKnown(registration);
  if (login->GetResult()) {
    Welcome(*login);
  } else if (IsAutoLogin()) {
    // Only the automatic instance reports a failure to the controller, with whether the server
    // refused the login. A failed manual login leaves the form in place for another try.
    Controller().On_LoginScreen_FailedAutoLogin(login->WasRefused());
  }
}

// Restores the form before looking at the result, so that a failed registration can be corrected
// and sent again.
void CloudSave_Screen_Login::OnBackFromTermsOfUseLogin(const CloudSave_ServerCoroutine_Login& request) {
  OnBackFromTermsOfUse({request.email, request.password, request.newsletter});
  if (!request.GetResult()) return;
  // Showing this screen has cleared what the reply brought.
  request.FillSession();
  // The player agreed to this before the terms; it waits until there is an account to lose the save for.
  if (IsLocalSaveLinked()) CloudSave_GameInterface::instance->DeleteLocalSaveOnRegister();
  Welcome(request);
}

// Needs the account id in the session already, to compare it with the save's owner. A login whose
// cloud save could not be loaded skips that comparison and still completes.
void CloudSave_Screen_Login::Welcome(const CloudSave_ServerCoroutine_Login& request) {
  Session::logged_email = request.email;
  Session::logged_password = request.password;
  if (request.GetLoadSaveResult()) {
    const uint32_t owner = CloudSave_GameInterface::instance->GetSaveCloudUserId();
    const bool isAnothers = owner != 0 && owner != Session::logged_account_id;
    // Asks only when the local save is another account's and this cloud is empty: owner 7, account
    // 9 and an empty cloud ask, while owner 0 or 9 does not. Login then completes in the callback
    // instead of below.
    const bool asksToDelete = isAnothers && request.GetLoadedSave().empty();
    Controller().OnReceivedCloudSave(this, request.GetLoadedSave(), !asksToDelete);
    if (asksToDelete)
      return AskToDeleteSave(nullptr, [this](bool agreed) { DeleteSaveOnLoginToEmptyCallback(agreed); });
  }
  if (!IsAutoLogin()) CloudSave_Controller::RememberLogin();
  Controller().On_LoginScreen_LoggedIn();
}

// A refusal keeps the local save and goes back to the login through the controller. Agreement
// deletes the save before the login is remembered and completed.
void CloudSave_Screen_Login::DeleteSaveOnLoginToEmptyCallback(bool result) {
  if (!result) return Controller().OnSelectScreen_ShowLogin(false);
  CloudSave_GameInterface::instance->DeleteLocalSaveOnRegister();
  CloudSave_Controller::RememberLogin();
  Controller().On_LoginScreen_LoggedIn();
}
