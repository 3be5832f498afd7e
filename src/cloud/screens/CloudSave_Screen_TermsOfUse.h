#pragma once

#include "cloud/screens/AccountDetails.h"
#include "cloud/screens/CloudSave_Screen.h"

/// The last step of registering: accepting sends the form, and the login screen takes the outcome.
class CloudSave_Screen_TermsOfUse : public CloudSave_Screen {
public:
  void Init(AccountDetails form) { details = std::move(form); }

  void OnClickYes();
  void OnClickNo();

private:
  void OnRequestEnded(CloudSave_ServerCoroutine& request) override;

  AccountDetails details;
};
