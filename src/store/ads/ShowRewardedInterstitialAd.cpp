#include "store/ads/ShowRewardedInterstitialAd.h"

COMPONENT(ShowRewardedInterstitialAd);
