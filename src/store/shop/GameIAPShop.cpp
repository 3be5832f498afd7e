// The shop's life: opening, waiting for the store, and closing.
#include "store/shop/GameIAPShop.h"

#include "engine/render/Text.h"
#include "frame/platform/Platform.h"
#include "match/MultiplayerGame.h"
#include "net/session/MultiplayerSession.h"
#include "sea/controller/Mission_UI.h"
#include "state/daily/DailyReward.h"
#include "store/shop/GameIAPShop_Callbacks.h"
#include "store/shop/IAPListener.h"
#include "ui/UI.h"
#include "ui/text/Trl.h"

COMPONENT(GameIAPShop,
          FIELDS(gameCallbacks, shopScreen, backScreen, closeScreen, buttonClose, buttonCloseInCorner,
                 buttonBackToCargoShop, itemPrefab, anchorItems, recommendedPos, recommendedCount, description,
                 descriptionShip, bonusItemPromoText1, bonusItemPromoText2, bonusItemPromoIcon,
                 changeParentPositionIfInappsForGold, purchasingInfoWindow, purchasingInfoClose, purchasingInfoText,
                 closePurchasingTimeout, manualRestoreIOS, manualRestoreOSX, manualRestoreSteam, manualRestoreOthers,
                 manualRestoreButton),
          MESSAGES(OnClickBuy, OnShowDescription, OnShowDescriptionWithPrice, OnHideDescription, OnClickClose,
                   OnClickBack, OnManualRestore, OnPurchasingInfoClose, SetMultiplayerSessionBackToStartScreen));

namespace {

constexpr float kStoreWaitSeconds = 30;
/// A second close gets past a purchase under way only this long after the first.
constexpr float kSecondsBeforeInsisting = 3;

}  // namespace

// Stays null in builds that sell for gold, and elsewhere until a shop is first enabled, so readers
// test it first.
std::unique_ptr<IAPListener> GameIAPShop::iapListener;

// True also when the store has answered with a failure; IsInitializationFinishedValid tells the
// two apart. Selling for gold needs no store and is ready at once.
bool GameIAPShop::IsInitializationFinished() {
  return Platform::inappsForGold || (iapListener && iapListener->IsInitialized());
}

bool GameIAPShop::IsInitializationFinishedValid() {
  return Platform::inappsForGold || (iapListener && iapListener->IsInitializedSuccess());
}

void GameIAPShop::OnEnabled() {
  // Must come before the readiness check below, which counts a missing listener as not finished.
  InitIAPs();
  HidePurchasingInfo();
  if (!shopScreen) return;

  UpdateFromConfig();
  multiplayerSessionBackToStartScreen = false;
  SetActive(buttonBackToCargoShop, true);
  HideDescription();
  waitingForInitialize = !IsInitializationFinished();
  if (!waitingForInitialize) return ShowList();
  endWaitingForInitializeTime = Time::Real() + kStoreWaitSeconds;
  anchorItems->SetActive(false);
  SetActive(manualRestoreButton, false);
  ShowPurchasingMessage(Trl::Get("tIAPWaitForInitialization"));
}

void GameIAPShop::Start() {
  // OnEnabled returns early for a shop without a screen, so its products are filled in here.
  if (!shopScreen) return FillShopItems();
  DailyReward::InitializeDailyReward();
  SetActive(buttonClose, !Platform::iOS);
  SetActive(buttonCloseInCorner, Platform::iOS);
}

void GameIAPShop::InitIAPs() {
  if (Platform::inappsForGold) return;
  if (!iapListener) {
    iapListener = std::make_unique<IAPListener>();
    iapListener->Init();
  }
  // The listener outlives the shop that made it, so each shop hands itself over whenever it is
  // enabled.
  iapListener->InitShop(this);
}

