/*
 * Runs a free-gold note on two countdowns that Update lowers each frame. One ends the current
 * phase, waiting or blinking; the other flips the note while a phase blinks. NextPhase resets both
 * and hides the note, so each phase starts clean.
 */
#include "store/shop/GameIAPShop_Tooltip.h"

#include "store/ads/AdsManager.h"
#include "store/shop/GameIAPShop.h"
#include "ui/UI.h"

COMPONENT(GameIAPShop_Tooltip, FIELDS(freeGoldTooltipItem, saleInfo, startShowTooltipDelaySec, showTooltipTimeSec,
                                      blinkTooltipOnTimeSec, blinkTooltipOffTimeSec, nextShowTooltipTimeSec));

namespace {

constexpr float kCheckSeconds = 1;

/// The video is in the shop's list, but the player has to be told where to find the daily reward.
const char* FreeGoldKey() {
  return AdsManager::CanShowRewardedVideo(eVideoRewardType::normal) ? "tStoreFreeGold" : "tStoreDailyReward";
}

}  // namespace

void GameIAPShop_Tooltip::OnCreated() {
  delayTime = startShowTooltipDelaySec;
  freeGoldTooltipItem->SetActive(false);
  SetActive(saleInfo, false);
}

void GameIAPShop_Tooltip::Update() {
  delayTime -= Time::Delta();
  if (delayTime <= 0) NextPhase();
  if (isBlinking) Blink();
}

void GameIAPShop_Tooltip::OnDisabled() {
  // Ends a blinking phase early: the next Update then calls NextPhase, which hides the note and
  // starts the long pause.
  if (isBlinking) delayTime = 0;
}

void GameIAPShop_Tooltip::NextPhase() {
  const bool wasBlinking = isBlinking;
  isBlinking = !wasBlinking && GameIAPShop::CanShowFreeGoldTooltip();
  delayTime = wasBlinking ? nextShowTooltipTimeSec : isBlinking ? showTooltipTimeSec : kCheckSeconds;
  blinkTime = 0;
  freeGoldTooltipItem->SetActive(false);
}

void GameIAPShop_Tooltip::Blink() {
  blinkTime -= Time::Delta();
  if (blinkTime > 0) return;
  const bool shown = !freeGoldTooltipItem->IsActiveSelf();
  freeGoldTooltipItem->SetActive(shown);
  if (shown) UI::SetKey(freeGoldTooltipItem, FreeGoldKey());
  // Adding keeps the overshoot, so the rhythm does not drift: from -0.02, 0.8 gives 0.78 seconds.
  blinkTime += shown ? blinkTooltipOnTimeSec : blinkTooltipOffTimeSec;
}
