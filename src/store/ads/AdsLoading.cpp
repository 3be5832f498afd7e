// The ads manager's per-frame step: loading ads ahead of need, hearing their events, and the banner.
#include <utility>

#include "engine/services/Device.h"
#include "engine/services/Settings.h"
#include "engine/services/sandbox/HouseAd.h"
#include "frame/platform/Platform.h"
#include "store/ads/AdsManager.h"

namespace {

// Seconds before the end of a cool-down at which loading begins.
constexpr int kLeadSec = 60;
// Test mode cuts the cool-down to 60 seconds, so the usual lead would ask for an ad at once; with
// 10, loading begins after 50.
constexpr int kTestLeadSec = 10;
// With a delay of 240 and a lead of 60, this kind loads after 175 seconds and a plain interstitial
// after 180.
constexpr int kRewardedInterstitialExtraLeadSec = 5;

std::string AdNetworkKey() { return Settings::Get(Platform::iOS ? "ad_network_key_ios" : "ad_network_key_android"); }

}  // namespace

bool AdsManager::Unit::IsReady() const { return ad && ad->CanShow(); }

// The services' events only leave flags and times behind. They take effect here, once a frame, and
// not before set-up has finished with consent.
void AdsManager::Update() {
  if (!IsRunning()) return;
  if (offerNetworkConnected && !offerNetworkInitialized2) InitOfferNetwork2();
  if (offerNetworkGetBalanceTime > 0 && Time::Now() >= offerNetworkGetBalanceTime) {
    offerNetworkGetBalanceTime = 0;
    RequestBalance();
  }
  StepLoadAds();

  // The flag is cleared before the listeners run, so a change that one of them causes is reported
  // in the next frame. An ad that opens and closes between two steps is heard of once, as hidden.
  if (std::exchange(fullScreenAdVisibleChanged, false))
    for (const auto& listener : onShowFullScreenEvent) listener(fullScreenAdVisible);
  for (Unit* unit : {&mobileAdsInterstitial, &mobileAdsRewardedInterstitial, &mobileAdsRewarded, &adNetworkRewarded,
                     &adNetworkInterstitial}) {
    // Emptying the unit drops the ad and its `requested` mark, which lets StepLoadAds ask for the
    // next one.
    if (unit->destroyAfterClose) *unit = {};
  }
  // Earning a reward sets `closed` as well, so the callback can run while the ad is still up. The
  // real close comes later and finds the callback already taken.
  if (video.closed) CompleteRewardedVideo();
  if (rewardedInterstitial.closed) rewardedInterstitial.Finish(rewardedInterstitial.completed);
  StepBanner();
}

void AdsManager::StepLoadAds() {
  const int lead = testMode ? kTestLeadSec : kLeadSec;
  // One ad serves both rewards, so it is loaded as soon as either cool-down is nearly over: with a
  // delay of 240 and a lead of 60, after 180 seconds.
  if (mobileAdsRewarded.IsEmpty() && (reward.IsTimeToLoad(lead) || doubleReward.IsTimeToLoad(lead))) {
    Load(mobileAdsRewarded, AdKind::Rewarded, MobileAdsUnitId(AdKind::Rewarded), [this] {
      mobileAdsRewarded = {};
      DelayRewardedLoad();
    });
  }
  // The fallback does not wait for a cool-down; it is asked for as soon as its unit is empty.
  if (adNetworkRewardedEnabled && adNetworkRewarded.IsEmpty())
    Load(adNetworkRewarded, AdKind::Rewarded, AdNetworkKey());

  if (AllowsInterstitials()) LoadInterstitials(lead);
  if (!interstitialCanShowLogged && CanShowFullScreenAd()) {
    interstitialCanShowLogged = true;
    Log("an interstitial can be shown");
  }

  // The first network's unit guards both requests, so the second banner is asked for in the same
  // step and not again in later frames.
  if (mobileAdsBannerView.IsEmpty() && AllowsBanners()) {
    Load(mobileAdsBannerView, AdKind::Banner, MobileAdsUnitId(AdKind::Banner));
    if (adNetworkBannerEnabled) Load(adNetworkBanner, AdKind::Banner, AdNetworkKey());
  }
}

