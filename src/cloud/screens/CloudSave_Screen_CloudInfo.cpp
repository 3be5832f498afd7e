/*
 * Runs an endless animation in which one dot at a time swells and shrinks, and passes the buttons
 * on to the controller. The two sizes are read from scene objects at creation, so that must come
 * before the animation starts.
 */
#include "cloud/screens/CloudSave_Screen_CloudInfo.h"

#include "cloud/save/CloudSave_Controller.h"

COMPONENT(CloudSave_Screen_CloudInfo, BASE(CloudSave_Screen), FIELDS(animDots, animDotBig, animSpeed),
          MESSAGES(OnClickYes, OnClickCloseToLogin, OnClickNo, OnClickBack));

void CloudSave_Screen_CloudInfo::OnCreated() {
  if (!animDots.empty()) scaleDot = animDots.front()->LocalScale();
  if (animDotBig) scaleDotBig = animDotBig->LocalScale();
  SetActive(animDotBig, false);
}

void CloudSave_Screen_CloudInfo::OnClickYes() { Controller().On_CloudInfo_Yes(); }

void CloudSave_Screen_CloudInfo::OnClickNo() { Controller().On_CloudInfo_Back(); }

Task CloudSave_Screen_CloudInfo::AnimateDots() {
  if (animDots.empty()) co_return;
  for (Object* dot : animDots) dot->SetLocalScale(scaleDot);
  for (size_t current = 0;; current = (current + 1) % animDots.size()) {
    for (float elapsed = 0; elapsed < 2 * animSpeed; elapsed += Time::Delta()) {
      // With animSpeed 0.25 the weight is 1 at 0 s (small), 0 at 0.25 s (big) and near 1 again
      // towards 0.5 s.
      animDots[current]->SetLocalScale(glm::mix(scaleDotBig, scaleDot, std::abs(elapsed / animSpeed - 1)));
      co_await NextFrame();
    }
    // The last frame falls short of the full turn, so the exact small size is set here.
    animDots[current]->SetLocalScale(scaleDot);
  }
}
