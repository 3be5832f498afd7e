// When each kind of ad may be shown, and how its outcome gets back to whoever asked.
#include <utility>

#include "engine/render/Camera.h"
#include "engine/services/Prefs.h"
#include "engine/services/sandbox/HouseAd.h"
#include "frame/config/GameConfig.h"
#include "frame/platform/Platform.h"
#include "state/Player.h"
#include "store/ads/AdsManager.h"
#include "ui/UI.h"
#include "ui/input/MUI_Input.h"

// Any purchase at all is enough, not just the one that removes ads. Banners follow the same rule
// through Player_HasRemovedBannerAds.
bool AdsManager::Player_HasRemovedFullscreenAds() { return Player::HaveAnyInAppPurchases() || Player::HasRemovedAds(); }

bool AdsManager::Player_HasRemovedBannerAds() {
  // Read at the first question and kept for the run, so a configuration that arrives later does
  // not change it.
  if (!bannerRemovedFromConfig) bannerRemovedFromConfig = !GameConfig::GetConfigValueAsBool("ShowBannerInMainMenu");
  return *bannerRemovedFromConfig || Player_HasRemovedFullscreenAds();
}

// The pointer is borrowed from the unit and holds only as long as the unit keeps its ad. The
// testers' switch skips the first network even when its ad is ready.
HouseAd* AdsManager::Choose(const Unit& first, const Unit& second) const {
  if (!testOnlyAdNetwork && first.IsReady()) return first.ad.get();
  return second.IsReady() ? second.ad.get() : nullptr;
}

// The flags are cleared and the callback is taken out before it is called, so a callback that asks
// for another ad can fill this record again without losing the new request.
void AdsManager::Reward::Finish(bool withReward) {
  closed = completed = false;
  if (finishedCallback) std::exchange(finishedCallback, nullptr)(withReward, type, param1, param2);
}

// Rewarded videos.

bool AdsManager::IsRewardedVideoLoaded() {
  // The editor loads no ads and counts as always having one; ShowStoredRewardedVideo then grants
  // the reward without a show.
  return instance && (Platform::editor || instance->Choose(instance->mobileAdsRewarded, instance->adNetworkRewarded));
}

bool AdsManager::CanShowRewardedVideo(eVideoRewardType id) {
  return instance && instance->IsRunning() && instance->CoolDownOf(id).SecondsLeft() <= 0 && IsRewardedVideoLoaded();
}

int AdsManager::GetWatchRewardedVideoRemainingTimeSec(eVideoRewardType id) {
  // The fraction is cut off: with 0.9 seconds left this gives 0, while CanShowRewardedVideo still
  // says no. Nor does 0 tell whether an ad is loaded.
  return instance && instance->IsRunning() ? int(std::max(instance->CoolDownOf(id).SecondsLeft(), 0.0)) : -1;
}

void AdsManager::ShowRewardedVideo(eVideoRewardType id, int param1, int param2, OnFinished finishedCallback) {
  if (!instance) return Log("ShowRewardedVideo - no instance");
  // The request is stored before the show, because the outcome arrives through events and is
  // handed over by a later Update.
  instance->video = {id, param1, param2, std::move(finishedCallback)};
  instance->questionResultCallback = nullptr;
  instance->ShowStoredRewardedVideo();
}

void AdsManager::ShowRewardedVideoWithConfirmMessage(const std::string& msg, eVideoRewardType id, int param1,
                                                     int param2, OnFinished finishedCallback) {
  if (!instance) return Log("ShowRewardedVideoWithConfirmMessage - no instance");
  instance->video = {id, param1, param2, std::move(finishedCallback)};
  // With no question pending, OnRewardWindowYes starts the stored video instead of answering a
  // question.
  instance->questionResultCallback = nullptr;
  instance->ShowRewardWindow(msg, true);
}