void AdsManager::LoadInterstitials(int leadSec) {
  if (mobileAdsInterstitial.IsEmpty() && interstitial.IsTimeToLoad(leadSec)) {
    Load(mobileAdsInterstitial, AdKind::Interstitial, MobileAdsUnitId(AdKind::Interstitial), [this] {
      mobileAdsInterstitial = {};
      // The failure lets the second network step in. Only the request clock moves, so the next
      // attempt waits while the player's own cool-down runs on.
      interstitialLoadFailed = true;
      interstitial.lastShowTime4request = DateTime::Now();
    });
  }
  if (mobileAdsInterstitial.ad) interstitialLoadFailed = false;

  if (rewardedInterstitialDisplayChancePercent > 0 && mobileAdsRewardedInterstitial.IsEmpty() &&
      interstitial.IsTimeToLoad(leadSec + kRewardedInterstitialExtraLeadSec)) {
    Load(mobileAdsRewardedInterstitial, AdKind::RewardedInterstitial, MobileAdsUnitId(AdKind::RewardedInterstitial),
         [this] { mobileAdsRewardedInterstitial = {}; });
  }

  const bool needsFallback = adNetworkInterstitialEnabled && (testOnlyAdNetwork || interstitialLoadFailed);
  // This looks at the time of the last show, because the failure that calls for the fallback has
  // just moved the request clock.
  if (needsFallback && adNetworkInterstitial.IsEmpty() && interstitial.SecondsLeft() < leadSec) {
    Load(adNetworkInterstitial, AdKind::Interstitial, AdNetworkKey());
  }
}

// The setting holds the ids as words in the order of AdKind, so the kind's number is the position,
// counted from 0. A list that is too short gives an empty id.
std::string AdsManager::MobileAdsUnitId(AdKind kind) const {
  const bool onTestDevice = testDevices && Str::Contains(Settings::Get("mobile_ads_test_devices"), Device::Id());
  const char* set = testAdUnits || onTestDevice ? "test"
                    : !Platform::iOS            ? "android"
                    : Platform::inappsForGold   ? "ios_gold"
                                                : "ios";
  const std::vector<std::string> ids = Str::Words(Settings::Get(fmt::format("mobile_ads_units_{}", set)));
  return size_t(kind) < ids.size() ? ids[size_t(kind)] : "";
}

/// A unit whose load fails stays requested, and so is not asked for again, unless `failed` empties it.
void AdsManager::Load(Unit& unit, AdKind kind, const std::string& unitId, std::function<void()> failed) {
  // Marked before the editor leaves, or the editor would come back here in every frame.
  unit.requested = true;
  if (Platform::editor) return;
  HouseAd::Load(kind, unitId, Guarded([this, &unit, kind, unitId, failed](std::shared_ptr<HouseAd> ad) {
                  Log(fmt::format("{} {} {}", EnumName(kind), unitId, ad ? "loaded" : "failed to load"));
                  unit.ad = std::move(ad);
                  if (unit.ad && kind != AdKind::Banner) Subscribe(unit, kind);
                  // Runs last, because it may empty the unit that the lines above still use.
                  if (!unit.ad && failed) failed();
                }));
}

/// The ad belongs to the manager, so its events cannot outlive it.
void AdsManager::Subscribe(Unit& unit, AdKind kind) {
  Reward* waiting = kind == AdKind::Rewarded               ? &video
                    : kind == AdKind::RewardedInterstitial ? &rewardedInterstitial
                                                           : nullptr;
  // The unit is only marked here. Emptying it now could destroy the ad while its own event is
  // still running, so Update does it.
  const auto end = [this, &unit] {
    OnShowFullScreen(false);
    unit.destroyAfterClose = true;
  };
  const auto close = [end, waiting] {
    end();
    if (waiting) waiting->closed = true;
  };

  HouseAd& ad = *unit.ad;
  ad.onOpened = [this] { OnShowFullScreen(true); };
  if (waiting) ad.onRewardEarned = [waiting] { waiting->Earn(); };
  ad.onClosed = close;
  ad.onShowFailed = close;
  if (&unit == &adNetworkRewarded) ad.onShowFailed = end;
  if (&unit == &mobileAdsRewarded) {
    // Besides ending the wait, a failed show holds back the next request for both rewards.
    ad.onShowFailed = [this, close] {
      close();
      DelayRewardedLoad();
    };
  }
}

void AdsManager::DelayRewardedLoad() {
  // `lastShowTime` stays as it is, so a failure never lengthens the wait that the player sees.
  reward.lastShowTime4request = doubleReward.lastShowTime4request = DateTime::Now();
}

void AdsManager::OnShowFullScreen(bool show) {
  Log(show ? "full screen opened" : "full screen closed");
  fullScreenAdRequested = false;
  // Only a real change counts: a close for an ad that never opened goes from false to false and
  // tells the listeners nothing.
  fullScreenAdVisibleChanged |= std::exchange(fullScreenAdVisible, show) != show;
}

void AdsManager::StepBanner() {
  if (!requestShowBanner) {
    if (shownBanner) std::exchange(shownBanner, nullptr)->Hide();
    return;
  }
  // The right to show banners is checked only while none is up; one that is already shown stays
  // until HideBanner.
  if (shownBanner || !AllowsBanners()) return;
  // The second network's banner is taken if the first has none yet. With neither, the pointer
  // stays null and the next frame tries again.
  shownBanner = !testOnlyAdNetwork && mobileAdsBannerView.ad ? mobileAdsBannerView.ad : adNetworkBanner.ad;
  if (shownBanner) shownBanner->Show();
}
