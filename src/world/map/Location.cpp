#include "world/map/Location.h"

#include "state/Player.h"
#include "state/cargo/Cargo.h"

COMPONENT(Location);

bool Location::IsVisible() const {
  // TODO
  return false;
}

std::string Location::GetName() {
  // TODO
  return lName;
}

eParty Location::GetParty() const {
  // TODO
  return party;
}

void Location::ChangeTownParty(eParty p) {
  originalParty = p;
  party = Player::IsTownConquered(area) ? eParty::player : p;
}

eCargo Location::GetExpensiveCargo() const {
  if (In(Player::area)) return Player::expensiveCargo;
  const int turn = area + Player::day;
  if (turn % 2 != 0) return eCargo::num;
  return eCargo(Cargo::firstPriceChangeCargo + turn / (area % 4 + 2) % Cargo::numPriceChangeCargo);
}

eCargo Location::GetCheapCargo() const {
  if (In(Player::area)) return Player::cheapCargo;
  const int turn = Player::day + 3 * area;
  const auto good = eCargo(Cargo::firstPriceChangeCargo + turn / 2 % Cargo::numPriceChangeCargo);
  return turn % 2 == 0 || good == Cargo::GetEventExpensiveCargo() ? eCargo::num : good;
}

void Location::StartMission() {
  // TODO
}

void Location::StartMissionMulti(int) {
  // TODO
}
