#include "world/map/Map.h"

#include "state/Player.h"
#include "world/map/Location.h"

COMPONENT(Map);

void Map::InitLocations() {
  // TODO
}

void Map::UpdateAfterAddedExtraBaseReward() {
  // TODO
}

Location* Map::GetLocation(int area) {
  for (Location* place : locations) {
    if (place && place->In(area)) return place;
  }
  return nullptr;
}

std::string Map::GetLocationName(int area) {
  Location* place = GetLocation(area);
  return place ? place->GetName() : "";
}

int Map::GetDistanceInMiles(int a1, int a2) {
  // TODO: allow for the zoom.
  constexpr float kMilesPerUnit = 50.6f;
  const Location* from = GetLocation(a1);
  const Location* to = GetLocation(a2);
  if (!from || !to) return 0;
  return TruncateToInt(Distance(Vec2(from->object->Position()), Vec2(to->object->Position())) * kMilesPerUnit);
}

std::vector<int> Map::GetFreeMissionLocationAround(int, int) {
  // TODO
  return {};
}

std::vector<int> Map::GetFreeMissionLocationBetween(int area1, int area2, int exclude) {
  const Location* from = GetLocation(area1);
  const Location* to = GetLocation(area2);
  if (!from || !to) return {};
  const Vec2 start = from->object->Position();
  const Vec2 middle = Lerp(start, Vec2(to->object->Position()), 0.5f);
  std::vector<int> spots;
  for (const Location* spot : locations) {
    // TODO: only spots in the unlocked sections.
    if (spot->type != eLoc::mission || spot->In(exclude) || Player::HasMissionInArea(spot->area)) continue;
    if (Distance(Vec2(spot->object->Position()), middle) < Distance(start, middle)) spots.push_back(spot->area);
  }
  return spots;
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
