/*
 * Presses a button in by changing its local scale, position and material, and later puts back what
 * it saved. Down and SpringBack form a pair guarded by the down flag, as Disable and Enable do
 * with the disabled flag. Wear and TakeOff share one saved material, so only one look can be worn
 * at a time.
 */
#include "ui/buttons/MUI_click_Effect.h"

#include <utility>

#include "engine/physics/Collider.h"
#include "engine/render/Renderer.h"
#include "frame/platform/Platform.h"
#include "ui/UI.h"
#include "ui/sound/MUI_Sound.h"

COMPONENT(MUI_click_Effect,
          FIELDS(offset2, scaleMul, material, materialDisabled, SoundNumDown, SoundNumUp, SoundNumClick),
          MESSAGES(Down, Up, Click, IsDown, Enable, Disable, SetEnabled, SetDisabled));

namespace {

void PlaySound(int number) {
  if (number >= 0) MUI_Sound::Play(number);
}

}  // namespace

void MUI_click_Effect::Down() {
  if (disabled || down) return;
  down = true;
  orgScale = object->LocalScale();
  orgPos = object->LocalPosition();
  object->SetLocalScale(orgScale * scaleMul);
  object->SetLocalPosition(orgPos + offset2);
  Wear(material);
  PlaySound(SoundNumDown);
}

void MUI_click_Effect::Up() {
  if (!down) return;
  SpringBack();
  PlaySound(SoundNumUp);
}

void MUI_click_Effect::Click() const { PlaySound(SoundNumClick); }

void MUI_click_Effect::IsDown(BoolRef& answer) const { answer.val = down; }

void MUI_click_Effect::Disable() {
  if (disabled) return;
  // Releasing first puts the resting material back, so that Wear saves that one and not the
  // pressed look.
  Up();
  disabled = true;
  Wear(materialDisabled);
  if (auto* box = object->Get<BoxCollider>()) box->Enable(false);
}

void MUI_click_Effect::Enable() {
  // A repeated Enable must stop here, or TakeOff would put on a saved material that no matching
  // Wear had stored.
  if (!std::exchange(disabled, false)) return;
  TakeOff(materialDisabled);
  if (auto* box = object->Get<BoxCollider>()) box->Enable(true);
  UI::ContentsChanged(object);
}

void MUI_click_Effect::SpringBack() {
  // OnDisabled comes here too, pressed or not; without this check an unpressed button would get a
  // stale or unset scale and position.
  if (!std::exchange(down, false)) return;
  object->SetLocalScale(orgScale);
  object->SetLocalPosition(orgPos);
  TakeOff(material);
}

void MUI_click_Effect::Wear(const std::shared_ptr<Material>& look) {
  auto* renderer = object->Get<Renderer>();
  if (!renderer || !look) return;
  orgMaterial = renderer->SharedMaterial();
  renderer->SetMaterial(look);
  UI::ContentsChanged(object);
}

void MUI_click_Effect::TakeOff(const std::shared_ptr<Material>& look) {
  auto* renderer = object->Get<Renderer>();
  if (!renderer || !look) return;
  renderer->SetMaterial(orgMaterial);
  UI::ContentsChanged(object);
}
