/*
 * Lets the player send gold or a ship to another account, driven by a mode that the opener sets
 * and a sending flag. UpdateMode draws the window from these two; OnGive checks the input and
 * passes it to Send, whose callbacks end in ShowAnswer or ShowError. Since UpdateMode rewrites the
 * text and clears the error timer, an error or a closing word has to be shown after any change of
 * mode or flag. After a success the mode falls to none, which hides the button, so one gift is not
 * sent twice.
 */
#include "lobby/gifts/Window_GiftGiver.h"

#include "cloud/account/CareerOwner.h"
#include "cloud/account/CloudSave_UserSession.h"
#include "cloud/save/CloudSave_GameInterface.h"
#include "engine/core/Encoding.h"
#include "engine/render/Text.h"
#include "lobby/menu/MultiplayerDescriptionWindow.h"
#include "lobby/menu/PlayerNames.h"
#include "net/web/MultiplayerWWW.h"
#include "sea/controller/Mission_UI.h"
#include "ships/Ship.h"
#include "state/fleet/Manifest.h"
#include "state/fleet/ShipData.h"
#include "ui/UI.h"
#include "ui/text/Trl.h"
#include "ui/widgets/MUI_InputText.h"

COMPONENT(Window_GiftGiver,
          FIELDS(infoText, buttonGiveText, inputEmail, inputMessage, buttonGive, buttonClose1, buttonClose2,
                 hideNoGiftGiverWindows),
          MESSAGES(SetNoGiftGiverInfo, OnGive));

namespace {

constexpr float kShortErrorSeconds = 5;
constexpr float kLongErrorSeconds = 10;
/// The server takes 2048 in Base64.
constexpr size_t kMostMessageBytes = 1536;

}  // namespace

// Draws the window afresh, since a mode set while it was hidden has only been stored.
void Window_GiftGiver::OnEnabled() { SetSending(sending); }

void Window_GiftGiver::Update() {
  // UpdateMode puts the normal text back and sets the time to 0, so this fires once per error.
  if (errorMessageEndTime > 0 && Time::Now() > errorMessageEndTime) UpdateMode();
}

void Window_GiftGiver::SetGivingGold(int amount) {
  gift.goldValue = amount;
  SetMode(eGiveGiftMode::gold);
}

void Window_GiftGiver::SetGivingShip(Ship* ship) {
  manifest = ship->manifest;
  // The ship is written out at this moment; later changes to her do not reach the gift.
  gift.shipSave = manifest->GetSaveString();
  SetMode(eGiveGiftMode::ship);
}

void Window_GiftGiver::SetMode(eGiveGiftMode mode) {
  gift.mode = mode;
  if (object->IsActive()) UpdateMode();
}

void Window_GiftGiver::UpdateMode() {
  errorMessageEndTime = 0;
  // While sending, nothing but the text changes here; the parts and the button stay as they were.
  if (sending) return UI::SetKey(infoText, "tNetClanProcessingWWWRequest");
  const bool locked = gift.mode == eGiveGiftMode::noGiftGiverInfo;
  for (Object* part : hideNoGiftGiverWindows) SetActive(part, !locked);
  SetActive(buttonGive, gift.mode != eGiveGiftMode::none);
  if (locked) {
    UI::SetText(infoText, "\n\n" + Trl::Get("tGiftGiverBuyGiftGiverInfo"));
    return UI::SetKey(buttonGiveText, "tGiftGiverOpenPremiumShop");
  }

  std::string what;
  if (gift.mode == eGiveGiftMode::gold) {
    what = Trl::GetFormat("tGiftGiverInfoGold", gift.goldValue);
    UI::SetKey(buttonGiveText, "tGiftGiverSendGold");
  } else if (gift.mode == eGiveGiftMode::ship) {
    what = Trl::Format(Trl::Get("tGiftGiverInfoShip"), {manifest->myName, ShipData::GetTypeName(manifest->typeID)});
    UI::SetKey(buttonGiveText, "tGiftGiverSendShip");
  }
  UI::SetText(infoText, what + "\n" + Trl::Get("tGiftGiverInfo2"));
}

void Window_GiftGiver::ShowError(std::string_view key, float seconds) {
  UI::SetKey(infoText, key);
  errorMessageEndTime = Time::Now() + seconds;
}

void Window_GiftGiver::OnGive() {
  if (sending || gift.mode == eGiveGiftMode::none) return;
  if (gift.mode == eGiveGiftMode::noGiftGiverInfo) {
    object->SetActive(false);
    return Mission_UI::inst->ShowIAPShopCallback();
  }
  if (!CloudSave_GameInterface::instance || !CareerOwner::IsLoggedIn()) {
    return ShowError("tGiftGiverErrorNotLoggedIn", kLongErrorSeconds);
  }
  // If it cannot be delivered, it could not come back to this career.
  if (CareerOwner::HasRival()) return ShowError("tGiftGiverErrorTwoCareers", kLongErrorSeconds);
  // Set without a time limit of its own, unlike the errors around it.
  if (!CloudSave_UserSession::logged_ban_info.empty())
    return UI::SetText(infoText, MultiplayerDescriptionWindow::Refusal());
  const std::string typed = Str::Trim(inputEmail->GetText());
  if (typed.empty()) return ShowError("tGiftGiverErrorNoMail", kShortErrorSeconds);
  const std::optional<std::string> receiver = PlayerNames::ToAccount(typed);
  if (!receiver) return ShowError("tGiftGiverErrorInvalidMail", kLongErrorSeconds);
  if (gift.mode == eGiveGiftMode::gold && gift.goldValue == 0)
    return ShowError("tGiftGiverErrorZeroGold", kShortErrorSeconds);
  // Counted in bytes, not letters: 1536 bytes make 512 groups of three, and so 2048 characters in
  // Base64.
  if (inputMessage->GetText().size() > kMostMessageBytes)
    return ShowError("tGiftGiverErrorLongMessage", kLongErrorSeconds);
  Send(*receiver);
}

void Window_GiftGiver::Send(const std::string& receiver) {
  SetSending(true);
  // The answer may come when the window is gone, so the callbacks hold a Ref and test it first.
  const Ref<Window_GiftGiver> window = this;
  const auto onAnswer = [window](bool given) {
    if (window) window->ShowAnswer(given);
  };
  const auto onError = [window](MultiplayerWWWErrorCode error) {
    if (!window) return;
    // Ends the sending first, because SetSending and SetMode would wipe the error shown at the
    // end.
    window->SetSending(false);
    // It has left his hands, and goes by itself once the server answers.
    if (error == MultiplayerWWWErrorCode::ErrorConnectingServer) window->SetMode(eGiveGiftMode::none);
    window->ShowError("tGiftGiverErrorConnection", kLongErrorSeconds);
  };
  // The last argument, which carries the shelf entry when a refused gift is sent back, is empty
  // for a new one.
  MultiplayerWWW::AddPlayerGift(receiver, gift.ItemText(), Encoding::ToBase64(inputMessage->GetText()), onAnswer,
                                onError, {});
}

void Window_GiftGiver::SetSending(bool on) {
  sending = on;
  for (Object* button : {buttonClose1, buttonClose2}) button->Send("DisableClick", bool(on));
  UpdateMode();
}

void Window_GiftGiver::ShowAnswer(bool given) {
  SetSending(false);
  // The mode stays, so the player can correct the name and give again.
  if (!given) return ShowError("tGiftGiverErrorInvalidMail", kLongErrorSeconds);
  SetMode(eGiveGiftMode::none);
  UI::SetKey(infoText, "tGiftGiverDone");
}
