/*
 * Runs the picker as a window that other screens call up with StartHelper. End closes it and sends
 * the chosen amount to the object given there, while ClosePicker alone sends nothing.
 */
#include "harbour/trade/CargoHelper.h"

#include "engine/render/Text.h"
#include "harbour/trade/Window_HelperNumpad.h"
#include "sea/camera/CameraMovement.h"

COMPONENT(CargoHelper, FIELDS(helper, helperNumPad, sliderText, icon, weightText),
          MESSAGES(ShowHelperNumpad, ClosePicker, End));

void CargoHelper::StartHelper(int max, int w, std::string cname, std::shared_ptr<Material> iconMaterial,
                              Object* parentGO, std::optional<int> suggested) {
  if (max < 0) return;
  parent = parentGO;
  cargoName = std::move(cname);
  weight = w;
  icon->SetMaterial(std::move(iconMaterial));
  weightText->object->Parent()->SetActive(weight > 0);
  OpenPicker(max + 1, suggested.value_or(max + 1));
}

void CargoHelper::End() {
  // Closing first lets an empty keypad put the slider back.
  ClosePicker();
  if (parent) parent->Send("CargoHelperEnd", moveAmount);
}

// Frees the camera that OpenPicker stopped, also when the window is hidden without ClosePicker.
void CargoHelper::OnDisabled() { CameraMovement::moveEnabled = true; }
