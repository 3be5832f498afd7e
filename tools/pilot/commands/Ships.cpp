// Puts ships on the water and does to them what would take a long fight. A ship is known by the name it was given,
// the player's as "own", and the nearest of his enemies as "foe", a name that she then keeps.
#include "../Pilot.h"
#include "OwnShip.h"
#include "sea/command/ShipControl.h"
#include "sea/weapons/CannonBall.h"
#include "ships/Ship.h"
#include "ships/ShipsManager.h"
#include "ships/eAI.h"
#include "state/Player.h"
#include "state/fleet/Manifest.h"
#include "world/weather/Weather.h"

// These are the words a script may use for a gauge: ExpectGauge parses one by its name and hands
// it to Read, so a new entry needs a case there or it falls into the default and reads as the
// hull.
ENUM(ShipGauge, rudder, offWind, sails, crew, hull);

namespace {

// Turns the next word into a ship for the other commands here. It returns a ship or throws, so
// callers need no null check.
Ship& NamedShip(Words& words) {
  const std::string name = words.Text();
  if (name == "own") return OwnShip();
  // The search runs only while nothing is called "foe", so a later command reaches the same ship
  // even if another enemy has come nearer. With no enemy about, the lookup below finds nothing and
  // throws.
  if (name == "foe" && !Scene::Find(name)) {
    if (Ship* foe = ShipsManager::FindNearestShipEnemyParty(&OwnShip())) foe->object->name = name;
  }
  const Object* found = Scene::Find(name);
  if (!found || !found->Get<Ship>()) throw PilotFailure("there is no ship called " + name);
  return *found->Get<Ship>();
}

// Words are consumed strictly in the order of the usage line. X and Z go into locals first,
// because C++ does not fix the order in which the arguments of one call are evaluated, and the yaw
// is read within the call.
void Launch(Pilot&, Words& words) {
  if (!Player::initialized) Player::Init();
  const std::string name = words.Text();
  const ManifestPtr papers = Manifest::NewShip(words.Int());
  const eParty party = words.Enum<eParty>();
  const float x = words.Float();
  const float z = words.Float();
  papers->SpawnShip({x, 0, z}, words.Float());
  // The ship exists only once SpawnShip has run, so party, name and behaviour are set afterwards.
  papers->ship->party = party;
  papers->ship->object->name = name;
  papers->ship->object->Send("SetBehaviour", words.AtEnd() ? eAI::stay : words.Enum<eAI>());
}

// Both ships end up parallel. Metres count along the right of the ship that stays put, so 50 is to
// starboard of her and -50 to port. The two commands below differ only in which ship is moved.
void LayAbeam(Object& ship, const Object& of, float metres) {
  ship.SetPosition(of.Position() + of.Right() * metres);
  ship.SetRotation(of.Rotation());
}

void LayAlongside(Pilot&, Words& words) {
  const Ship& ship = NamedShip(words);
  LayAbeam(*OwnShip().object, *ship.object, words.Float());
}

void BringAbeam(Pilot&, Words& words) {
  const Ship& ship = NamedShip(words);
  LayAbeam(*ship.object, *OwnShip().object, words.Float());
}

void FireBattery(Pilot&, Words& words) {
  Ship& ship = NamedShip(words);
  const auto side = words.Enum<batteryDirection>();
  if (!words.AtEnd()) ship.SetAmmo(side, words.Enum<eCargo>());
  // With the delay at zero no reloading time is left when Fire is called on the next line.
  ship.GetBattery(side)->delay = 0;
  ship.Fire(side);
}

void Damage(Pilot&, Words& words) {
  Ship& ship = NamedShip(words);
  const auto kind = words.Enum<hpType>();
  // The place of the hit is shared static state, not an argument, so it must be set before Hit. It
  // is taken in the ship's own frame and therefore stays on her starboard side whatever her
  // heading.
  CannonBall::hitPos = ship.object->ToWorld(kRight);
  ship.Hit(words.Float(), kind, Player::party);
}

void SetCrew(Pilot&, Words& words) {
  const Ship& ship = NamedShip(words);
  ship.manifest->SetCrew(words.Int());
}

void TurnOffWind(Pilot&, Words& words) {
  Ship& ship = NamedShip(words);
  // Read measures offWind from the same windAngle + 180, so both must change together. With a
  // windAngle of 30 the wind's eye is at 210, and 45 degrees off it gives a yaw of 255.
  ship.object->SetEulerAngles({0, Weather::windAngle + 180 + words.Float(), 0});
}

float Read(const Ship& ship, ShipGauge gauge) {
  switch (gauge) {
    case ShipGauge::rudder: return ship.stern;
    case ShipGauge::offWind: return DeltaAngle(Weather::windAngle + 180, ship.object->EulerAngles().y);
    case ShipGauge::sails: return ship.SailCondition();
    case ShipGauge::crew: return ship.CrewCondition();
    // The hull is as good as its worse side: conditions of 0.4 and 0.9 read as 0.4, so damage to a
    // single side shows.
    default: return std::min(ship.HullCondition(true), ship.HullCondition(false));
  }
}

void ExpectGauge(Pilot&, Words& words) {
  const Ship& ship = NamedShip(words);
  const float value = Read(ship, words.Enum<ShipGauge>());
  const float least = words.Float();
  // Both limits are inclusive. If the value is below the least, the last word is never read, which
  // does no harm as the command fails anyway.
  if (value < least || value > words.Float()) throw PilotFailure(fmt::format("it is {}", value));
}

void ExpectParty(Pilot&, Words& words) {
  const eParty party = NamedShip(words).party;
  if (party != words.Enum<eParty>()) throw PilotFailure("it is " + EnumName(party));
}

// The constant exists for its initialiser, which registers the commands while the program sets up
// its globals.
const bool kRegistered = Pilot::AddCommands({
    {"ship NAME TYPE PARTY X Z YAW [AI]", "launches a ship", Launch},
    {"alongside SHIP METRES", "lays the player's ship that far off her starboard beam", LayAlongside},
    {"abeam SHIP METRES", "lays her that far off the player's starboard beam", BringAbeam},
    {"off-wind SHIP DEGREES", "turns her bow that far to starboard of the wind's eye", TurnOffWind},
    {"expect-ship SHIP GAUGE LEAST MOST", "rudder or offWind in degrees; sails, crew or hull from 0 to 1", ExpectGauge},
    {"expect-flag SHIP PARTY", "fails unless she is that party's", ExpectParty},
    {"salvo SHIP SIDE [SHOT]", "fires one of her batteries, loaded or not", FireBattery},
    {"crew SHIP HANDS", "sets her crew without a blow; 0 makes her a ghost ship", SetCrew},
    {"damage SHIP KIND AMOUNT", "hits her starboard side in the player's name", Damage},
});

}  // namespace
