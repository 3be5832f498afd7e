#pragma once

#include "engine/Engine.h"

class MUI_Slider;
class Window_HelperNumpad;

/// A screen that asks "how many?" with a slider and a keypad, which digits on the keyboard open.
class AmountPicker : public Component {
public:
  Ref<Object> helper;  ///< The picker's panel.
  Ref<Window_HelperNumpad> helperNumPad;
  Ref<Text> sliderText;

  int moveAmount = 1;
  int maxCargoAmount = 1;  ///< The highest amount, minus one.

  void ShowHelperNumpad();
  void ClosePicker();

  /// Where the slider stands for an amount from 1 to `highest`.
  static float ShareOf(int amount, int highest);

protected:
  void Update() override;
  /// For an amount from 1 to `highest`, with the other one lying ready.
  void OpenPicker(int highest, int suggested);
  /// What the amount is of.
  virtual std::string PickedName() const = 0;
  /// Shows what follows from `moveAmount`.
  virtual void ShowPickedFigures() = 0;
  /// Blank while the keypad waits for its first digit.
  void ShowFigure(Text* label, int figure) const;

private:
  void OnSliderChangedCallback();
  bool IsPadEmpty() const;
  void TypeDigit(int digit);

  Ref<MUI_Slider> helperSlider;
};
