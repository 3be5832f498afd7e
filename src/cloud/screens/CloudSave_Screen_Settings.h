#pragma once

#include "cloud/screens/CloudSave_Screen.h"

/// The newsletter consent, and the way to the screens that keep an account.
class CloudSave_Screen_Settings : public CloudSave_Screen {
public:
  Ref<CloudSave_Checkbox> newsletterToggle;

  void OnSwitchNewsletter(bool consent);
  void OnClickChangePassword();
  void OnClickResetPassword();
  void OnClickDeleteAccount();
  void OnClickRedeemCode();
  void OnClickBack();

private:
  void OnActivated() override;
};
