#pragma once

#include "cloud/screens/CloudSave_Screen.h"

/// Tells what an account is good for, over a row of dots that swell in turn.
class CloudSave_Screen_CloudInfo : public CloudSave_Screen {
public:
  std::vector<Ref<Object>> animDots;
  /// Never shown: it gives the size of a swollen dot.
  Ref<Object> animDotBig;
  /// Seconds to swell, and again to shrink.
  float animSpeed = 0.25f;

  void OnClickYes();
  void OnClickCloseToLogin() { OnClickYes(); }
  void OnClickNo();
  void OnClickBack() { OnClickNo(); }

private:
  void OnCreated() override;
  void OnEnabled() override { StartTask(AnimateDots()); }
  Task AnimateDots();

  Vec3 scaleDot = kOne;
  Vec3 scaleDotBig = kOne;
};
