/*
 * Builds a number digit by digit and moves the picker's slider to match. Show must come first, as
 * it supplies the slider and the limit.
 */
#include "harbour/trade/Window_HelperNumpad.h"

#include "engine/render/Text.h"
#include "harbour/trade/AmountPicker.h"
#include "ui/UI.h"
#include "ui/widgets/MUI_Slider.h"

COMPONENT(Window_HelperNumpad, FIELDS(maxValue), MESSAGES(EnterDigit, EnterDel));

void Window_HelperNumpad::Show(MUI_Slider* driven, int highest) {
  object->SetActive(true);
  slider = driven;
  maxVal = std::max(highest, 1);
  // Saved before UpdateSlider below moves the slider to 0 for the empty number.
  tmpPrev = MUI_data::GetFloat(eSlider::tmp);
  currVal = 0;
  UpdateSlider();
}

void Window_HelperNumpad::EnterDigit(int val) {
  // With a maximum of 50, typing 4 and 7 gives 47; a further 1 would make 471 and is dropped.
  if (const int candidate = currVal * 10 + val; candidate <= maxVal) currVal = candidate;
  UpdateSlider();
}

void Window_HelperNumpad::EnterDel() {
  currVal /= 10;
  UpdateSlider();
}

void Window_HelperNumpad::UpdateSlider() {
  UI::SetText(maxValue, fmt::format("{}/{}", IsEmpty() ? "" : std::to_string(currVal), maxVal));
  slider->SetVal(IsEmpty() ? 0 : AmountPicker::ShareOf(currVal, maxVal), true);
}

void Window_HelperNumpad::OnDisabled() {
  if (slider && IsEmpty()) slider->SetVal(tmpPrev, true);
}
