#include "harbour/trade/Window_HelperNumpad.h"

#include "engine/render/Text.h"
#include "ui/UI.h"
#include "ui/widgets/MUI_Slider.h"

COMPONENT(Window_HelperNumpad, FIELDS(maxValue), MESSAGES(EnterDigit, EnterDel));

namespace {

/// Keeps the picker's truncation from landing one below the number typed.
constexpr float kNudge = 0.00001f;

}  // namespace

void Window_HelperNumpad::Show(MUI_Slider* driven, int highest) {
  object->SetActive(true);
  slider = driven;
  maxVal = std::max(highest, 1);
  tmpPrev = MUI_data::GetFloat(eSlider::tmp);
  currVal = 0;
  UI::SetText(maxValue, fmt::format("/{}", maxVal));
  UpdateSlider();
}

void Window_HelperNumpad::EnterDigit(int val) {
  if (const int candidate = currVal * 10 + val; candidate <= maxVal) currVal = candidate;
  UpdateSlider();
}

void Window_HelperNumpad::EnterDel() {
  currVal /= 10;
  UpdateSlider();
}

void Window_HelperNumpad::UpdateSlider() {
  if (IsEmpty()) return slider->SetVal(0, true);
  slider->SetVal(maxVal == 1 ? 1 : std::min(float(currVal - 1) / float(maxVal - 1) + kNudge, 1.0f), true);
}

void Window_HelperNumpad::OnDisabled() {
  if (slider && IsEmpty()) slider->SetVal(tmpPrev, true);
}
