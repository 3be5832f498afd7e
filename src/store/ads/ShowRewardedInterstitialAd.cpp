/*
 * Runs a short countdown, then hands over to a rewarded ad and pays gold if the ad was completed.
 * Start prepares the window, Update counts until it sets done and starts the ad, and the ad's
 * answer either pays or closes the window. Skipping and closing both end in OnRIClose, which
 * brings back the interface that Start hid.
 */
#include "store/ads/ShowRewardedInterstitialAd.h"

#include <utility>

#include "engine/render/Text.h"
#include "state/Player.h"
#include "store/ads/AdsManager.h"
#include "store/shop/GameIAPShop.h"
#include "ui/UI.h"
#include "ui/hints/IngameUI.h"
#include "ui/text/Trl.h"

COMPONENT(ShowRewardedInterstitialAd, FIELDS(wnd, buttonSkip, buttonClose, textReward, textCountdown),
          MESSAGES(OnRISkip, OnRIClose));

void ShowRewardedInterstitialAd::Start() {
  // The flag is used up here, so one request makes one offer; without it the component removes
  // itself at once.
  if (!std::exchange(show, false)) return OnRIClose();
  IngameUI::Hide();
  wnd->SetActive(true);
  rewardValue = GameIAPShop::GetWatchRewardVideoAdGold();
  UI::SetText(textReward, Trl::GetFormat("tRewardedInterstitialInfo_Gold", rewardValue));
  ShowCounting(true);
  // Only whole seconds are shown, and the first should last as long as the others.
  currCountdown = countdownSec + 0.999f;
  UpdateCountdown();
}

void ShowRewardedInterstitialAd::Update() {
  if (done) return;
  currCountdown -= Time::Delta();
  UpdateCountdown();
  // The count starts at 6.999 and shows 6. It ends once it falls below 1, and the label is hidden
  // in the same frame, so 0 is not left on screen.
  if (int(currCountdown) > 0) return;

  done = true;
  ShowCounting(false);
  AdsManager::ShowRewardedInterstitialAd(eVideoRewardType::normal, rewardValue, 0,
                                         [self = Ref<ShowRewardedInterstitialAd>(this)](bool completed, auto...) {
                                           // The answer comes later, when the window may have been
                                           // closed and its component destroyed, so the Ref is
                                           // tested first.
                                           if (self) self->CallbackRewardedInterstitialFinished(completed);
                                         });
}

void ShowRewardedInterstitialAd::UpdateCountdown() const {
  UI::SetText(textCountdown, Trl::GetFormat("tRewardedInterstitialCountdown", int(currCountdown)));
}

void ShowRewardedInterstitialAd::ShowCounting(bool counting) const {
  buttonSkip->SetActive(counting);
  buttonClose->SetActive(!counting);
  textCountdown->object->SetActive(counting);
}

void ShowRewardedInterstitialAd::CallbackRewardedInterstitialFinished(bool completed) {
  if (!completed) return OnRIClose();
  UI::SetText(textReward, Trl::GetFormat("tRewardedInterstitialRewarded_Gold", rewardValue));
  Player::AddGold(rewardValue);
  Player::SaveAfterReward();
}

void ShowRewardedInterstitialAd::OnRISkip() {
  AdsManager::OnSkipShowRewardedInterstitialAd();
  OnRIClose();
}

void ShowRewardedInterstitialAd::OnRIClose() {
  done = true;
  wnd->SetActive(false);
  DestroyComponent();
  IngameUI::Show();
}
