// The floating cargo that a sunk ship leaves. It is a ship itself, under the white flag, so it is boarded like one.
#include "engine/physics/Physics.h"
#include "harbour/boarding/Ship_UI_Abordage.h"
#include "sea/camera/CameraMovement.h"
#include "ships/Ship.h"
#include "ships/ShipRules.h"
#include "ships/eAI.h"
#include "state/fleet/Manifest.h"
#include "state/fleet/ShipData.h"
#include "state/fleet/eShipType.h"
#include "world/weather/Weather.h"

namespace {

constexpr int kLargestHold = 1000;
/// Lets the player leave something of his own in it.
constexpr int kSpareRoom = 500;
constexpr float kAfloatSeconds = 300;
constexpr float kAfloatInStormSeconds = 60;

constexpr float kClearance = 4;  // metres
constexpr float kSweepFrom = 300;
constexpr float kSearchStep = 5;
constexpr int kMostSearchSteps = 1000;

// The boarding screen may not exist or may be closed; she counts as boarded only while it is
// active and she is one of its ships.
bool IsBeingBoarded(const Ship& ship) {
  const Ship_UI_Abordage* boarding = Ship_UI_Abordage::instance;
  return boarding && boarding->abordageScreen && boarding->abordageScreen->IsActive() && boarding->IsAShip(&ship);
}

Ref<Ship> SetCargoAfloat(Vec3 pos, int holdSize) {
  const ManifestPtr papers = Manifest::NewShip(ShipData::GetIDByType(eShipType::cargo));
  papers->SpawnShip(pos, Random::Range(0.0f, 360.0f));
  Ship& cargo = *papers->ship;
  cargo.party = eParty::whiteFlag;
  cargo.object->Send("SetBehaviour", eAI::stay);

  CargoHold& hold = *papers->hold;
  hold.Init(holdSize);
  hold.FillFloatingCargo();
  // `holdSize` bounds the filling, then the hold is resized to its contents: a load weighing 320
  // gets a hold of 820.
  hold.SetSize(hold.GetTotalWeight() + kSpareRoom);
  cargo.DelayedDestroyCargo();
  return &cargo;
}

}  // namespace

Task Ship::CreateCargo(Vec3 pos, float delay) {
  if (dontCreateCargo) co_return;
  // Set before the wait, so a second call during the delay makes no second cargo.
  dontCreateCargo = true;
  // Floating cargo leaves none of its own, which would otherwise go on without end.
  if (ShipData::IsCargo(manifest->typeID)) co_return;

  // A hold of 3000 halves to 1500 and is capped at 1000. It is read before the wait, after which
  // only locals and static functions are used.
  const int holdSize = std::min(manifest->hold->GetSize() / 2, kLargestHold);
  // The floating origin may shift during the delay. With x at 120 and an offset of 100, 20 is
  // kept; if the offset is 50 afterwards, the cargo appears at 70.
  const Vec3 worldPos = pos - CameraMovement::worldOffset;
  co_await Seconds(delay);
  const Vec3 spot = FindFreePointForCargo(worldPos + CameraMovement::worldOffset);
  const Ref<Ship> cargo = SetCargoAfloat(spot, holdSize);
  ShipRules::TellOfCargo(spot, "tMsgCargoAfloat", [cargo] { return bool(cargo); });
}

Vec3 Ship::FindFreePointForCargo(Vec3 pos) {
  const LayerMask obstacles = LayerMask::All().Without(Layers::Mask("MUI") | Layers::Mask("Water"));
  for (int step = 0; step < kMostSearchSteps; ++step) {
    // Sweeps a sphere of radius 4 down from 300 to a centre height of 4, where it just reaches sea
    // level. Each hit moves the point 5 metres along x; after 1000 hits the last point is taken
    // untested.
    if (!Physics::SphereCast({WithY(pos, kSweepFrom), -kUp}, kClearance, kSweepFrom - kClearance, obstacles)) break;
    pos.x += kSearchStep;
  }
  return WithY(pos, 0);
}

Task Ship::DestroyCargoYielded() {
  // The weather is looked at once, when the countdown starts; a later storm does not shorten it.
  co_await Seconds(Weather::storm ? kAfloatInStormSeconds : kAfloatSeconds);
  while (IsBeingBoarded(*this)) co_await NextFrame();
  // Comes before Remove, as it needs her position.
  ShipRules::TellOfCargo(object->Position(), "tMsgCargoGone");
  Remove();
}
