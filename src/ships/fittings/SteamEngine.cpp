/*
 * Runs a steamer's wheel, animation and sound while her sail area is above zero. The start task
 * looks for the ship two levels up and destroys the object if there is none; until she is found
 * the late update does nothing. The smoke is turned and shifted whether or not the engine runs.
 */
#include "ships/fittings/SteamEngine.h"

#include "engine/audio/SoundSource.h"
#include "engine/render/Animation.h"
#include "engine/render/Particles.h"
#include "ships/Ship.h"
#include "ui/settings/MUI_data.h"
#include "world/weather/Weather.h"

COMPONENT(SteamEngine, FIELDS(smoke, wheel, speed));

namespace {

constexpr float kSmokeRiseDegrees = 20;
constexpr float kSmokeTurnSeconds = 0.137f;

/// For an animation or a sound.
template <class Player>
void KeepPlaying(Player& player, bool on) {
  // Called every frame, so it acts only on a change; otherwise the clip would be started over and
  // over.
  if (on && !player.IsPlaying()) player.Play();
  if (!on && player.IsPlaying()) player.Stop();
}

}  // namespace

void SteamEngine::OnCreated() {
  audios = object->Get<SoundSource>();
  anim = object->Get<Animation>();
}

Task SteamEngine::StartYielded() {
  co_await NextFrame();
  const Object* root = object->Find("../..");
  ship = root ? root->Get<Ship>() : nullptr;
  if (!ship) object->Destroy();
}

void SteamEngine::LateUpdate() {
  if (!ship) return;
  const bool running = ship->GetSailArea() > 0;
  if (smoke) UpdateSmoke();
  if (wheel && running) wheel->Rotate(speed * Time::Delta(), 0, 0);
  if (anim) KeepPlaying(*anim, running);
  if (audios) UpdateSound(running);
}

void SteamEngine::UpdateSmoke() {
  if (time < Time::Now()) {
    smoke->object->SetEulerAngles({-kSmokeRiseDegrees, Weather::windAngle, 0});
    time = Time::Now() + kSmokeTurnSeconds;
  }
  // This stays outside the timer because `Track` measures from its previous call.
  if (const std::optional<Vec3> moved = jump.Track(object->Position())) smoke->Shift(*moved);
}

void SteamEngine::UpdateSound(bool running) {
  audios->volume = MUI_data::GetFloat(eSlider::volumeBattle);
  // Switching battle sounds off also stops a sound that is already playing.
  KeepPlaying(*audios, running && MUI_data::Get(eCheck::soundBattle));
}
