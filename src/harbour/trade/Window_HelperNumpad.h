#pragma once

#include "engine/Engine.h"

class MUI_Slider;

/// The keypad of an amount picker. It moves the picker's slider to the number typed.
class Window_HelperNumpad : public Component {
public:
  Ref<Text> maxValue;  ///< After the number typed.

  void Show(MUI_Slider* driven, int highest);
  /// A digit that would pass the maximum is ignored.
  void EnterDigit(int val);
  void EnterDel();
  bool IsEmpty() const { return currVal == 0; }

private:
  void OnDisabled() override;
  void UpdateSlider();

  Ref<MUI_Slider> slider;
  int maxVal = 1;
  int currVal = 0;
  float tmpPrev = 0;  ///< Where the slider goes back to if nothing is typed.
};
