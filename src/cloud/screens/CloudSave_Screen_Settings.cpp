/*
 * Shows the newsletter consent held in the session, sends each change to the server and passes the
 * other buttons on to the controller. Those buttons do not check for a running request, so the
 * player can leave while a change is being sent.
 */
#include "cloud/screens/CloudSave_Screen_Settings.h"

#include "cloud/account/CloudSave_UserSession.h"
#include "cloud/requests/AccountRequests.h"
#include "cloud/save/CloudSave_Controller.h"
#include "frame/components/CloudSave_Checkbox.h"

COMPONENT(CloudSave_Screen_Settings, BASE(CloudSave_Screen), FIELDS(newsletterToggle),
          MESSAGES(OnSwitchNewsletter, OnClickChangePassword, OnClickResetPassword, OnClickDeleteAccount,
                   OnClickRedeemCode, OnClickBack));

void CloudSave_Screen_Settings::OnActivated() { newsletterToggle->SetChecked(CloudSave_UserSession::newsletter_agree); }

void CloudSave_Screen_Settings::OnSwitchNewsletter(bool consent) {
  // The checkbox has already changed by now, so a switch that cannot be sent is undone by showing
  // the session's value again. Otherwise the box would show a consent that was never requested.
  if (IsBusy()) return newsletterToggle->SetChecked(CloudSave_UserSession::newsletter_agree);
  CloudSave_UserSession::newsletter_agree = consent;
  auto& request = NewRequest<CloudSave_ServerCoroutine_SetNewsletter>();
  request.consent = consent;
  Send(request);
}

void CloudSave_Screen_Settings::OnClickChangePassword() { Controller().On_SettingsScreen_ChangePassword(); }

void CloudSave_Screen_Settings::OnClickResetPassword() { Controller().On_SettingsScreen_ResetPassword(); }

void CloudSave_Screen_Settings::OnClickDeleteAccount() { Controller().On_SettingsScreen_DeleteAccount(); }

void CloudSave_Screen_Settings::OnClickRedeemCode() { Controller().On_SettingsScreen_RedeemCode(); }

void CloudSave_Screen_Settings::OnClickBack() { Controller().On_SettingsScreen_Back(); }
