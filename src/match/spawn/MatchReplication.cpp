/*
 * Gathers the match's ships into lists and lets ShipLists turn them into text for the network, and
 * passes arriving text on to it. Positions and events go out for the local player's party or for
 * the computer's, and cover only ships that are not copies here. What there is to tell about
 * copies goes out by itself through ClientDamage, gathered over all parties.
 */
#include "match/spawn/PlayerMulti.h"
#include "ships/Ship.h"
#include "ships/network/ShipLists.h"
#include "state/Player.h"

namespace {

void AddThose(PlayerMulti::Ships& list, const PlayerMulti::Ships& ships, bool copies) {
  for (Ship* ship : ships) {
    if (ship && ship->IsMultiplayerClient() == copies) list.push_back(ship);
  }
}

PlayerMulti::Ships SailedHere(const PlayerMulti::Ships& ships) {
  PlayerMulti::Ships own;
  AddThose(own, ships, false);
  return own;
}

}  // namespace

void PlayerMulti::Enlist(Ship& ship) { (*partyShips)[ship.party].arr.push_back(&ship); }

// With ai set, the party passed in is ignored and aiParty's list is given. Outside a match the
// caller gets an empty list, so loops over it need no check.
const PlayerMulti::Ships& PlayerMulti::GetShips(eParty party, bool ai) {
  static const Ships none;
  return partyShips ? (*partyShips)[ai ? aiParty : party].arr : none;
}

std::string PlayerMulti::GetPacketPositions(bool ai) {
  return ShipLists::Positions(SailedHere(GetShips(Player::party, ai)));
}

std::string PlayerMulti::GetPacketEvents(bool ai) { return ShipLists::Events(SailedHere(GetShips(Player::party, ai))); }

std::string PlayerMulti::GetPacketEventsForClient() {
  if (!partyShips) return "";
  Ships copies;
  for (const auto& [party, ships] : *partyShips) AddThose(copies, ships.arr, true);
  return ShipLists::ClientDamage(copies);
}

void PlayerMulti::SetPacketPosition(eParty party, int timeStamp, bool ai, std::string_view data) {
  ShipLists::ReadPositions(party, ai, GetShips(party, ai), timeStamp, data);
}

void PlayerMulti::SetPacketEvents(eParty party, bool ai, std::string_view data, bool fireOnlyRemoveAmmo) {
  ShipLists::ReadEvents(party, ai, GetShips(party, ai), data, fireOnlyRemoveAmmo);
}

void PlayerMulti::SetPacketEventsForClient(eParty fromParty, std::string_view data) {
  if (partyShips) ShipLists::ReadClientDamage(fromParty, data);
}
