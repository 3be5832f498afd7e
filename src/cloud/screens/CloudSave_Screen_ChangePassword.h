/*
 * Declares a three-field password form whose success flag, cleared at each showing, blocks a
 * second change until the screen is shown again.
 */
#pragma once

#include "cloud/screens/CloudSave_Screen.h"

/// Changes the password, once each time it is shown.
class CloudSave_Screen_ChangePassword : public CloudSave_Screen {
public:
  Ref<Text> emailText;
  Ref<MUI_InputText> oldPasswordField, newPasswordField, repeatNewPasswordField;

  void OnClickChangePassword();
  void OnClickBack();

private:
  void OnActivated() override;
  void OnRequestEnded(CloudSave_ServerCoroutine& request) override;

  std::string newPassword;
  bool passwordChanged = false;
};
