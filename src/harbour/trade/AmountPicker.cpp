/*
 * Asks for a whole number from 1 to a highest amount, with a slider and a keypad that both work
 * through one shared slider value. A derived screen calls OpenPicker; a slider change then turns
 * that value into moveAmount and redraws the name and the figures. The screen must call
 * ClosePicker before it reads the answer, since closing can still move the slider.
 */
#include "harbour/trade/AmountPicker.h"

#include "engine/input/Key.h"
#include "harbour/trade/Window_HelperNumpad.h"
#include "sea/camera/CameraMovement.h"
#include "ui/UI.h"
#include "ui/keyboard/KeyboardShortcuts.h"
#include "ui/widgets/MUI_Slider.h"

namespace {

/// Keeps the truncation of a share from landing one below the amount.
constexpr float kNudge = 0.00001f;

bool WasPressed(Key key, Key onKeypad) {
  return KeyboardShortcuts::WasPressed(key) || KeyboardShortcuts::WasPressed(onKeypad);
}

}  // namespace

// Amount 3 of 5 gives 2/4 plus the nudge, 0.50001, which OnSliderChangedCallback turns back into
// 0.50001 * 4 + 1 = 3.00004 and truncates to 3. A highest of 1 would divide by zero, so it gets
// the slider's far end.
float AmountPicker::ShareOf(int amount, int highest) {
  return highest <= 1 ? 1 : std::min(float(amount - 1) / float(highest - 1) + kNudge, 1.0f);
}

void AmountPicker::Update() {
  if (!helper || !helper->IsActive()) return;
  for (int digit = 0; digit < 10; ++digit) {
    if (WasPressed(Key(int(Key::Alpha0) + digit), Key(int(Key::Keypad0) + digit))) TypeDigit(digit);
  }
  if (WasPressed(Key::Backspace, Key::Delete) && helperNumPad->object->IsActive()) helperNumPad->EnterDel();
}

void AmountPicker::TypeDigit(int digit) {
  if (!helperNumPad->object->IsActive()) ShowHelperNumpad();
  helperNumPad->EnterDigit(digit);
}

void AmountPicker::OpenPicker(int highest, int suggested) {
  MUI_data::SetFloat(eSlider::tmp, ShareOf(std::min(suggested, highest), highest));
  maxCargoAmount = highest - 1;
  helperSlider = helper->GetInChildren<MUI_Slider>(true);
  helperSlider->SetValChangedCallback([self = Ref<AmountPicker>(this)](MUI_Slider*, float, float) {
    if (self) self->OnSliderChangedCallback();
  });
  helperNumPad->object->SetActive(false);
  helper->SetActive(true);
  CameraMovement::moveEnabled = false;
  // Called by hand, so that moveAmount and the labels are right before the player touches the
  // slider.
  OnSliderChangedCallback();
}

void AmountPicker::ClosePicker() {
  helper->SetActive(false);
  CameraMovement::moveEnabled = true;
}

void AmountPicker::ShowHelperNumpad() { helperNumPad->Show(helperSlider, maxCargoAmount + 1); }

void AmountPicker::OnSliderChangedCallback() {
  moveAmount = TruncateToInt(MUI_data::GetFloat(eSlider::tmp) * float(maxCargoAmount) + 1);
  UI::SetText(sliderText, fmt::format("{}    {}", PickedName(), IsPadEmpty() ? "" : fmt::format("{}x", moveAmount)));
  ShowPickedFigures();
}

void AmountPicker::ShowFigure(Text* label, int figure) const {
  UI::SetText(label, IsPadEmpty() ? "" : std::to_string(figure));
}

bool AmountPicker::IsPadEmpty() const {
  return helperNumPad && helperNumPad->object->IsActive() && helperNumPad->IsEmpty();
}
