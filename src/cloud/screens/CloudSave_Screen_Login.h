#pragma once

#include "cloud/screens/AccountDetails.h"
#include "cloud/screens/CloudSave_Screen.h"

class CloudSave_ServerCoroutine_Login;

/// Logs in, or gathers the form for a new account. While it is shown nobody is logged in. The instance
/// that has no button logs in by itself, with the remembered login.
class CloudSave_Screen_Login : public CloudSave_Screen {
public:
  enum class Mode { Register, Login };

  Ref<Object> loginTab, registerTab;
  Ref<Text> loginButtonText;
  Ref<MUI_InputText> emailField, passwordField, repeatPasswordField;
  Ref<CloudSave_Checkbox> newsletterToggle;
  std::vector<Ref<Object>> onlyToRegister, onlyToLogIn;

  void OnClickLogin() { OnLogin(false); }
  void OnClickSwitchRegister();
  void OnClickSwitchLogin();
  void OnClickShowInfo();
  void OnClickResetPassword();
  void OnClickBack();

  void SetMode(Mode chosen);
  /// Puts a form back for correction.
  void OnBackFromTermsOfUse(const AccountDetails& details);
  void OnBackFromTermsOfUseLogin(const CloudSave_ServerCoroutine_Login& request);

private:
  void OnActivated() override;
  void OnRequestEnded(CloudSave_ServerCoroutine& request) override;

  bool IsAutoLogin() const { return !loginButtonText; }
  void OnLogin(bool confirmDeleteSaveOnRegister);
  void LogIn(const AccountDetails& details);
  void Register(const AccountDetails& details, bool confirmDeleteSave);
  void OnCareerOwnerKnown(const AccountDetails& details);
  void Welcome(const CloudSave_ServerCoroutine_Login& request);
  void AskToDeleteSave(CloudSave_Screen* backTo, std::function<void(bool)> answer);
  void DeleteSaveOnLoginToEmptyCallback(bool result);

  Mode mode = Mode::Login;
  /// Waits for the server to say whose the local save is.
  AccountDetails registration;
};
