/*
 * Picks between two kinds of ad, with the full-screen one as the fallback whenever a rewarded one
 * is not allowed or not preferred.
 */
#include "world/map/ArrivalAd.h"

#include "store/ads/AdsManager.h"
#include "store/ads/ShowRewardedInterstitialAd.h"

namespace {

bool PrefersRewardedAd() {
  // If the draw fails, a rewarded ad still steps in when it can be shown and a full-screen one
  // cannot.
  return AdsManager::DrawShowRewardedInterstitialAd() ||
         (AdsManager::CanShowRewardedInterstitialAd() && !AdsManager::CanShowFullScreenAd());
}

}  // namespace

void PlaceArrivalAd(bool mayBeRewarded) {
  if (mayBeRewarded && PrefersRewardedAd()) {
    AdsManager::Log("canShowAdsInCurrentTrip -> ShowRewardedInterstitialAd.show");
    ShowRewardedInterstitialAd::show = true;
  } else {
    AdsManager::Log("canShowAdsInCurrentTrip -> ShowFullScreenAd");
    AdsManager::ShowFullScreenAd();
  }
}
