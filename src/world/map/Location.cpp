#include "world/map/Location.h"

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

void Location::ChangeTownParty(eParty) {
  // TODO
}

eCargo Location::GetExpensiveCargo() const {
  // TODO
  return eCargo(14);
}

eCargo Location::GetCheapCargo() const {
  // TODO
  return eCargo(14);
}

void Location::StartMission() {
  // TODO
}

void Location::StartMissionMulti(int) {
  // TODO
}
