/*
 * Damages ships that come near until its time is up. Start sets two things going: the Burn loop,
 * which has no end of its own, and a delayed DieDown, which stops that loop and leaves the object
 * a few seconds for the smoke.
 */
#include "sea/weapons/FireOnWater.h"

#include "engine/audio/SoundSource.h"
#include "engine/physics/Collider.h"
#include "engine/render/Particles.h"
#include "sea/weapons/CannonBall.h"
#include "ships/Ship.h"
#include "ships/ShipsManager.h"

COMPONENT(FireOnWater, FIELDS(range, sailDamage, hullDamage, burnSeconds));

namespace {

constexpr float kScorchSeconds = 1;
constexpr float kIdleSeconds = 2.12f;
/// For the last smoke to clear.
constexpr float kEmberSeconds = 6;

}  // namespace

void FireOnWater::Start() {
  StartTask(Burn());
  CallAfter(burnSeconds, [this] { DieDown(); });
}

Task FireOnWater::Burn() {
  co_await Seconds(kScorchSeconds);
  while (true) {
    Ship* ship = ShipsManager::FindNearestShip(object->Position(), range);
    if (ship) {
      // A static that shot shares, so it is set right before the hits.
      CannonBall::hitPos = object->Position();
      ship->HitSail(sailDamage, party);
      ship->HitHull(hullDamage, party, false);
    }
    // With no ship in reach it looks again only after 2.12 seconds, so a newcomer may be spared
    // that long.
    co_await Seconds(ship ? kScorchSeconds : kIdleSeconds);
  }
}

void FireOnWater::DieDown() {
  StopAllTasks();
  for (Particles* emitter : object->GetAllInChildren<Particles>()) emitter->Stop();
  for (SoundSource* roar : object->GetAllInChildren<SoundSource>()) roar->Stop();
  // The object outlives its flames by six seconds and must not block anything meanwhile.
  if (auto* obstacle = object->Get<Collider>()) obstacle->Enable(false);
  object->Destroy(kEmberSeconds);
}
