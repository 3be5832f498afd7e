/*
 * Runs the ship book: it fills a list, turns its pages behind a fade and sells the premium ships.
 * Both a change of list and a turn of the page go through ShowPage, which starts the
 * UpdateShipInfo task; that task swaps texts and exhibit while the screen is dark. Purchases go
 * out through the shop and come back in PurchaseCallback. The closing itself is left to Update or
 * OnClose, since a purchase under way can delay it, and both end in CloseWindow.
 */
#include "harbour/shipbook/Window_ShipBook.h"

#include "engine/render/Text.h"
#include "harbour/ScreenHelpers.h"
#include "harbour/shipyard/ShipFigures.h"
#include "sea/camera/CameraMovement.h"
#include "sea/command/ShipControl.h"
#include "ships/Ship.h"
#include "state/Player.h"
#include "state/fleet/Manifest.h"
#include "state/fleet/ShipData.h"
#include "store/shop/GameIAPShop.h"
#include "store/shop/IAPShopItem.h"
#include "ui/UI.h"
#include "ui/text/Trl.h"
#include "ui/widgets/MUI_Fade.h"

COMPONENT(Window_ShipBook,
          FIELDS(textName, nameBkg, sails, hull, cargo, crew, cannons, speed, sideSpeed, deadAngle, tier,
                 broadsideRatio, buttonCivil, buttonMilitary, buttonPremium, fadeTime, hiddenFadeCloseButton,
                 gameIAPShop, buyPremiumButton, buyDescription, buyPrice, buyText, itemInfoText, itemInfoBkg),
          MESSAGES(OnSwitchShipsType, OnPrevShip, OnNextShip, OnShowBuyDescription, OnHideBuyDescription, OnConfirmBuy,
                   OnClose));

namespace {

constexpr float kFadeLead = 0.05f;  ///< Seconds before a fade's end at which the next step begins.
constexpr float kNamePlateMargin = 2;
constexpr float kSecondsBeforeInsisting = 3;

}  // namespace

void Window_ShipBook::OnEnabled() {
  OnHideBuyDescription();
  itemInfoBkg->SetActive(false);
  Player::OnSetShipBookMode(true);
  SetShipsType(currShipsType, true);
}

void Window_ShipBook::OnDisabled() {
  OnHideBuyDescription();
  // When the whole program is shutting down, the player's state is left alone.
  if (!applicationIsQuiting) Player::OnSetShipBookMode(false);
}

void Window_ShipBook::Update() {
  // The button keeps its last state while a page is turning, so OnShowBuyDescription has to test
  // the offer again.
  if (!turning.IsRunning()) SetActive(buyPremiumButton, CanOfferPurchase());

  const Object* purchasing = gameIAPShop ? gameIAPShop->purchasingInfoWindow.get() : nullptr;
  // After a purchase the book stays open until the shop's own notice has gone.
  if (closeAfterPurchase && !(purchasing && purchasing->IsActive())) return CloseWindow();

  if (closeTimeout <= 0) return;
  closeTimeout -= Time::Delta();
  // Closes when the time is up, or sooner if the shop no longer has a request running.
  if (closeTimeout <= 0 || !gameIAPShop || !gameIAPShop->requestingPurchase) CloseWindow();
}

const ShipBookItem* Window_ShipBook::CurrentShip() const {
  // Here at() would throw for a list without an entry; SetShipsType makes that entry before any
  // page is shown.
  return ships.empty() ? nullptr : &ships[size_t(currIndex.at(currShipsType))];
}

void Window_ShipBook::OnSwitchShipsType(eShipPurpose type) {
  if (type != currShipsType) SetShipsType(type, false);
}

void Window_ShipBook::SetShipsType(eShipPurpose type, bool first) {
  currShipsType = type;
  ships = ShipBookItem::FillShipsList(type);
  // The subscript creates the entry at 0 on the first visit. A kept page past the end of a list
  // that has become shorter also goes back to 0.
  if (currIndex[type] >= int(ships.size())) currIndex[type] = 0;
  UI::SetSelected(buttonCivil, type == eShipPurpose::civil);
  UI::SetSelected(buttonMilitary, type == eShipPurpose::military);
  UI::SetSelected(buttonPremium, type == eShipPurpose::premium);
  ShowPage(first);
}

void Window_ShipBook::TurnPage(int step) {
  const int count = int(ships.size());
  // Clicks during a turn are dropped, and the test for an empty list keeps the modulo below from
  // dividing by zero.
  if (turning.IsRunning() || count == 0) return;
  // Adding the count keeps the sum from going negative: from page 0 of 5, a step of -1 gives 4,
  // and from page 4 a step of 1 gives 0.
  currIndex[currShipsType] = (currIndex[currShipsType] + step + count) % count;
  ShowPage(false);
}

void Window_ShipBook::ShowPage(bool first) {
  OnHideBuyDescription();
  // TurnPage waits for a running turn, but a change of list does not, so the old task must be
  // stopped before it can write its page over the new one.
  turning.Stop();
  turning = StartTask(UpdateShipInfo(first));
}

