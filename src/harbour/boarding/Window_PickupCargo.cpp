/*
 * Shows an icon with a count for a few seconds, and a sound if battle sounds are on; Show works
 * through the static instance and does nothing without one.
 */
#include "harbour/boarding/Window_PickupCargo.h"

#include "engine/audio/SoundSource.h"
#include "engine/render/Text.h"
#include "state/cargo/Cargo.h"
#include "ui/UI.h"
#include "ui/settings/MUI_data.h"

COMPONENT(Window_PickupCargo, FIELDS(icon, text, sound));

namespace {

constexpr float kSecondsShown = 3;

}  // namespace

void Window_PickupCargo::OnCreated() {
  instance = this;
  // Show overwrites the volume, so scaling the current value instead would make it quieter each
  // time.
  fullVolume = sound->volume;
  SetActive(icon, false);
}

void Window_PickupCargo::Show(eCargo type, int count) {
  if (!instance) return;
  SetActive(instance->icon, true);
  instance->icon->SetMaterial(Cargo::GetIcon(type));
  UI::SetText(instance->text, fmt::format("x{}", count));
  // Dropping the fraction shortens the notice: shown at 10.6, it goes at 13.
  instance->time = TruncateToInt(Time::Now() + kSecondsShown);
  if (!MUI_data::Get(eCheck::soundBattle)) return;
  instance->sound->volume = instance->fullVolume * MUI_data::GetFloat(eSlider::volumeBattle);
  instance->sound->Play();
}

void Window_PickupCargo::Update() {
  if (Time::Now() >= float(time)) SetActive(icon, false);
}
