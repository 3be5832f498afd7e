#pragma once

#include "cloud/requests/CloudSave_ServerCoroutine.h"

class CloudSave_Checkbox;
class CloudSave_Controller;
class CloudSave_InfoMessage;
class MUI_InputText;

/// One screen of the account scene. It runs one request at a time, shows that request's messages on
/// its info line, and lets go of it when the controller switches to another screen.
class CloudSave_Screen : public Component, public CloudSave_CoroutineCallback {
public:
  Ref<CloudSave_InfoMessage> infoMessage;
  /// Masked and unmasked together, by any of the checkboxes.
  std::vector<Ref<MUI_InputText>> passwordFields;
  std::vector<Ref<CloudSave_Checkbox>> togglesShowPassword;

  /// Shows the screen with an empty info line and empty password fields.
  void ActivateScreen();
  void DeactivateScreen();
  void OnSwitchShowPassword(bool on);

  void InfoMessage(const std::string& strMsg, bool warning) override;
  void CopyInfoMessage(const CloudSave_Screen& from);

  static std::string TranslateText(const std::string& msg);
  /// Reads "<ERROR=key#extra>" too.
  static std::string TranslateTextWithErrorParse(const std::string& msg);

protected:
  static CloudSave_Controller& Controller();

  virtual void OnActivated() {}
  /// The screen is free for another request by now; this one can be read until the frame ends.
  virtual void OnRequestEnded(CloudSave_ServerCoroutine&) {}

  bool IsBusy() const { return bool(runningCoroutine); }
  /// Set its parameters, then `Send` it.
  template <class Request>
  Request& NewRequest() {
    return *CloudSave_ServerCoroutine::Instantiate<Request>(this);
  }
  void Send(CloudSave_ServerCoroutine& request);

  void SetInfoMessageText(const std::string& strMsg, bool warning);
  void ClearInfoMessage() { SetInfoMessageText("", false); }
  // Each of these shows a warning when it fails.
  bool Require(bool condition, const std::string& warningKey);
  bool RequireEmail(const std::string& email);
  bool RequireLongPassword(const std::string& password);

private:
  void OnDestroyed() override { LetGoOfRequest(); }
  void LetGoOfRequest();
  void OnStartCoroutine(CloudSave_ServerCoroutine*) override { ClearInfoMessage(); }
  void OnEndCoroutine(CloudSave_ServerCoroutine* request) override;

  Ref<CloudSave_ServerCoroutine> runningCoroutine;
};
