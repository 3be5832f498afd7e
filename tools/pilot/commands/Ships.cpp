// Puts ships on the water and does to them what would take a long fight. A ship is known by the name it was given.
#include "../Pilot.h"
#include "sea/command/ShipControl.h"
#include "sea/weapons/CannonBall.h"
#include "ships/Ship.h"
#include "ships/eAI.h"
#include "state/Player.h"
#include "state/fleet/Manifest.h"

namespace {

Ship& NamedShip(Words& words) {
  const std::string name = words.Text();
  const Object* found = Scene::Find(name);
  if (!found || !found->Get<Ship>()) throw PilotFailure("there is no ship called " + name);
  return *found->Get<Ship>();
}

void Launch(Pilot&, Words& words) {
  if (!Player::initialized) Player::Init();
  const std::string name = words.Text();
  const ManifestPtr papers = Manifest::NewShip(words.Int());
  const eParty party = words.Enum<eParty>();
  const float x = words.Float();
  const float z = words.Float();
  papers->SpawnShip({x, 0, z}, words.Float());
  papers->ship->party = party;
  papers->ship->object->name = name;
  papers->ship->object->Send("SetBehaviour", words.AtEnd() ? eAI::stay : words.Enum<eAI>());
}

void LayAlongside(Pilot&, Words& words) {
  const Object& ship = *NamedShip(words).object;
  Ship* own = ShipControl::GetShip();
  if (!own) throw PilotFailure("the player has no ship");
  own->object->SetPosition(ship.Position() + ship.Right() * words.Float());
  own->object->SetRotation(ship.Rotation());
}

void FireBattery(Pilot&, Words& words) {
  Ship& ship = NamedShip(words);
  const auto side = words.Enum<batteryDirection>();
  if (!words.AtEnd()) ship.SetAmmo(side, words.Enum<eCargo>());
  ship.GetBattery(side)->delay = 0;
  ship.Fire(side);
}

void Damage(Pilot&, Words& words) {
  Ship& ship = NamedShip(words);
  const auto kind = words.Enum<hpType>();
  CannonBall::hitPos = ship.object->ToWorld(kRight);
  ship.Hit(words.Float(), kind, eParty::player);
}

const bool kRegistered = Pilot::AddCommands({
    {"ship NAME TYPE PARTY X Z YAW [AI]", "launches a ship", Launch},
    {"alongside SHIP METRES", "lays the player's ship that far off her starboard beam", LayAlongside},
    {"salvo SHIP SIDE [SHOT]", "fires one of her batteries, loaded or not", FireBattery},
    {"damage SHIP KIND AMOUNT", "hits her starboard side in the player's name", Damage},
});

}  // namespace
