// An attentive beginner, who fights with nothing but the keys that a player has. He looks up a few times a second,
// and never leads a shot, changes ammunition or repairs: what he can win is the measure of the game's difficulty.
#include "../Pilot.h"
#include "OwnShip.h"
#include "engine/input/Input.h"
#include "sea/command/ShipControl.h"
#include "sea/forts/Fort.h"
#include "sea/weapons/CannonBattery.h"
#include "ships/Ship.h"
#include "ships/ShipsManager.h"
#include "world/weather/Weather.h"

namespace {

// At 60 frames a second, a look every 0.3 s.
constexpr int kGlanceFrames = 18;
constexpr float kManGunsMetres = 200;
constexpr float kFireMetres = 110;
// Closer than this she is brought abeam; from further off she is approached at a slant.
constexpr float kBroadsideMetres = 80;
constexpr float kMortarMetres = 175;  // To the middle of a fort.
// Degrees.
constexpr float kOnCourse = 8;
// Fires while the enemy bears 80 to 100 degrees on either side.
constexpr float kOnTarget = 10;
constexpr float kApproachAngle = 20;
constexpr float kClearOfNoGo = 15;

// Throws once no ship of the player's is alive, so a helper that asks for the ship also ends a
// lost fight. The ship returned may herself be sunk while others live, which Engage has to test.
Ship& FightingShip() {
  if (std::ranges::none_of(ShipControl::GetShips(), [](const Ref<Ship>& ship) { return ship && ship->IsAlive(); }))
    throw PilotFailure("the player's last ship is lost");
  return OwnShip();
}

/// Degrees to starboard of her bow.
float Bearing(const Object& target) {
  // In the ship's own frame z points ahead and x to starboard: (10, 0, 10) gives 45 degrees, and
  // (-5, 0, 0) gives -90.
  const Vec3 place = FightingShip().object->ToLocal(target.Position());
  return std::atan2(place.x, place.z) * kRadToDeg;
}

float Range(const Object& target) { return Length(WithY(target.Position() - FightingShip().object->Position(), 0)); }

// Press and release are posted together, with no frame between. A key already held is left alone,
// because the release would let it go.
void Tap(Key key) {
  if (Input::IsHeld(key)) return;
  Input::PostKey(key, true);
  Input::PostKey(key, false);
}

// Posts only when a key's state has to change, so a steady helm adds no events. Between -8 and 8
// degrees both keys come up.
void PutHelm(float turn) {
  if (const bool port = turn < -kOnCourse; port != Input::IsHeld(Key::A)) Input::PostKey(Key::A, port);
  if (const bool starboard = turn > kOnCourse; starboard != Input::IsHeld(Key::D)) Input::PostKey(Key::D, starboard);
}

/// A course in the no-go zone is sailed close-hauled on the present tack.
void SteerBy(float turn) {
  const Ship& own = FightingShip();
  const float offWind = DeltaAngle(Weather::windAngle + 180, own.object->EulerAngles().y);
  const float closest = own.deadAngle + kClearOfNoGo;
  // With a dead angle of 30 the edge is at 45. At -60 off the wind a turn of 50 would end at -10,
  // inside the zone, so it becomes -45 + 60 = 15.
  PutHelm(std::abs(DeltaAngle(0, offWind + turn)) < closest ? Sign(offWind) * closest - offWind : turn);
}

// The helm is set at each glance, but at most one other key is tapped: each return leaves the next
// step for a later look.
void Engage(const Object& foe) {
  // Nothing else is done until FightingShip gives a living ship.
  if (!FightingShip().IsAlive()) return Tap(Key::Q);
  const float bearing = Bearing(foe);
  const float range = Range(foe);
  SteerBy(bearing - Sign(bearing) * (range < kBroadsideMetres ? 90 : kApproachAngle));

  const Ship& own = FightingShip();
  // Tells the steps of setting sail apart: S when only the front sails stand, W in any other state
  // short of full.
  if (own.sailState != eSailState::full) return Tap(own.sailState == eSailState::front ? Key::S : Key::W);
  if (range > kManGunsMetres) return;
  if (own.mode != eShipMode::guns) return Tap(Key::Space);
  const batteryDirection side = bearing > 0 ? batteryDirection::right : batteryDirection::left;
  if (ShipControl::GetBatteryDir() != side) return Tap(Key::X);
  // With the enemy at -85 degrees she is 5 off the beam, so the port battery fires if she is
  // within 110 m.
  if (range < kFireMetres && std::abs(std::abs(bearing) - 90) < kOnTarget) Tap(Key::Space);
}

void Bombard(const Object& fort) {
  const bool inReach = Range(fort) < kMortarMetres;
  // On the way there the wind is minded. Within reach the bow is turned straight at the fort, even
  // into the no-go zone.
  if (!inReach) return SteerBy(Bearing(fort));
  PutHelm(Bearing(fort));
  // Done only under full sail, so the taps end once the sails have changed.
  if (FightingShip().sailState == eSailState::full && !Input::IsHeld(Key::W)) {
    Tap(Key::W);
    Tap(Key::S);
  }
  Tap(Key::R);
}

// The loop that both commands share. The target is sought anew at each glance, and finding none
// means victory, even at the very start.
void FightWhile(Pilot& pilot, Words& words, const Object* (*findTarget)(), void (*fight)(const Object&)) {
  const int limit = words.Frames();
  int frames = 0;
  for (; const Object* target = findTarget(); frames += kGlanceFrames) {
    // Tested before each glance while a target remains, so a victory on the last frames still
    // counts.
    if (frames >= limit) throw PilotFailure("the fight is not won");
    fight(*target);
    pilot.RunFrames(kGlanceFrames);
  }
  // Lets go of the helm keys, which would otherwise stay held after the command.
  PutHelm(0);
  // Throws if the last ship went down together with the target, so that is no victory.
  const Ship& own = FightingShip();
  Log::Info("Won in {:.0f} s with {} ships, hull {:.2f} and {} round shot left", frames * Pilot::kFrameSeconds,
            ShipControl::GetShips().size(), std::min(own.HullCondition(true), own.HullCondition(false)),
            own.GetAmmo(eCargo::ball));
}

// Asks FightingShip first, so a fight with no ship left fails here and does not pass for won.
const Object* NearestEnemy() {
  const Ship* foe = ShipsManager::FindNearestShipEnemyParty(&FightingShip());
  return foe ? foe->object : nullptr;
}

// Null when the scene has no fort or it no longer exists, which ends the bombardment.
const Object* StandingFort() { return Fort::instance && Fort::instance->exist ? Fort::instance->object : nullptr; }

// Registers the commands when the program's static objects are initialised.
const bool kRegistered = Pilot::AddCommands({
    {"fight TIME", "steers and fires by the keys until no enemy is left",
     [](Pilot& pilot, Words& words) { FightWhile(pilot, words, NearestEnemy, Engage); }},
    {"bombard TIME", "sails up to the fort and shells it, by the keys, until it falls",
     [](Pilot& pilot, Words& words) { FightWhile(pilot, words, StandingFort, Bombard); }},
});

}  // namespace
