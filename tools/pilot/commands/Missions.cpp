// Sets missions up, and cuts their long sailing and fighting short.
#include "../Pilot.h"
#include "missions/sea/Mission.h"
#include "sea/command/ShipControl.h"
#include "ships/Ship.h"
#include "ships/ShipRules.h"
#include "ships/ShipsManager.h"
#include "state/Player.h"
#include "state/cargo/CargoHold.h"
#include "state/factions/Party.h"
#include "state/fleet/Manifest.h"

namespace {

void SetMission(Pilot&, Words& words) {
  // A player already in the game keeps his state. Otherwise it must be set up first, because the
  // mission is generated for the area he is in.
  if (!Player::initialized) Player::Init();
  Player::tmpMission = std::make_shared<Mission>();
  Player::tmpMission->Generate(Player::area, words.Enum<eMission>());
}

/// With a sound hull the game would take her for afloat.
void SendDown(Ship& ship) {
  ship.manifest->hull = 0;
  ship.Sink();
}

// The player's own ships take a fatal hit from a pirate and so go through the game's handling of
// damage; all others have their hull emptied and are sunk directly.
void SinkParty(Pilot&, Words& words) {
  for (const Ref<Ship>& ship : ShipsManager::GetAllShipsOfParty(words.Enum<eParty>())) {
    // His own are lost as in a fight.
    Party::IsPlayer(ship->party) ? ship->HitHull(ShipRules::kFatalDamage, eParty::pirate1, false) : SendDown(*ship);
  }
}

/// Those who are neither the player's, nor his friends, nor have struck.
ShipsManager::Ships Foes() {
  // This is a copy, so striking entries out below leaves the manager's own list as it was.
  ShipsManager::Ships ships = ShipsManager::GetShips();
  std::erase_if(ships, [](const Ref<Ship>& ship) {
    return !ship || ship->party == eParty::player || ship->party == eParty::whiteFlag ||
           ship->party == Party::GetFriend(eParty::player);
  });
  // The commands built on this fail without an enemy, so a journey cannot go on in the belief that
  // it has dealt with one.
  if (ships.empty()) throw PilotFailure("there is no enemy");
  return ships;
}

void SinkFoes(Pilot&, Words&) {
  // The list is made once and lives until the loop ends, so it does not matter if ships leave the
  // manager's list while they sink.
  for (const Ref<Ship>& ship : Foes()) ship->Sink();
}

void SubdueFoes(Pilot&, Words&) {
  // The blow is as large as her whole crew: with 40 men aboard it is 40.
  for (const Ref<Ship>& ship : Foes()) ship->HitCrew(float(ship->manifest->GetCrew()), false, eParty::player);
}

void Outrun(Pilot&, Words&) {
  constexpr float kOutOfSight = 3000;
  for (const Ref<Ship>& ship : Foes()) ship->object->Move(kRight * kOutOfSight);
}

void Serve(Pilot&, Words& words) {
  if (!Player::initialized) Player::Init();
  Player::SetHomeParty(words.Enum<eParty>());
}

void Approach(Pilot&, Words& words) {
  const ShipsManager::Ships ships = ShipsManager::GetAllShipsOfParty(words.Enum<eParty>());
  if (ships.empty() || !ShipControl::GetShip()) throw PilotFailure("there is no such ship");
  // The distance is measured along the world's axis, not the other ship's side. At 100 metres from
  // a ship at x 500, the player's comes to x 400 with the same z, and keeps her heading.
  ShipControl::GetShip()->object->SetPosition(WithY(ships.front()->object->Position(), 0) - kRight * words.Float());
}

void Restow(Pilot&, Words& words) {
  if (!ShipControl::GetShip()) throw PilotFailure("the player has no ship");
  CargoHold& hold = *ShipControl::GetShip()->manifest->hold;
  const auto good = words.Enum<eCargo>();
  // SetHold sets the one good, so everything else must be cleared out first.
  hold.Clear();
  hold.SetHold(good, words.Int());
}

const bool kRegistered = Pilot::AddCommands({
    {"mission KIND", "makes a mission where the player is, for the next sea scene", SetMission},
    {"sink-all PARTY", "sinks the ships of a party", SinkParty},
    {"sink-foes", "sinks every enemy of the player", SinkFoes},
    {"subdue-foes", "cuts down the crew of every enemy of the player", SubdueFoes},
    {"outrun", "leaves every enemy of the player out of sight astern", Outrun},
    {"serve PARTY", "makes it the player's home nation", Serve},
    {"approach PARTY METRES", "puts the player's ship that far from a party's first ship", Approach},
    {"restow GOOD COUNT", "swaps whatever the player's ship has picked up for this", Restow},
});

}  // namespace
