#pragma once

#include "engine/Engine.h"
#include "ui/colour/eColorSetupMaterial.h"

class MUI_Slider;

/// The window in which the player grades the picture with 13 sliders, for the whole day or for
/// each time of day apart.
class Window_CustomColorFX : public Component {
public:
  /// Stepping to another time of day reloads the sea, whose builder then reopens the window.
  static inline bool openOnLevelLoad = false;

  std::vector<Ref<MUI_Slider>> sliders;
  Ref<Text> timeOfDayText;
  Ref<Object> buttonNextTimeOfDay;
  Ref<Object> buttonPrevTimeOfDay;

  void OnEnabled() override;
  void Update() override;
  void OnDisabled() override;

  void OnPrevTimeOfDay() { OnPrevNextTimeOfDay(-1); }
  void OnNextTimeOfDay() { OnPrevNextTimeOfDay(1); }
  void ResetToDefault();

  /// The next (1) or previous (-1) time of day, round the clock.
  static eColorSetupMaterial StepTimeOfDay(eColorSetupMaterial from, int dir);

private:
  void UpdateCurrentSetup();
  static void InitSettingsCustomSetupColor();
  void UpdateSlidersVal();
  void OnSliderChanged(size_t index, float oldVal, float newVal);
  void OnPrevNextTimeOfDay(int dir);

  eColorSetupMaterial currentSetup = eColorSetupMaterial::_none_;
  bool lastUseCustom = false;
  bool lastSeperate = false;
};
