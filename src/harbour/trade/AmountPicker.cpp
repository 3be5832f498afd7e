#include "harbour/trade/AmountPicker.h"

#include "harbour/trade/Window_HelperNumpad.h"
#include "sea/camera/CameraMovement.h"
#include "ui/UI.h"
#include "ui/widgets/MUI_Slider.h"

void AmountPicker::OpenPicker(int highest) {
  maxCargoAmount = highest - 1;
  helperSlider = helper->GetInChildren<MUI_Slider>(true);
  helperSlider->SetValChangedCallback([self = Ref<AmountPicker>(this)](MUI_Slider*, float, float) {
    if (self) self->OnSliderChangedCallback();
  });
  helperNumPad->object->SetActive(false);
  helper->SetActive(true);
  CameraMovement::moveEnabled = false;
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
