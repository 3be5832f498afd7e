/*
 * Flips a checkbox, shows its state by swapping materials and tells another object about clicks.
 * `Click` and `SetChecked` share the repainting, but only `Click` sends the message.
 */
#include "frame/components/CloudSave_Checkbox.h"

#include "engine/render/Renderer.h"
#include "ui/scroll/MUI_ClippedScroll.h"

COMPONENT(CloudSave_Checkbox,
          FIELDS(isCheckedVal, objectToCall, functionToCall, functionCallParam, materialOff, materialOn,
                 callbackWithObject, customParamStr),
          MESSAGES(Click, SetCallbackWithObject, SetCustomParam));

void CloudSave_Checkbox::Start() {
  // Taken before the first repaint, which may replace it with the off material.
  if (!materialOn) materialOn = object->Require<Renderer>().SharedMaterial();
  Repaint();
}

void CloudSave_Checkbox::Click() {
  // Flipped first, so the receiver already sees the new state.
  SetChecked(!isCheckedVal);
  if (!objectToCall) return;
  if (callbackWithObject) {
    objectToCall->Send(functionToCall, this);
  } else if (!functionCallParam.empty()) {
    objectToCall->Send(functionToCall, functionCallParam);
  } else {
    objectToCall->Send(functionToCall, isChecked());
  }
}

void CloudSave_Checkbox::SetChecked(bool checked) {
  isCheckedVal = checked;
  Repaint();
}

void CloudSave_Checkbox::Repaint() {
  // Before `Start` there may be no material yet. The state is kept, and `Start` paints it.
  if (!materialOn) return;
  object->Require<Renderer>().SetMaterial(isCheckedVal ? materialOn : materialOff);
  // The new material does not know the list's edges yet.
  if (auto* list = object->GetInParents<MUI_ClippedScroll>()) list->ContentsChanged();
}
