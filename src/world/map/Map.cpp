#include "world/map/Map.h"

COMPONENT(Map);

void Map::InitLocations() {
  // TODO
}

void Map::UpdateAfterAddedExtraBaseReward() {
  // TODO
}

Location* Map::GetLocation(int) {
  // TODO
  return nullptr;
}

std::string Map::GetLocationName(int) {
  // TODO
  return {};
}

int Map::GetDistanceInMiles(int, int) {
  // TODO
  return {};
}

std::vector<int> Map::GetFreeMissionLocationAround(int, int) {
  // TODO
  return {};
}

std::vector<int> Map::GetFreeMissionLocationBetween(int, int, int) {
  // TODO
  return {};
}

bool Map::IsValidTreasureIsland(int, int) {
  // TODO
  return false;
}

std::optional<PairTownTreasureIsland> Map::SelectRandomTreasureIsland(int) {
  // TODO
  return {};
}

void Map::RememberRandomTreasureIslandBeforeEnterIsland() {
  // TODO
}

void Map::StartMulti() {
  // TODO
}

void Map::BackFromMulti(eBackFromMulti) {
  // TODO
}
