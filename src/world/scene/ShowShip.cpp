/*
 * Spawns a ship through the fleet's manifest, then takes away her captain, her place in the
 * manager and her own updates, and moves her by hand: this object advances along her course and
 * she is then set down on its position.
 */
#include "world/scene/ShowShip.h"

#include "engine/physics/Body.h"
#include "ships/Ship.h"
#include "ships/ShipsManager.h"
#include "ships/ai/ShipAI.h"
#include "state/fleet/Manifest.h"
#include "state/fleet/ShipData.h"
#include "world/weather/Weather.h"

COMPONENT(ShowShip, FIELDS(typeID, paint, flag, heading, windOnQuarter, speed));

namespace {

constexpr float kHeelDegrees = 4, kRollDegrees = 1.6f, kPitchDegrees = 0.9f;
constexpr float kRollRate = 0.7f, kPitchRate = 0.95f;  // Radians a second.

}  // namespace

Task ShowShip::Launch() {
  if (!ShipData::IsReady()) ShipData::Initiate();
  Weather::SetWindDirection(Euler(0, heading + windOnQuarter, 0) * -kForward);
  const auto papers = Manifest::NewShip(typeID);
  papers->color = paint;
  papers->SpawnShip(object->Position(), heading);
  ship = papers->ship;
  ship->party = flag;
  ship->object->Require<ShipAI>().Enable(false);

  co_await Frames(2);  // she mounts her guns
  ship->Enable(false);
  ShipsManager::Remove(ship);
  ship->rb->velocity = kZero;
  ship->sailFold.fill(1);
  ship->currentSpeed = speed;
}

void ShowShip::Update() {
  // Launch switches her off after two frames; until then she still runs herself, and this must not
  // move her.
  if (!ship || ship->IsEnabled()) return;
  object->Move(ship->object->Forward() * speed * Time::Delta());
  ship->object->SetPosition(object->Position());
  // With windOnQuarter at 35 the sign is 1, so she swings between -5.6 and -2.4 degrees about a
  // heel of -4.
  const float roll = kRollDegrees * std::sin(kRollRate * Time::Now()) - Sign(windOnQuarter) * kHeelDegrees;
  ship->hull->SetLocalEuler({kPitchDegrees * std::sin(kPitchRate * Time::Now()), 0, roll});
}
