/*
 * Keeps a sheet of rain hanging just before the camera and, in a storm, throws bolts ahead of it
 * with thunder after them. The player's setting is read in every frame and hides the sheet and its
 * patter, but not the lightning.
 */
#include "world/weather/Rain.h"

#include "engine/audio/SoundSource.h"
#include "engine/render/Renderer.h"
#include "sea/camera/CameraMovement.h"
#include "ui/settings/MUI_data.h"
#include "ui/sound/SoundChance.h"
#include "world/weather/Weather.h"

COMPONENT(Rain, FIELDS(speed, lightning, patter, clip, audios));

namespace {

constexpr int kSettlingFrames = 7;
constexpr float kCurtainMetres = 1.5f;
constexpr float kSlantDegrees = 20;
constexpr float kFirstStrikeSeconds = 10;
constexpr float kStrikeSeconds = 0.6f;
constexpr float kStrikeHeight = 70;
constexpr float kStrikeSpread = 0.7f;  // To either side, for each metre ahead.
constexpr int kThunderMetresPerSecond = 500;

}  // namespace

void Rain::OnCreated() {
  r = &object->Require<Renderer>();
  time = Time::Now() + kFirstStrikeSeconds;
}

Task Rain::SetInOrLeave() {
  // Weather::rain is read only after these frames, which gives the scene time to set it.
  co_await Frames(kSettlingFrames);
  if (!Weather::rain) object->Destroy();
  hasSetIn = Weather::rain;
}

void Rain::LateUpdate() {
  r->Enable(MUI_data::Get(eCheck::rain));
  patter->SetActive(hasSetIn && r->IsEnabled());
  const Object* camera = CameraMovement::t;
  if (!camera) return;
  if (r->IsEnabled()) HangBefore(*camera);
  if (Weather::storm && Time::Now() > time) Strike(*camera);
}

void Rain::HangBefore(const Object& camera) {
  // Runs on real time, so a faster game does not hurry the rain, but a paused one stops it.
  if (Time::Scale() > 0) {
    offset.y = Repeat(offset.y + Time::RealDelta() * speed, 1);
    r->OwnMaterial()->SetTextureOffset("_MainTex", offset);
  }
  object->SetPosition(camera.Position() + camera.Forward() * kCurtainMetres);
  object->LookAt(camera.Position());
  // Only the yaw of LookAt is kept, so the sheet does not tip when the camera looks down.
  object->SetLocalEuler({0, object->EulerAngles().y, kSlantDegrees});
}

void Rain::Strike(const Object& camera) {
  time = Time::Now() + Time::Scale() * float(Random::Range(6, 15));
  const int distance = Random::Range(300, 700);
  const float side = Random::Range(-kStrikeSpread, kStrikeSpread);
  const Vec3 place = camera.Position() + (camera.Forward() + camera.Right() * side) * float(distance);
  lightning->Clone(WithY(place, kStrikeHeight))->Destroy(kStrikeSeconds);
  // Whole division: a bolt at 499 metres thunders at once, one at 500 or more a second later.
  const int wholeSeconds = distance / kThunderMetresPerSecond;
  StartTask(Play(float(wholeSeconds)));
}

Task Rain::Play(float afterSeconds) {
  if (!MUI_data::Get(eCheck::soundNature)) co_return;
  co_await Seconds(afterSeconds);
  audios->clip = AnyClipOf(clip);
  audios->volume = MUI_data::GetFloat(eSlider::volumeNature);
  audios->Play();
}
