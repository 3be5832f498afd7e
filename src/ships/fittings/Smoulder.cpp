/*
 * Sets the smoke of a damaged ship each frame from her hull condition and the wind, and stops it
 * once she is no longer alive. In base or town the whole object is removed.
 */
#include "ships/fittings/Smoulder.h"

#include "engine/render/Particles.h"
#include "ships/Ship.h"
#include "state/Player.h"
#include "world/weather/Weather.h"

COMPONENT(Smoulder);

namespace {

constexpr float kSmokesBelowCondition = 0.5f;
constexpr float kMostPuffsPerSecond = 5;
constexpr float kDriftMetresPerSecond = 2.5f;

}  // namespace

void Smoulder::Start() {
  ship = object->GetInParents<Ship>();
  smoke = object->Get<Particles>();
  if (Player::IsInBaseOrTown()) object->Destroy();
}

void Smoulder::LateUpdate() {
  if (!ship || !ship->manifest) return;
  const float condition = std::min(ship->HullCondition(true), ship->HullCondition(false));
  // The worse of the two conditions counts: 0.25 gives half the full rate, 2.5 puffs.
  smoke->rate = ship->IsAlive() ? kMostPuffsPerSecond * InverseLerp(kSmokesBelowCondition, 0, condition) : 0;
  smoke->wind = Weather::windDir * kDriftMetresPerSecond;
  if (const std::optional<Vec3> moved = jump.Track(object->Position())) smoke->Shift(*moved);
}