Task Window_ShipBook::UpdateShipInfo(bool first) {
  const bool fade = !first && fadeTime > 0;
  if (fade) {
    MUI_Fade::SetText("");
    MUI_Fade::Out(fadeTime);
    // With the default fade of 0.5 the page is swapped after 0.45 seconds.
    co_await Seconds(fadeTime - kFadeLead);
  }
  if (const ShipBookItem* item = CurrentShip()) {
    ShowShip(*item);
  } else {
    for (const Ref<Text>& label :
         {textName, sails, hull, cargo, crew, cannons, speed, sideSpeed, deadAngle, tier, broadsideRatio}) {
      UI::SetText(label, "");
    }
    Player::RemoveShipBookShip();
  }
  // Must follow the change of text, as the plate is measured from the name now shown. An empty
  // name leaves a plate of the margin's width.
  UpdateNameBkg();
  // She knows her size after her first frame.
  co_await NextFrame();
  if (const Ship* exhibit = ShipControl::GetShip()) CameraMovement::FrameShip(*exhibit);
  if (fade) {
    MUI_Fade::In(fadeTime);
    // The task lasts until the fade in is nearly over, and so does the lock on turning pages.
    co_await Seconds(fadeTime - kFadeLead);
  }
}

void Window_ShipBook::ShowShip(const ShipBookItem& item) {
  // The manifest is a temporary that is gone after this statement, which does no harm because the
  // figures are finished strings.
  const ShipFigures figures(*Manifest::NewShip(item.id));
  UI::SetText(sails, figures.sails);
  UI::SetText(hull, figures.hull);
  UI::SetText(cargo, figures.cargo);
  UI::SetText(crew, figures.crew);
  UI::SetText(cannons, figures.cannons);
  UI::SetText(broadsideRatio, figures.broadside);
  UI::SetText(speed, figures.speed);
  UI::SetText(sideSpeed, figures.sideSpeed);
  UI::SetText(deadAngle, figures.deadAngle);
  UI::SetText(tier,
              Trl::GetFormat("tNetTierInfoFormat", ShipData::GetTierName(ShipData::GetTierFromTypeID(true, item.id))));
  UI::SetText(textName, item.name);
  Player::CreateShipBookShip(item.id);
}

void Window_ShipBook::UpdateNameBkg() {
  if (!nameBkg) return;
  nameBkg->SetLocalScale(WithX(nameBkg->LocalScale(), textName->Measure(textName->text) + kNamePlateMargin));
  nameBkg->Send("Calculate");
}

bool Window_ShipBook::CanOfferPurchase() const {
  return CurrentShip() && CurrentShip()->premium && !buyDescription->IsActiveSelf() && gameIAPShop &&
         gameIAPShop->IsInitializationFinishedValid();
}

void Window_ShipBook::OnShowBuyDescription() {
  if (!CanOfferPurchase()) return;
  const std::string sku = CurrentShip()->Sku();
  const IAPShopItem* product = gameIAPShop->FindSkuShopItem(sku);
  if (!product) return;
  const std::string realPrice = gameIAPShop->GetRealPriceInfo(sku);
  buyDescription->SetActive(true);
  // The store's own price is preferred; until it is known, the product's listed price is shown
  // through the translations.
  UI::SetText(buyPrice,
              fmt::format("{} {}", Trl::Get("tIAPPrice"), realPrice.empty() ? Trl::Get(product->price) : realPrice));
  UI::SetKey(buyText, "tDescription_" + GameIAPShop::GetSkuForTrl(sku));
  UI::ContentsChanged(buyText->object);
}

void Window_ShipBook::OnConfirmBuy() {
  if (!CurrentShip() || !gameIAPShop) return;
  // Set before the purchase starts, so that no answer can come ahead of it.
  gameIAPShop->purchaseCallback = CallbackTo(this, &Window_ShipBook::PurchaseCallback);
  gameIAPShop->OnClickBuy(CurrentShip()->Sku());
}

void Window_ShipBook::PurchaseCallback(const std::string&) {
  OnHideBuyDescription();
  // If the book was closed in the meantime the flag stays false; otherwise its next opening would
  // end at once.
  closeAfterPurchase = object->IsActive();
}

void Window_ShipBook::OnClose() {
  // The first press puts away the description and leaves the book open.
  if (buyDescription->IsActiveSelf()) return OnHideBuyDescription();
  const float patience = gameIAPShop && gameIAPShop->requestingPurchase ? gameIAPShop->closePurchasingTimeout : 0;
  // The first press during a purchase starts the countdown and shows the notice. Later presses are
  // ignored for three seconds: with a patience of 10, one at 8 seconds left does nothing, and one
  // at 7 closes the book.
  if (patience > 0 && closeTimeout <= 0) {
    closeTimeout = patience;
    itemInfoBkg->SetActive(true);
    UI::SetKey(itemInfoText, "tIAPInfoCloseWhenPurchaseNotFinished");
  } else if (patience <= 0 || patience - closeTimeout >= kSecondsBeforeInsisting) {
    CloseWindow();
  }
}

void Window_ShipBook::CloseWindow() {
  // Both are cleared before the button is pressed, so that Update does not ask for the close a
  // second time.
  closeTimeout = 0;
  closeAfterPurchase = false;
  PressButton(hiddenFadeCloseButton);
}
