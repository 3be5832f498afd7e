/*
 * Runs the switch at once or as a task, with a fade taking precedence over a delay in frames, and
 * ignores clicks while such a task is running.
 */
#include "ui/buttons/MUI_click_ShowHideObjects.h"

#include "ui/widgets/MUI_Fade.h"

COMPONENT(MUI_click_ShowHideObjects, FIELDS(objectToShow, objectToHide, fadeTime, delaySteps, disabledClick),
          MESSAGES(Click, HideShow, DisableClick, SetObjectToShow));

namespace {
/// The switch comes this many seconds before the fade ends and uncovers the screen.
constexpr float kFadeLead = 0.05f;
}  // namespace

void MUI_click_ShowHideObjects::Click() {
  if (disabledClick || switching.IsRunning()) return;
  if (fadeTime > 0) {
    switching = StartTask(SwitchBehindFade());
  } else if (delaySteps > 0) {
    switching = StartTask(SwitchLater());
  } else {
    HideShow();
  }
}

void MUI_click_ShowHideObjects::HideShow() {
  // Hiding comes first, so an object in both lists ends up shown.
  for (Object* hidden : objectToHide) SetActive(hidden, false);
  for (Object* shown : objectToShow) SetActive(shown, true);
}

void MUI_click_ShowHideObjects::SetObjectToShow(Object* shown) {
  if (!objectToShow.empty()) objectToShow.front() = shown;
}

// A switch still waiting is dropped when the button is disabled.
void MUI_click_ShowHideObjects::OnDisabled() { switching.Stop(); }

Task MUI_click_ShowHideObjects::SwitchBehindFade() {
  MUI_Fade::text.clear();
  MUI_Fade::Out(fadeTime);
  // With a fadeTime of 0.5 the objects change after 0.45 seconds, and the fade back in starts
  // right after.
  co_await Seconds(fadeTime - kFadeLead);
  HideShow();
  MUI_Fade::In(fadeTime);
}

Task MUI_click_ShowHideObjects::SwitchLater() {
  co_await Frames(delaySteps);
  HideShow();
}
