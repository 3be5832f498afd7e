// Proves that the table of places suits the coasts, and the rules that hand out missions and treasure maps.
#include "Checks.h"
#include "harness/Ocean.h"
#include "state/Areas.h"
#include "world/chart/ChartProjection.h"
#include "world/chart/PlaceTable.h"
#include "world/map/Map.h"
#include "world/map/MapIcons.h"

namespace {

using Places = std::vector<PlaceRow>;

// In miles.
constexpr float kBesideWater = 4, kMissionRange = 160, kDockingRange = 10, kPinTolerance = 0.1f;
constexpr int kLeastSpotsInRange = 3;

// Turns the reach from miles into texels and searches the square around the place, whose corners
// lie further off than four miles. One size serves both axes, so the chart is taken to be square.
bool IsBesideOcean(const Flood& ocean, int size, Vec2 uv) {
  const glm::ivec2 centre(uv * float(size));
  const int reach = int(kBesideWater / ChartProjection::kTextureMiles * float(size));
  for (int y = -reach; y <= reach; ++y) {
    for (int x = -reach; x <= reach; ++x) {
      if (ocean.Reaches({centre.x + x, centre.y + y})) return true;
    }
  }
  return false;
}

void Require(bool holds, const PlaceRow& place, std::string_view problem) {
  if (!holds) Log::Error("content/tables/places.xml: area {} at {} {} {}", place.area, place.at.x, place.at.y, problem);
}

bool IsPort(const PlaceRow& place) { return place.type == eLoc::town || place.type == eLoc::isBase; }

// Counts the centre itself when it is of the type asked for, as its distance is 0.
int CountNear(const Places& places, const PlaceRow& centre, float miles, eLoc type) {
  return int(std::ranges::count_if(places, [&](const PlaceRow& other) {
    return other.type == type &&
           Distance(other.ChartPosition(), centre.ChartPosition()) * ChartProjection::mileMul < miles;
  }));
}

void CheckIdentity(const PlaceRow& place, std::set<int>& areas) {
  Require(areas.insert(place.area).second, place, "has the number of another place");
  const bool isTown = Areas::IsChartedTown(place.area) || place.area >= Areas::kFirstHiddenTown;
  // Numbers and types must agree both ways: a number below kFirstTown means a base and a base has
  // such a number, and likewise for the numbers of towns.
  Require(isTown == (place.type == eLoc::town) && (place.area < Areas::kFirstTown) == (place.type == eLoc::isBase),
          place, "is of the wrong type for its number");
  Require(!isTown || MapIcons::Load(MapIcons::OfTown(place.party)), place, "has an owner without a badge");
  for (const ChartProjection::Pin& pin : {ChartProjection::kNewOrleans, ChartProjection::kRecife}) {
    const float milesOff = Distance(place.TexturePosition(), {pin.uv.x, pin.uv.y}) * ChartProjection::kTextureMiles;
    // Holds at once for places that are not pinned; a pinned one must lie within 0.1 miles of its
    // pin.
    Require(place.area != pin.area || milesOff < kPinTolerance, place, "is not where ChartProjection.h pins it");
  }
}

void CheckPlaces() {
  const auto coast = Texture::Load("chart/coast");
  const Flood ocean = FloodOcean(*coast);
  Places charted;
  std::set<int> areas;
  // Sections are added in order, and each port is checked against what is charted so far, its own
  // section included. Reordering the sections can therefore change the result.
  for (const SectionRow& section : ChartSections()) {
    // A port must be playable with only the charts up to its own.
    charted.insert(charted.end(), section.place.begin(), section.place.end());
    for (const PlaceRow& place : section.place) {
      Require(IsBesideOcean(ocean, coast->Width(), place.TexturePosition()), place, "cannot be reached by water");
      // Treasure islands stay out of the set of areas, so their numbers may repeat and the history
      // check below does not know them.
      if (place.type != eLoc::treasureIsland) CheckIdentity(place, areas);
      if (!IsPort(place)) continue;
      Require(CountNear(charted, place, kMissionRange, eLoc::mission) >= kLeastSpotsInRange, place,
              "has too few mission spots");
      Require(CountNear(charted, place, Map::maxTreasureIslandDistToTown, eLoc::treasureIsland) > 0, place,
              "has no treasure island");
    }
  }
  // Only the nearest place counts for docking.
  for (const PlaceRow& place : charted) {
    // Docking reaches 10 miles, so no spot is in range of two places that lie 20 or more apart.
    // The sum over all types includes the place itself, hence exactly one; a neighbour 15 miles
    // off makes it two.
    int inRange = 0;
    for (const eLoc type : EnumValues<eLoc>()) inRange += CountNear(charted, place, 2 * kDockingRange, type);
    Require(inRange == 1, place, "is too close to another place");
  }
  for (const XmlElement& change : TableRows("town_history")) {
    // A missing or unreadable number becomes -1 and is looked up like any other. This has to come
    // after the loop over the sections, which fills the set.
    const int area = Str::ParseInt(change.Get("area")).value_or(-1);
    if (!areas.contains(area)) Log::Error("{}: there is no town {}", change.place.ToString(), area);
  }
}

const bool kRegistered = Checks::Add("places", CheckPlaces);

}  // namespace