void AdsManager::ShowStoredRewardedVideo() {
  // Asked here as well, because the state may have changed while the confirmation window was open.
  if (!CanShowRewardedVideo(video.type)) return;
  // Choose cannot give null here, since the check above has just found an ad by the same choice.
  Platform::editor ? video.Earn() : Choose(mobileAdsRewarded, adNetworkRewarded)->Show();
}

void AdsManager::CompleteRewardedVideo() {
  // Only a completed video starts the wait; one that was closed early can be tried again. A double
  // reward also puts off the next interstitial, a normal one does not.
  if (video.completed) {
    RestartRewardClock(video.type, DateTime::Now());
    if (video.type == eVideoRewardType::doubleReward) interstitial.Restart(DateTime::Now());
  }
  video.Finish(video.completed);
}

const char* AdsManager::LastWatchKey(eVideoRewardType id) {
  return id == eVideoRewardType::normal ? "RewardedVideoLastTime" : "DoubleRewardedVideoLastTime";
}

void AdsManager::RestartRewardClock(eVideoRewardType id, DateTime at) {
  CoolDownOf(id).Restart(at);
  // Saved at once, so that the wait outlasts the run; InitFromConfig reads the time back under the
  // same key.
  Prefs::SetString(LastWatchKey(id), at.ToString());
  Prefs::Save();
}

void AdsManager::DevTestResetVideoRewardTimer() {
  if (!instance) return;
  const DateTime yesterday = DateTime::Now().AddDays(-1);
  instance->interstitial.Restart(yesterday);
  // Goes through the saved clocks too, or the old times would return with the next InitFromConfig.
  for (const eVideoRewardType id : EnumValues<eVideoRewardType>()) instance->RestartRewardClock(id, yesterday);
}

// The manager's window.

void AdsManager::ShowMessage(const std::string& msg, OnAnswer resultCallback) {
  if (instance) instance->Ask(msg, false, std::move(resultCallback));
}

void AdsManager::ShowQuestionMessage(const std::string& msg, OnAnswer resultCallback) {
  if (instance) instance->Ask(msg, true, std::move(resultCallback));
}

void AdsManager::Ask(const std::string& msg, bool yesno, OnAnswer resultCallback) {
  // OnRewardWindowNo prefers a waiting video to a question, so a stored one has to go before the
  // window can answer for the question.
  video = {};
  questionResultCallback = std::move(resultCallback);
  ShowRewardWindow(msg, yesno);
}

void AdsManager::ShowRewardWindow(const std::string& text, bool yesno) {
  if (!rewardWindow || !MUI_Input::pCamera) return;
  UI::SetText(rewardWindowText, text);
  // One unit along z from the camera, wherever it is now, since the manager outlives the scenes.
  rewardWindow->SetPosition(MUI_Input::pCamera->object->Position() + Vec3(0, 0, 1));
  rewardWindow->SetActive(true);
  SetActive(rewardWindowButtonYes, yesno);
  SetActive(rewardWindowButtonNo, yesno);
  // A question offers yes and no, a plain message only the close button.
  SetActive(rewardWindowButtonClose, !yesno);
}

void AdsManager::OnRewardWindowYes() {
  rewardWindow->SetActive(false);
  // A pending question has priority; without one, the window was the confirmation of a stored
  // video.
  questionResultCallback ? AnswerQuestion(true) : ShowStoredRewardedVideo();
}

void AdsManager::OnRewardWindowNo() {
  rewardWindow->SetActive(false);
  // Declining a video reports it as not completed and starts no cool-down.
  video.finishedCallback ? video.Finish(false) : AnswerQuestion(false);
}

void AdsManager::OnRewardWindowClose() {
  rewardWindow->SetActive(false);
  // Closing a message reaches its callback as a no.
  AnswerQuestion(false);
}

void AdsManager::AnswerQuestion(bool yes) {
  // Taken out before the call, so that the callback may open the next question.
  if (questionResultCallback) std::exchange(questionResultCallback, nullptr)(yes);
}

