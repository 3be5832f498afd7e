/*
 * Reads and switches a setting that MUI_data holds; the checkbox itself stores no state. A click
 * switches the setting, then shows the matching material, then tells objectToCall.
 */
#include "ui/widgets/MUI_Checkbox.h"

#include "engine/render/Renderer.h"
#include "ui/UI.h"

COMPONENT(MUI_Checkbox, FIELDS(stateNum, stateNumNS, objectToCall, functionToCall, materialOff, materialOn),
          MESSAGES(Click, changeMaterial));

void MUI_Checkbox::Start() { changeMaterial(); }

void MUI_Checkbox::OnEnabled() {
  if (materialOn) changeMaterial();
}

bool MUI_Checkbox::IsOn() const {
  return stateNumNS == eCheckNotSaved::none ? MUI_data::Get(stateNum) : MUI_data::GetNS(stateNumNS);
}

void MUI_Checkbox::Click() {
  if (stateNumNS == eCheckNotSaved::none) {
    MUI_data::Switch(stateNum);
  } else {
    MUI_data::SwitchNS(stateNumNS);
  }
  changeMaterial();
  if (objectToCall) objectToCall->SendRequired(functionToCall, IsOn());
}

void MUI_Checkbox::changeMaterial() {
  Renderer& renderer = object->Require<Renderer>();
  // Noted before the first SetMaterial, or the off material could be taken for the on one.
  if (!materialOn) materialOn = renderer.SharedMaterial();
  renderer.SetMaterial(IsOn() ? materialOn : materialOff);
  UI::ContentsChanged(object);
}

void MUI_Checkbox::Verify() const { UI::VerifyMessage(*this, objectToCall, functionToCall); }