void GameIAPShop::UpdateFromConfig() {
  if (!Platform::inappsForGold || !changeParentPositionIfInappsForGold) return;
  changeParentPositionIfInappsForGold->Parent()->SetPosition(changeParentPositionIfInappsForGold->Position());
  // Clearing the reference makes the move happen once. The marker travels with its parent, so a
  // second pass would shift the parent by the same distance again.
  changeParentPositionIfInappsForGold = nullptr;
}

void GameIAPShop::Update() {
  if (iapListener) iapListener->Update();
  if (waitingForInitialize) StepStoreWait();
  // Deliveries wait while a purchase is under way.
  if (!currRestoreItems.empty() && !requestingPurchase) GrantRestoredItems();
  if (addFreeBonusItem && !(purchasingInfoWindow && purchasingInfoWindow->IsActiveSelf())) GiveFreeBonusItem();
  if (closeTimeout > 0) StepDelayedClose();
}

void GameIAPShop::StepStoreWait() {
  if (IsInitializationFinished()) {
    waitingForInitialize = false;
    ShowList();
  } else if (endWaitingForInitializeTime > 0 && Time::Real() >= endWaitingForInitializeTime) {
    // Only the deadline is cleared. waitingForInitialize stays true, so a store that answers late
    // still gets the list filled anew, while this branch does not run again.
    endWaitingForInitializeTime = 0;
    ShowList();
  }
}

void GameIAPShop::ShowList() {
  HidePurchasingInfo();
  anchorItems->SetActive(true);
  FillShopItems();
}

void GameIAPShop::SetMultiplayerSessionBackToStartScreen() {
  multiplayerSessionBackToStartScreen = true;
  SetActive(buttonBackToCargoShop, false);
}

void GameIAPShop::ShowPurchasingMessage(const std::string& msg, bool closable) const {
  if (!purchasingInfoWindow) return;
  purchasingInfoWindow->SetActive(true);
  UI::SetText(purchasingInfoText, msg);
  SetActive(purchasingInfoClose, closable);
}

void GameIAPShop::OnPurchasingInfoClose() {
  // While the list is still hidden there is nothing behind the message, so dismissing it leaves
  // the shop. Once the deadline has brought up the list, only the message goes.
  if (waitingForInitialize && !anchorItems->IsActiveSelf()) return CloseShop(true, false);
  HidePurchasingInfo();
}

// A player's close during a purchase starts a countdown instead of closing; fromTimeout skips
// that. With the default of 15 seconds, the first click sets closeTimeout to 15 and returns. A
// click 2 seconds later is ignored, and one after 4 seconds finds 11 left, so 4 have passed and
// the shop closes.
void GameIAPShop::CloseShop(bool fromTimeout, bool back) {
  HideDescription();
  if (!fromTimeout && requestingPurchase && closePurchasingTimeout > 0) {
    if (closeTimeout <= 0) {
      closeTimeout = closePurchasingTimeout;
      // The countdown remembers the direction of the first click; later clicks do not change it.
      timeoutBack = back;
    }
    if (closePurchasingTimeout - closeTimeout < kSecondsBeforeInsisting) return;
  }
  closeTimeout = 0;
  shopScreen->SetActive(false);
  ShowScreenAfterShop(back);
}

void GameIAPShop::ShowScreenAfterShop(bool back) const {
  const MultiplayerGame* match = MultiplayerGame::instance;
  // A revenge being restarted takes precedence over the other targets, but only for closing, not
  // for going back.
  if (!back && match && match->restartingRevenge)
    return SetActive(Mission_UI::GetMultiplayerFinishMissionWindow(), true);
  if (multiplayerSessionBackToStartScreen && MultiplayerSession::instance) {
    return MultiplayerSession::instance->OnBackToStartScreen();
  }
  // During a match, closing leads to backScreen as well.
  SetActive(back || match ? backScreen : closeScreen, true);
}

void GameIAPShop::StepDelayedClose() {
  closeTimeout -= Time::Delta();
  // Closes early if the purchase ends before the countdown does. Passing true keeps CloseShop from
  // starting a new countdown.
  if (!requestingPurchase || closeTimeout <= 0) CloseShop(true, timeoutBack);
}
