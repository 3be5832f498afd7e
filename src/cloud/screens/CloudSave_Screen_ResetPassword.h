#pragma once

#include "cloud/screens/CloudSave_Screen.h"

/// Has the server mail a link for a new password, once each time it is shown.
class CloudSave_Screen_ResetPassword : public CloudSave_Screen {
public:
  Ref<MUI_InputText> emailField;

  void Init(bool fromSettings) { backToSettings = fromSettings; }
  void OnClickResetPassword();
  void OnClickBack();

private:
  void OnActivated() override;
  void OnRequestEnded(CloudSave_ServerCoroutine& request) override;

  bool passwordSend = false;
  /// Rather than to the login screen.
  bool backToSettings = false;
};
