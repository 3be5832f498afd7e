/*
 * Moves one object along with the controlled ship and starts or stops the ambient voices around
 * it. The position follows in each frame, but the voices are stepped only every 0.5 to 1.5 seconds
 * of real time, and gulls, water and port work have further timers of their own. With no ship, or
 * in a battleships match, Update leaves everything as it is. OpenSails works apart from these
 * steps, on its own source.
 */
#include "sea/ambience/ShipAudioAmbient.h"

#include "engine/audio/Sound.h"
#include "engine/audio/SoundSource.h"
#include "sea/MatchQueries.h"
#include "sea/ambience/PlayOneOf.h"
#include "sea/ambience/Seagull.h"
#include "sea/camera/CameraMovement.h"
#include "sea/command/ShipControl.h"
#include "ships/Ship.h"
#include "state/Player.h"
#include "ui/settings/MUI_data.h"
#include "world/weather/Weather.h"

COMPONENT(ShipAudioAmbient, FIELDS(windAudio, stormAudio, waterAudio, portAudio, workAudio, seagullsAudio, sailsOnAudio,
                                   clipCreek, clipWork, clipSeagulls, clipSailsOn));

namespace {

constexpr float kWindShare = 0.2f;  // Of the nature volume.
constexpr float kGullShare = 0.5f;
constexpr float kFaintest = 0.1f;   // A volume not worth a voice.
constexpr float kRushingSpeed = 2;  // Metres a second.
constexpr float kQuayMetres = 40;
constexpr float kWaterPeriod = 1.1f;  // Seconds.

float NatureVolume() { return MUI_data::Get(eCheck::soundNature) ? MUI_data::GetFloat(eSlider::volumeNature) : 0; }

void KeepLoop(SoundSource& loop, float volume, bool on) {
  // The volume is set at each call, so a loop that is already sounding follows the slider; Play is
  // called only on a silent one.
  loop.volume = volume;
  if (!on) {
    loop.Stop();
  } else if (!loop.IsPlaying()) {
    loop.Play();
  }
}

}  // namespace

void ShipAudioAmbient::OnCreated() {
  instance = this;
  asrc = &object->Require<SoundSource>();
}

void ShipAudioAmbient::Start() { object->SetParent(nullptr); }

void ShipAudioAmbient::OpenSails() {
  if (!instance || !MUI_data::Get(eCheck::soundBattle) || instance->sailsOnAudio->IsPlaying()) return;
  PlayOneOf(*instance->sailsOnAudio, instance->clipSailsOn, MUI_data::GetFloat(eSlider::volumeBattle));
}

void ShipAudioAmbient::Update() {
  const Ship* ship = ShipControl::GetShip();
  if (!ship || IsBattleshipsMatch()) return;
  object->SetPosition(ship->object->Position() + offset);
  if (Time::Real() < time) return;

  StepWind();
  StepSeagulls();
  StepWater(*ship);
  StepPort();
  // Must follow StepPort, since it asks whether portAudio is playing.
  StepWork();
  // The sea's own sounds draw from the scene's luck, not from SoundChance: recorded runs replay by their seed.
  time = Time::Real() + Random::Range(0.5f, 1.5f);
  if (CameraMovement::FirstPersonMode() && MUI_data::Get(eCheck::soundBattle) && !asrc->IsPlaying()) Creak();
}

void ShipAudioAmbient::StepWind() {
  const float volume = NatureVolume() * kWindShare;
  // At a nature volume of 0.5 the result is 0.5 * 0.2 = 0.1, which is not above kFaintest, so both
  // loops stop. Above that, the storm flag picks exactly one of them.
  KeepLoop(*windAudio, volume, volume > kFaintest && !Weather::storm);
  KeepLoop(*stormAudio, volume, volume > kFaintest && Weather::storm);
}

void ShipAudioAmbient::StepSeagulls() {
  // Set before the timer check, so that a cry already sounding follows the slider.
  seagullsAudio->volume = NatureVolume() * kGullShare;
  if (Time::Real() < sTime) return;
  sTime = Time::Real() + Random::Range(3.3f, 8.5f);
  if (Seagull::CantFly() || NatureVolume() < kFaintest || seagullsAudio->IsPlaying()) return;
  seagullsAudio->pitch = Random::Range(0.97f, 1.03f);
  PlayOneOf(*seagullsAudio, clipSeagulls, NatureVolume() * kGullShare);
}

void ShipAudioAmbient::StepWater(const Ship& ship) {
  // Tested only in a main step, so the gap may run past kWaterPeriod.
  if (Time::Real() < wTime) return;
  wTime = Time::Real() + kWaterPeriod;
  KeepLoop(*waterAudio, NatureVolume(), NatureVolume() > 0 && ship.currentSpeed > kRushingSpeed);
}

void ShipAudioAmbient::StepPort() {
  KeepLoop(*portAudio, NatureVolume(), NatureVolume() > 0 && Player::IsInBaseOrTown());
}

void ShipAudioAmbient::StepWork() {
  workAudio->volume = NatureVolume();
  if (!portAudio->IsPlaying() || Weather::dark || workAudio->IsPlaying() || Time::Real() < workTime) return;
  workTime = Time::Real() + SoundChance().Range(6.0f, 14.0f);
  const float bearing = SoundChance().Range(0.0f, 360.0f) * kDegToRad;
  // The work is heard from a random point on a circle: bearing 90 gives about (40, 0, 0), bearing
  // 0 gives (0, 0, 40).
  workAudio->object->SetLocalPosition(Vec3(std::sin(bearing), 0, std::cos(bearing)) * kQuayMetres);
  PlayOneOf(*workAudio, clipWork, NatureVolume());
}

void ShipAudioAmbient::Creak() {
  // Update applies the new offset from the next frame on.
  offset.x = float(Random::Range(-5, 5));
  offset.y = 2;
  offset.z = float(Random::Range(-15, 0));
  asrc->pitch = Random::Range(0.95f, 1.1f);
  PlayOneOf(*asrc, clipCreek, MUI_data::GetFloat(eSlider::volumeBattle));
}
