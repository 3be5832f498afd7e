/*
 * Answers questions of place and distance for the map, for jobs and for treasure hunts. Nearly all
 * of it rests on two helpers: AreasWhere gathers the areas that pass a test, and Nearest finds the
 * closest place within a limit. Distances are taken between chart positions and turned into miles
 * by mileMul. The fleet's own position is the chart position of Player::area corrected by the open
 * world's offset. Job towns depend on the day and not on chance, while a treasure island's port
 * may be drawn at random.
 */
#include <limits>

#include "state/Areas.h"
#include "state/Player.h"
#include "state/factions/Party.h"
#include "ui/scroll/MUI_Scroll.h"
#include "world/chart/ChartProjection.h"
#include "world/map/Location.h"
#include "world/map/Map.h"
#include "world/openworld/OpenWorldGenerator.h"

namespace {

using Places = std::vector<Ref<Location>>;
using PlaceTest = std::function<bool(const Location&)>;

constexpr float kAnyDistance = std::numeric_limits<float>::max();
constexpr int kNearJobMiles = 500;
/// A map found at sea never points at an island as near as this.
constexpr float kLeastTreasureMiles = 50;

/// The run to this far atoll always has its two spots, wherever the straight line goes.
constexpr int kFarAtoll = 1003;
// The run counts in both directions; the caller tests each order of the two areas.
constexpr std::array kPortsOfAtollRun{138, 139, 140, Map::areaPuertoMalditos};
constexpr std::array kSpotsOfAtollRun{420, 421};

bool Any(const Location&) { return true; }

bool IsOpenSpot(const Location& place) { return place.type == eLoc::mission && place.IsPresent(); }

bool IsAtollRun(int from, int to) { return from == kFarAtoll && std::ranges::count(kPortsOfAtollRun, to) > 0; }

// Skips empty slots and keeps the order of Map::locations, on which TownOfTheDay depends.
std::vector<int> AreasWhere(const PlaceTest& suits) {
  std::vector<int> areas;
  for (const Location* place : Map::locations) {
    if (place && suits(*place)) areas.push_back(place->area);
  }
  return areas;
}

// The limit shrinks with each find: within 500 miles, places at 300, 400 and 200 give the first,
// skip the second and end with the third. A place exactly at the limit is left out, and of two
// equally near the earlier stays. Returns null if nothing suits.
Location* Nearest(const Places& places, Vec2 point, float withinMiles, const PlaceTest& suits) {
  Location* nearest = nullptr;
  for (Location* place : places) {
    const float miles = Map::GetDistanceInMilesFlt(place, point);
    // An empty slot measures 0 miles and would beat every real place, so it has to be dropped
    // here.
    if (!place || miles >= withinMiles || !suits(*place)) continue;
    nearest = place;
    withinMiles = miles;
  }
  return nearest;
}

Location* WithArea(const Places& places, int area) {
  for (Location* place : places) {
    if (place && place->In(area)) return place;
  }
  return nullptr;
}

// The conditions shared by all job towns; `suits` adds what one kind of job asks for. Premium
// towns take part only if the player has them.
std::vector<int> JobTownsWhere(int exceptArea, const PlaceTest& suits) {
  return AreasWhere([&](const Location& place) {
    return place.type == eLoc::town && place.IsPresent() && !place.In(exceptArea) && !place.hiddenTown &&
           (!place.premium || Player::special.HasPremiumTowns()) && suits(place);
  });
}

int TownOfTheDay(const std::vector<int>& towns) {
  // Day 17 with 5 towns picks index 2. The answer holds all day as long as the list does not
  // change; without towns it is -1.
  return towns.empty() ? -1 : towns[size_t(Player::day) % towns.size()];
}

}  // namespace

Location* Map::GetLocation(int area) { return WithArea(locations, area); }

std::string Map::GetLocationName(int area) {
  Location* place = GetLocation(area);
  return place ? place->GetName() : "";
}

float Map::GetScrollScale() { return instance ? instance->scroll->object->LocalScale().x : 1; }

// Position relative to New Orleans, in chart units. Zero also stands for a missing place, so it
// does not prove that the place is New Orleans.
Vec3 Map::GetLocationPos(const Location* place) {
  const Location* origin = GetLocation(ChartProjection::kNewOrleans.area);
  return place && origin ? Vec3(place->ChartPos() - origin->ChartPos(), 0) : kZero;
}

