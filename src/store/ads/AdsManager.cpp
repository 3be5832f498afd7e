#include "store/ads/AdsManager.h"

COMPONENT(AdsManager);

bool AdsManager::CanShowRewardedVideo(eVideoRewardType) {
  // TODO
  return false;
}

void AdsManager::ShowRewardedVideo(eVideoRewardType, int, int, OnFinished) {
  // TODO
}

void AdsManager::ShowRewardedVideoWithConfirmMessage(const std::string&, eVideoRewardType, int, int, OnFinished) {
  // TODO
}

bool AdsManager::CanShowFullScreenAd() {
  // TODO
  return false;
}

void AdsManager::ShowFullScreenAd() {
  // TODO
}

bool AdsManager::IsFullScreenAdVisible() {
  // TODO
  return false;
}

bool AdsManager::IsFullScreenAdRequested() {
  // TODO
  return false;
}

bool AdsManager::CanShowRewardedInterstitialAd() {
  // TODO
  return false;
}

bool AdsManager::DrawShowRewardedInterstitialAd() {
  // TODO
  return false;
}

void AdsManager::ShowBanner() {
  // TODO
}

void AdsManager::HideBanner() {
  // TODO
}

bool AdsManager::IsAdNetworkOfferWallAvailable() {
  // TODO
  return false;
}

void AdsManager::ShowAdNetworkOfferWall() {
  // TODO
}

bool AdsManager::IsEditAdsConsentWindowAvailable() {
  // TODO
  return false;
}

void AdsManager::EditAdsConsentWindow() {
  // TODO
}

void AdsManager::Log(const std::string&) {
  // TODO
}
