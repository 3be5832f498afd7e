/*
 * Independent components that size, place, show or hide UI objects. Some act once in Start, while
 * fitting to the screen and giving way are repeated in LateUpdate, since the camera's view or the
 * neighbour can change meanwhile.
 */
#include "ui/layout/SetupComponents.h"

#include "engine/render/Text.h"
#include "engine/services/Prefs.h"
#include "ui/UI.h"
#include "ui/input/MUI_Input.h"
#include "ui/scroll/MUI_Scroll.h"
#include "ui/settings/MUI_data.h"

COMPONENT(MUI_setup_TextScale, MESSAGES(Calculate, CalculateAuto));
COMPONENT(MUI_setup_FontColor);
COMPONENT(MUI_FitToScreen, FIELDS(size, leastScale));
COMPONENT(MUI_GiveWay, FIELDS(neighbour, width, aside));
COMPONENT(MUI_setup_ShowHide, FIELDS(objectToShow, objectToHide, hideAllCall), MESSAGES(MUISetupHideAll));
COMPONENT(MUI_AutoRotation1, FIELDS(landscapeRight, landscapeLeft, portrait, portraitUpsideDown));
COMPONENT(MUI_HideWhenKeyPresent, FIELDS(keyID));

namespace {
constexpr float kStandardTextSize = 3;
constexpr float kStandardTextScale = 0.2f;
}  // namespace

void MUI_setup_TextScale::Calculate() {
  const Vec2 stretch = UI::ParentScale(*object);
  const float height = object->LocalScale().y;
  // Under a parent scale of (2, 1), a height of 0.2 gives a width of 0.1, so both come out as 0.2
  // in the world.
  object->SetLocalScale({height * stretch.y / stretch.x, height, 1});
}

void MUI_setup_TextScale::CalculateAuto() {
  object->Require<Text>().size = kStandardTextSize;
  object->SetLocalScale(WithY(object->LocalScale(), kStandardTextScale));
  // The width is derived from the height, so this comes last.
  Calculate();
}

void MUI_setup_FontColor::Start() {
  if (auto* label = object->Get<Text>()) label->OwnMaterial()->SetColor(label->color);
}

float MUI_FitToScreen::ScaleAt(Vec3 point) {
  constexpr float kHalfLevel = 2.5f;  // in units of the UI
  for (const MUI_FitToScreen* window : Scene::FindComponents<MUI_FitToScreen>()) {
    const Object& sheet = *window->object;
    if (std::abs(sheet.Position().z - point.z) < kHalfLevel * MUI_data::scale) return sheet.WorldScale().x;
  }
  return MUI_data::scale;
}

void MUI_FitToScreen::Fit() {
  // LateUpdate tries again in the next frame.
  if (!MUI_Input::pCamera) return;
  const Vec2 room = MUI_Scroll::GetFrustrumSizeAt(MUI_Input::pCamera) / (size * UI::ParentScale(*object));
  const float roomy = std::max(1.0f, leastScale / Vec2(UI::ParentScale(*object)).y);
  // With leastScale 0.6 under a parent scale of 0.5, the window may grow to 1.2, but never beyond
  // the room in view.
  const float wanted = std::min({roomy, room.x, room.y});
  if (wanted == shrink) return;
  // Swaps the old factor for the new one: going from 0.8 to 1 multiplies by 1.25.
  object->SetLocalScale(object->LocalScale() * (wanted / shrink));
  shrink = wanted;
}

void MUI_GiveWay::LateUpdate() {
  // Measured from home and not from the current place; otherwise stepping aside could itself make
  // room, and the object would flip back and forth.
  const bool hasRoom = !neighbour || object->Parent()->ToLocal(neighbour->Position()).x > home.x + width / 2;
  object->SetLocalPosition(hasRoom ? home : home + Vec3(aside, 0));
}

void MUI_setup_ShowHide::MUISetupHideAll(bool hide) {
  hideAllCall = hide;
  for (Object* shown : objectToShow) SetActive(shown, !hide);
  // These are switched off for either value of hide.
  for (Object* hidden : objectToHide) SetActive(hidden, false);
}

void MUI_AutoRotation1::Start() {
  Log::Warning("autoRotation on object {}", object->Path());
  object->KeepAcrossScenes();
  AdjustOrientation();
}

void MUI_AutoRotation1::Update() {
  if (orientation != Orientations::device) AdjustOrientation();
}

void MUI_AutoRotation1::AdjustOrientation() {
  // Noted even when it is not allowed, so Update does not retry each frame; the screen then keeps
  // its orientation.
  orientation = Orientations::device;
  // Indexed by the orientation's number, so the entries must follow the order of the Orientation
  // enum.
  const std::array allowed{false, portrait, portraitUpsideDown, landscapeLeft, landscapeRight};
  if (allowed[size_t(orientation)]) Orientations::screen = orientation;
}

void MUI_HideWhenKeyPresent::Start() {
  if (Prefs::HasKey(keyID)) object->SetActive(false);
}
