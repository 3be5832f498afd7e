/*
 * Sends the typed password with a request to delete the account, unless the field is empty or a
 * request is running. It has no handler of its own for the reply; leaving goes through the
 * controller.
 */
#include "cloud/screens/CloudSave_Screen_DeleteAccount.h"

#include "cloud/requests/AccountRequests.h"
#include "cloud/save/CloudSave_Controller.h"
#include "ui/widgets/MUI_InputText.h"

COMPONENT(CloudSave_Screen_DeleteAccount, BASE(CloudSave_Screen), FIELDS(passwordField),
          MESSAGES(OnClickDelete, OnClickBack));

void CloudSave_Screen_DeleteAccount::OnClickDelete() {
  if (IsBusy() || !Require(!passwordField->GetText().empty(), "tEnterPassword")) return;
  auto& request = NewRequest<CloudSave_ServerCoroutine_DeleteAccount>();
  request.password = passwordField->GetText();
  Send(request);
}

void CloudSave_Screen_DeleteAccount::OnClickBack() { Controller().On_DeleteAccountScreen_Back(); }