// Interstitials.

bool AdsManager::AllowsInterstitials() const {
  // A delay of 0 switches off plain and rewarded interstitials alike, since both pass through
  // here. Test mode overrides the player's purchases, but not the delay.
  return IsRunning() && interstitial.delaySec > 0 && (testMode || !Player_HasRemovedFullscreenAds());
}

bool AdsManager::IsInterstitialDue() const { return interstitial.SecondsLeft() <= 0 && AllowsInterstitials(); }

bool AdsManager::CanShowFullScreenAd() {
  return instance && instance->IsInterstitialDue() &&
         (Platform::editor || instance->Choose(instance->mobileAdsInterstitial, instance->adNetworkInterstitial));
}

void AdsManager::ShowFullScreenAd() {
  if (!CanShowFullScreenAd()) return Log("ShowFullScreenAd - not now");
  AdsManager& ads = *instance;
  // In the editor there may be no ad to choose; then only the cool-down restarts.
  if (HouseAd* ad = ads.Choose(ads.mobileAdsInterstitial, ads.adNetworkInterstitial)) {
    // Stays up until the service reports the ad as opened or closed, and so covers the gap before
    // it appears.
    ads.fullScreenAdRequested = true;
    ad->Show();
  }
  // The wait counts from the request to show, not from the moment the ad closes.
  ads.interstitial.Restart(DateTime::Now());
  ads.interstitialCanShowLogged = false;
}

int AdsManager::GetRewardedInterstitialDisplayChancePercent() {
  return instance ? instance->rewardedInterstitialDisplayChancePercent : 0;
}

bool AdsManager::CanShowRewardedInterstitialAd() {
  return instance && instance->IsInterstitialDue() &&
         (Platform::editor || instance->Choose(instance->mobileAdsRewardedInterstitial, {}));
}

bool AdsManager::DrawShowRewardedInterstitialAd() {
  const int chance = GetRewardedInterstitialDisplayChancePercent();
  // With a chance of 30, draws below 30 say yes. A chance of 0 is ruled out before any draw.
  return CanShowRewardedInterstitialAd() && chance > 0 && Random::Range(0, 100) < chance;
}

void AdsManager::ShowRewardedInterstitialAd(eVideoRewardType id, int param1, int param2, OnFinished finishedCallback) {
  if (!CanShowRewardedInterstitialAd()) return Log("ShowRewardedInterstitialAd - not now");
  AdsManager& ads = *instance;
  // Stored before the show, so that the ad's events find who is waiting.
  ads.rewardedInterstitial = {id, param1, param2, std::move(finishedCallback)};
  Platform::editor ? ads.rewardedInterstitial.Earn() : ads.mobileAdsRewardedInterstitial.ad->Show();
  ads.interstitial.Restart(DateTime::Now());
  ads.interstitialCanShowLogged = false;
}

void AdsManager::OnSkipShowRewardedInterstitialAd() {
  if (!instance) return;
  // Declining costs half a wait: with a delay of 240, the next interstitial is due in 120 seconds.
  instance->interstitial.RestartHalfOver(DateTime::Now());
  // Keeps the log line quiet until an interstitial has really been shown and lowers the flag.
  instance->interstitialCanShowLogged = true;
}

// What is on screen.

bool AdsManager::IsFullScreenAdVisible() { return instance && instance->fullScreenAdVisible; }

bool AdsManager::IsFullScreenAdRequested() { return instance && instance->fullScreenAdRequested; }

void AdsManager::ShowBanner() {
  // Only the wish is recorded. StepBanner acts on it every frame, so this may be called before a
  // banner has loaded.
  if (instance) instance->requestShowBanner = true;
}

void AdsManager::HideBanner() {
  // The banner leaves the screen with the next StepBanner, not during this call.
  if (instance) instance->requestShowBanner = false;
}
