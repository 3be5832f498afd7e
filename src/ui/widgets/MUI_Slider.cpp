/*
 * Places a slider's handle and fill by its value, 0 and 1 being the ends of travel, and turns
 * pointer positions back into values. Pointer messages go through `FollowPointer`, which stores
 * the value, moves the parts and then reports to the subclass's callback.
 */
#include "ui/widgets/MUI_Slider.h"

#include "ui/input/MUI_Input.h"

COMPONENT(MUI_Slider, FIELDS(square, fill, val, margin, isCustom, customVal),
          MESSAGES(Down, Click, MoveSlider, UpdateSquarePos, SetCustomVal));
COMPONENT(MUI_SliderVertical, FIELDS(square, fill, val, margin, isCustom, customVal),
          MESSAGES(Down, Click, MoveSlider, UpdateSquarePos, SetCustomVal));

namespace {

Vec3 With(Vec3 vector, int axis, float value) {
  vector[axis] = value;
  return vector;
}

}  // namespace

void MUI_SliderBase::OnEnabled() {
  // Positions are computed in the track's local space, so the handle must be its direct child.
  if (square && square->Parent() != object) square->SetParent(object);
  UpdateSquarePos();
}

float MUI_SliderBase::Value() const { return isCustom ? customVal : MUI_data::GetFloat(val); }

void MUI_SliderBase::SetCustomVal(float value) {
  isCustom = true;
  customVal = value;
  UpdateSquarePos();
}

void MUI_SliderBase::UpdateSquarePos() {
  // With a margin of 0.2 the handle's centre runs from -0.4 to 0.4. The fill starts at -0.45, so
  // at 0 it still has a length of 0.05.
  const float handle = (Value() - 0.5f) * (1 - margin);
  if (square) square->SetLocalPosition(With(square->LocalPosition(), axis, handle));
  if (!fill) return;
  const float start = margin / 4 - 0.5f;
  fill->SetLocalPosition(With(fill->LocalPosition(), axis, (start + handle) / 2));
  fill->SetLocalScale(With(fill->LocalScale(), axis, handle - start));
}

void MUI_SliderBase::FollowPointer() {
  const float oldValue = Value();
  // Inverts the formula in `UpdateSquarePos`: with a margin of 0.2, a local 0.2 gives 0.75. The
  // margin must stay below 1.
  const float newValue = Clamp01(object->ToLocal(MUI_Input::hitPointMUI)[axis] / (1 - margin) + 0.5f);
  if (isCustom) {
    customVal = newValue;
  } else {
    MUI_data::SetFloat(val, newValue);
  }
  UpdateSquarePos();
  ReportChange(oldValue, newValue);
}

void MUI_Slider::SetVal(float value, bool callback) {
  if (isCustom) return Log::Error("isCustom");
  const float oldValue = Value();
  MUI_data::SetFloat(val, value);
  UpdateSquarePos();
  // Reports the value read back from the setting, not the argument.
  if (callback) ReportChange(oldValue, Value());
}

void MUI_Slider::ReportChange(float oldValue, float newValue) {
  if (valChangedCallback) valChangedCallback(this, oldValue, newValue);
}

void MUI_SliderVertical::ReportChange(float oldValue, float newValue) {
  if (valChangedCallback) valChangedCallback(this, oldValue, newValue);
}
