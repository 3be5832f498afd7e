#pragma once

#include "engine/Engine.h"

/// The countdown that offers a rewarded interstitial.
class ShowRewardedInterstitialAd : public Component {
public:
  static inline bool show = false;  ///< The next scene is to make the offer.
};
