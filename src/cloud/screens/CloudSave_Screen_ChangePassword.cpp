/*
 * Sends the old and the new password once the form passes its local checks, then refuses further
 * presses after a success. A press starts a request through the base class, and its end comes back
 * to OnRequestEnded, which sets the flag that the next press tests. Showing the screen again
 * clears the flag.
 */
#include "cloud/screens/CloudSave_Screen_ChangePassword.h"

#include "cloud/account/CloudSave_UserSession.h"
#include "cloud/requests/AccountRequests.h"
#include "cloud/save/CloudSave_Controller.h"
#include "engine/render/Text.h"
#include "ui/UI.h"
#include "ui/widgets/MUI_InputText.h"

COMPONENT(CloudSave_Screen_ChangePassword, BASE(CloudSave_Screen),
          FIELDS(emailText, oldPasswordField, newPasswordField, repeatNewPasswordField),
          MESSAGES(OnClickChangePassword, OnClickBack));

void CloudSave_Screen_ChangePassword::OnActivated() {
  newPassword.clear();
  passwordChanged = false;
  UI::SetText(emailText, CloudSave_UserSession::logged_email);
}

void CloudSave_Screen_ChangePassword::OnClickChangePassword() {
  if (IsBusy() || passwordChanged) return;
  newPassword = newPasswordField->GetText();
  // The checks stop at the first failure, so only one warning is raised: an empty old password is
  // reported before a new one that is too short.
  if (!Require(!oldPasswordField->GetText().empty(), "tCloudOldPasswordEmptyMessage") ||
      !RequireLongPassword(newPassword) ||
      !Require(newPassword == repeatNewPasswordField->GetText(), "tCloudEnterRepeatPasswordDiffersMessage")) {
    return;
  }
  auto& request = NewRequest<CloudSave_ServerCoroutine_ChangePassword>();
  request.oldPassword = oldPasswordField->GetText();
  request.newPassword = newPassword;
  Send(request);
}

void CloudSave_Screen_ChangePassword::OnRequestEnded(CloudSave_ServerCoroutine& request) {
  passwordChanged = request.GetResult();
  if (passwordChanged) InfoMessage("tCloudPasswordChangedInfo", false);
}

void CloudSave_Screen_ChangePassword::OnClickBack() { Controller().On_ChangePasswordScreen_Back(); }
