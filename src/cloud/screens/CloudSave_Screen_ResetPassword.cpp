/*
 * Requests a password reset for the typed address and, after a success, ignores further presses
 * until the screen is shown again. The field starts with the stored address, which the player may
 * change.
 */
#include "cloud/screens/CloudSave_Screen_ResetPassword.h"

#include "cloud/account/CloudSave_StoreLogin.h"
#include "cloud/requests/AccountRequests.h"
#include "cloud/save/CloudSave_Controller.h"
#include "ui/widgets/MUI_InputText.h"

COMPONENT(CloudSave_Screen_ResetPassword, BASE(CloudSave_Screen), FIELDS(emailField),
          MESSAGES(OnClickResetPassword, OnClickBack));

void CloudSave_Screen_ResetPassword::OnActivated() {
  passwordSend = false;
  emailField->SetText(CloudSave_StoreLogin::GetString(CloudSave_Controller::prefsKeyEmail));
}

void CloudSave_Screen_ResetPassword::OnClickResetPassword() {
  if (IsBusy() || passwordSend || !RequireEmail(emailField->GetText())) return;
  auto& request = NewRequest<CloudSave_ServerCoroutine_SendResetPassword>();
  request.email = emailField->GetText();
  Send(request);
}

void CloudSave_Screen_ResetPassword::OnRequestEnded(CloudSave_ServerCoroutine& request) {
  // A failure leaves the flag false, so the player can try again at once.
  passwordSend = request.GetResult();
  if (passwordSend) InfoMessage("tCloudSendResetPasswordDoneInfo", false);
}

// Showing the screen does not reset `backToSettings`, so Init must be called whenever the way in
// changes.
void CloudSave_Screen_ResetPassword::OnClickBack() { Controller().On_ResetPasswordScreen_Back(backToSettings); }
