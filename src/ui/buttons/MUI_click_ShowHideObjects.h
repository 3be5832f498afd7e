#pragma once

#include "engine/Engine.h"

/// A button that closes some objects and opens others: at once, after some frames, or behind a fade.
class MUI_click_ShowHideObjects : public Component {
public:
  std::vector<Ref<Object>> objectToShow, objectToHide;
  float fadeTime = 0;
  int delaySteps = 0;
  bool disabledClick = false;

  void Click();
  void HideShow();
  void DisableClick(bool disable) { disabledClick = disable; }
  /// Replaces the first object to show.
  void SetObjectToShow(Object* shown);

private:
  void OnDisabled() override;
  Task SwitchBehindFade();
  Task SwitchLater();

  TaskHandle switching;
};