int Map::GetDistanceInMiles(const Location* from, const Location* to) {
  return TruncateToInt(GetDistanceInMilesFlt(from, to));
}

// A missing place gives 0, not a large distance. Whoever compares the result with a limit must
// check for null beforehand, as IsValidTreasureIsland does.
float Map::GetDistanceInMilesFlt(const Location* from, const Location* to) {
  return to ? GetDistanceInMilesFlt(from, to->ChartPos()) : 0;
}

float Map::GetDistanceInMilesFlt(const Location* from, Vec2 point) {
  return from ? Distance(from->ChartPos(), point) * ChartProjection::mileMul : 0;
}

// The offset is subtracted, so it runs against the fleet's movement on the chart. Without a known
// area the count starts at the chart's origin.
Vec2 Map::PlayerChartPos() {
  const Location* start = GetLocation(Player::area);
  return (start ? start->ChartPos() : Vec2()) - Vec2(OpenWorldGenerator::GetPlayerMapOffset());
}

float Map::GetPlayerLatitude() { return ChartProjection::ToLatitude(PlayerChartPos().y); }

Vec2 Map::OntoSheet(Vec2 point, float margin) {
  using namespace ChartProjection;
  return {Clamp(point.x, kSheetMin.x + margin, kSheetMax.x - margin),
          Clamp(point.y, kSheetMin.y + margin, kSheetMax.y - margin)};
}

// Aims 20 miles inside the edge instead of at the edge itself. A fleet 5 miles beyond the right
// edge is led 25 miles to the left. Within the margin `way` is zero. The chart's y becomes the
// world's z.
Vec3 Map::WayBackOntoChart() {
  constexpr float kMargin = 20 / ChartProjection::mileMul;
  const Vec2 way = OntoSheet(PlayerChartPos(), kMargin) - PlayerChartPos();
  return Normalize(Vec3(way.x, 0, way.y));
}

Location* Map::FindNearestLocationToPlayerPosition(float rangeInMiles) {
  return Nearest(locations, PlayerChartPos(), rangeInMiles, Any);
}

// Towns and the player's own bases qualify, but only if they are charted, present and within reach
// of automatic sailing.
Location* Map::FindNearestAvailableTownOrBaseToPlayerPosition() {
  return Nearest(locations, PlayerChartPos(), kAnyDistance, [](const Location& place) {
    const bool open = place.type == eLoc::isBase ? Player::IsOwnBase(place.area) : place.type == eLoc::town;
    return open && place.IsCharted() && place.IsPresent() && Player::CanAutoSailTo(place.area, place.party);
  });
}

std::vector<int> Map::GetMissionLocationAround(int area, int dist) {
  const Location* centre = GetLocation(area);
  return AreasWhere([&](const Location& spot) { return IsOpenSpot(spot) && GetDistanceInMiles(centre, &spot) < dist; });
}

std::vector<int> Map::GetFreeMissionLocationAround(int area, int dist) {
  std::vector<int> spots = GetMissionLocationAround(area, dist);
  std::erase_if(spots, Player::HasMissionInArea);
  return spots;
}

// Searches the circle that has the line between the two places as its diameter. For ports 300
// miles apart, a spot must lie less than 150 miles from the middle. An unknown end gives an empty
// list.
std::vector<int> Map::GetFreeMissionLocationBetween(int area1, int area2, int exclude) {
  const Location* from = GetLocation(area1);
  const Location* to = GetLocation(area2);
  if (!from || !to) return {};
  const Vec2 middle = (from->ChartPos() + to->ChartPos()) / 2.0f;
  const float radius = Distance(from->ChartPos(), to->ChartPos()) / 2;
  std::vector<int> spots =
      AreasWhere([&](const Location& spot) { return IsOpenSpot(spot) && Distance(spot.ChartPos(), middle) < radius; });
  if (IsAtollRun(area1, area2) || IsAtollRun(area2, area1)) {
    for (const int spot : kSpotsOfAtollRun) spots.push_back(spot);
  }
  // Comes after the atoll's spots are added, so they too are dropped when excluded or already in
  // use.
  std::erase_if(spots, [&](int spot) { return spot == exclude || Player::HasMissionInArea(spot); });
  return spots;
}

