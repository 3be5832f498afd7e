/*
 * Accepting turns the stored form into a registering login request; declining hands the form back
 * to the login screen. On both ways out the controller is told first, and the login screen is
 * called after it.
 */
#include "cloud/screens/CloudSave_Screen_TermsOfUse.h"

#include "cloud/requests/CloudSave_ServerCoroutine_Login.h"
#include "cloud/save/CloudSave_Controller.h"
#include "cloud/screens/CloudSave_Screen_Login.h"

COMPONENT(CloudSave_Screen_TermsOfUse, BASE(CloudSave_Screen), MESSAGES(OnClickYes, OnClickNo));

void CloudSave_Screen_TermsOfUse::OnClickYes() {
  // Further clicks while a request runs send nothing.
  if (IsBusy()) return;
  auto& request = NewRequest<CloudSave_ServerCoroutine_Login>();
  request.registering = true;
  request.email = details.email;
  request.password = details.password;
  request.newsletter = details.newsletter;
  Send(request);
}

void CloudSave_Screen_TermsOfUse::OnClickNo() {
  Controller().On_TermsOfUseScreen_No();
  Controller().loginScreen->OnBackFromTermsOfUse(details);
}

// In this class only OnClickYes sends, so the cast holds.
void CloudSave_Screen_TermsOfUse::OnRequestEnded(CloudSave_ServerCoroutine& request) {
  CloudSave_Screen_Login& login = *Controller().loginScreen;
  Controller().On_TermsOfUseScreen_Completed();
  login.CopyInfoMessage(*this);
  login.OnBackFromTermsOfUseLogin(static_cast<CloudSave_ServerCoroutine_Login&>(request));
}
