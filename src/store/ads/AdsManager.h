#pragma once

#include "engine/Engine.h"

ENUM(eVideoRewardType, normal, doubleReward);

/// Shows ads when their rules allow. Without its object, as in a build with no ads, nothing is
/// shown and every question is answered with no.
class AdsManager : public Component {
public:
  using OnFinished = std::function<void(bool completed, eVideoRewardType type, int param1, int param2)>;

  static bool CanShowRewardedVideo(eVideoRewardType id);
  static void ShowRewardedVideo(eVideoRewardType id, int param1, int param2, OnFinished finishedCallback);
  static void ShowRewardedVideoWithConfirmMessage(const std::string& msg, eVideoRewardType id, int param1, int param2,
                                                  OnFinished finishedCallback);

  static bool CanShowFullScreenAd();
  static void ShowFullScreenAd();
  static bool IsFullScreenAdVisible();
  static bool IsFullScreenAdRequested();
  static bool CanShowRewardedInterstitialAd();
  static bool DrawShowRewardedInterstitialAd();

  static void ShowBanner();
  static void HideBanner();

  static bool IsAdNetworkOfferWallAvailable();
  static void ShowAdNetworkOfferWall();
  static bool IsEditAdsConsentWindowAvailable();
  static void EditAdsConsentWindow();

  static void Log(const std::string& msg);
};