// Prefers towns less than 500 miles away, but takes one from the whole list rather than none.
// Unlike the two job searches below, it does not answer -1: without a town it logs an error and
// returns Maracaibo.
int Map::GetJobTown(int area) {
  const std::vector<int> towns =
      JobTownsWhere(area, [](const Location& town) { return Player::CanSailTo(town.area, town.party); });
  if (towns.empty()) {
    Log::Error("Town not found!!!!");
    return Areas::kMaracaibo;
  }
  std::vector<int> nearTowns = towns;
  std::erase_if(nearTowns, [](int town) { return GetDistanceInMiles(Player::area, town) >= kNearJobMiles; });
  return TownOfTheDay(nearTowns.empty() ? towns : nearTowns);
}

int Map::GetJobAttackTown(int area) {
  return TownOfTheDay(JobTownsWhere(
      area, [](const Location& town) { return Party::IsNation(town.party) && town.party != Player::homeParty; }));
}

int Map::GetJobProtectTown(int area) {
  return TownOfTheDay(JobTownsWhere(area, [](const Location& town) { return town.party == Player::homeParty; }));
}

void Map::PrintFreeTowns() {
  std::vector<int> unused;
  // Stops at the first number that is not a charted town, so the numbers are taken to run without
  // a gap.
  for (int area = Areas::kFirstTown; Areas::IsChartedTown(area); ++area) {
    if (!GetLocation(area)) unused.push_back(area);
  }
  Log::Info("free towns {}", unused.size());
  for (const int area : unused) Log::Info("{}", area);
}

Location* Map::FindTreasureIslandById(int id) { return WithArea(treasureIslands, id); }

bool Map::IsValidTreasureIsland(int islandId, int townId) {
  const Location* island = FindTreasureIslandById(islandId);
  const Location* town = GetLocation(townId);
  // The greatest distance itself is accepted here, while the search through Nearest leaves it out.
  return island && town && GetDistanceInMilesFlt(island, town) <= maxTreasureIslandDistToTown;
}

// Tries nearTown first if it is an open port, otherwise a random one. A port without a suitable
// island is struck off, so the next round falls back on chance and the loop ends when the list
// runs out. Before the locations are loaded, the remembered pair is returned.
std::optional<PairTownTreasureIsland> Map::SelectRandomTreasureIsland(int nearTown) {
  if (locations.empty()) return rememberTreasureIsland;
  std::vector<int> ports = AreasWhere([](const Location& place) {
    return place.IsPort() && place.IsPresent() && Player::CanSailTo(place.area, place.party);
  });
  // A map found at sea has no town to start from, which callers show by a negative nearTown.
  const bool foundAtSea = nearTown < 0 && Player::openWorld;
  const Vec2 fleet = PlayerChartPos();
  const auto isFarEnough = [&](const Location& island) {
    return !foundAtSea || GetDistanceInMilesFlt(&island, fleet) >= kLeastTreasureMiles;
  };

  while (!ports.empty()) {
    auto port = std::ranges::find(ports, nearTown);
    if (port == ports.end()) port = ports.begin() + Random::Range(0, int(ports.size()));
    const Vec2 portPos = GetLocation(*port)->ChartPos();
    if (const Location* island = Nearest(treasureIslands, portPos, maxTreasureIslandDistToTown, isFarEnough)) {
      return PairTownTreasureIsland{*port, island->area};
    }
    ports.erase(port);
  }
  return std::nullopt;
}

// Has no limit of distance and does not ask whether the town is open to the player. Only an
// unknown town or a lack of islands gives nothing.
std::optional<PairTownTreasureIsland> Map::SelectClosestTreasureIsland(int nearTown) {
  const Location* town = GetLocation(nearTown);
  const Location* island = town ? Nearest(treasureIslands, town->ChartPos(), kAnyDistance, Any) : nullptr;
  if (!island) return std::nullopt;
  return PairTownTreasureIsland{nearTown, island->area};
}

float Map::GetPlayerDistanceInMilesToTreasureIsland(int tiId) {
  // An unknown island gives 0 miles, the same as standing on it.
  return GetDistanceInMilesFlt(FindTreasureIslandById(tiId), PlayerChartPos());
}
