/*
 * Sends a trimmed code to be redeemed, provided that it is not empty and the game has a save to
 * receive the reward. The reply is not handled in this class: ShowReward is public and has to be
 * called from outside with the product.
 */
#include "cloud/screens/CloudSave_Screen_RedeemCode.h"

#include "cloud/requests/AccountRequests.h"
#include "cloud/save/CloudSave_Controller.h"
#include "cloud/save/CloudSave_GameInterface.h"
#include "engine/render/Text.h"
#include "ui/UI.h"
#include "ui/widgets/MUI_InputText.h"

COMPONENT(CloudSave_Screen_RedeemCode, BASE(CloudSave_Screen), FIELDS(codeField, messageWnd, messageText),
          MESSAGES(OnClickRedeemCode, OnClickBack));

void CloudSave_Screen_RedeemCode::OnActivated() { codeField->SetText(""); }

void CloudSave_Screen_RedeemCode::OnClickRedeemCode() {
  // Spaces alone count as an empty code.
  const std::string code = Str::Trim(codeField->GetText());
  if (IsBusy() || !Require(!code.empty(), "tCloudPromoCodeInvalidCode") ||
      !Require(CloudSave_GameInterface::instance->HaveSaveForPromoCode(), "tCloudPromoCodeNoSave")) {
    return;
  }
  auto& request = NewRequest<CloudSave_ServerCoroutine_RedeemCode>();
  request.code = code;
  Send(request);
}

// Empties the field so that the used code is not sent again, and puts the product's name in place
// of "{0}" in the translated text.
void CloudSave_Screen_RedeemCode::ShowReward(const std::string& sku) {
  const CloudSave_GameInterface& game = *CloudSave_GameInterface::instance;
  ClearInfoMessage();
  codeField->SetText("");
  messageWnd->SetActive(true);
  UI::SetText(messageText,
              Str::Replace(TranslateText("tCloudPromoCodeSuccessMSG"), "{0}", game.GetPromoCodeSkuName(sku)));
}

void CloudSave_Screen_RedeemCode::OnClickBack() { Controller().On_RedeemCodeScreen_Back(); }
