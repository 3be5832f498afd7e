#pragma once

#include "engine/Engine.h"

class MUI_Slider;
class Window_HelperNumpad;

/// A screen that asks "how many?" with a slider and a keypad, which digits on the keyboard open. All pickers share one
/// slider setting, so each opens at the share that was last chosen.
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
  /// For an amount from 1 to `highest`. One that is wanted lies ready for this deal alone.
  void OpenPicker(int highest, int wanted = 0);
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
  void Confirm();

  Ref<MUI_Slider> helperSlider;
  std::optional<float> usualShare;  ///< Comes back after a deal with an amount of its own.
};
