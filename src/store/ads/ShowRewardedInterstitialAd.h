#pragma once

#include "engine/Engine.h"

/// The window that announces a rewarded interstitial as a scene begins: it names the gold, counts down, and lets the
/// player skip the ad.
class ShowRewardedInterstitialAd : public Component {
public:
  static constexpr int countdownSec = 6;
  static inline bool show = false;  ///< The next scene is to make the offer.

  Ref<Object> wnd, buttonSkip, buttonClose;
  Ref<Text> textReward, textCountdown;

  void OnRISkip();
  void OnRIClose();

private:
  void Start() override;
  void Update() override;
  void UpdateCountdown() const;
  void ShowCounting(bool counting) const;
  void CallbackRewardedInterstitialFinished(bool completed);

  int rewardValue = 0;
  float currCountdown = 0;
  bool done = false;
};
