// Sails to every place of the chart, and sounds its approaches in the open world.
#include "../Captain.h"
#include "harness/Ocean.h"
#include "missions/sea/Mission.h"
#include "sea/command/ShipControl.h"
#include "ships/Ship.h"
#include "ships/ShipsManager.h"
#include "state/Player.h"
#include "world/chart/ChartProjection.h"
#include "world/chart/PlaceTable.h"
#include "world/map/Map.h"
#include "world/openworld/OpenWorldGenerator.h"

namespace {

// Visit sets the gold back to this before each place, so what one visit spends or wins does not
// carry over to the next.
constexpr int kPurse = 50000;
/// Well within the range at which a port may be entered.
constexpr float kApproachMiles = 8.5f;

// Shore size over map size gives the metres that one width of the chart texture covers, and the
// division by its miles leaves metres to a mile. OpenWorldGenerator::instance is dereferenced
// untested, so the open world has to stand before this is called.
float MetresPerMile() {
  const OpenWorldGenerator& world = *OpenWorldGenerator::instance;
  return world.shoreSize / world.mapSize / ChartProjection::kTextureMiles;
}

/// The water round the scene's origin by which a ship can get to the ocean, between the land that really stands there.
class Fairway {
public:
  // The flood runs once, here, over the land as it stands now. A Fairway built before the fleet
  // moved tells nothing of the new waters, so callers build a fresh one after each sail.
  Fairway() : flood(kSide, OceanAtEdge(), IsClear) {}

  bool Has(Vec3 point) const {
    // Rounds to the nearest cell and shifts the origin to the middle cell, 40. A point 90 m east
    // and 0 m north gives 2.25, so cell (42, 40).
    return flood.Reaches(
        {RoundToInt(point.x / kCellMetres) + kSide / 2, RoundToInt(point.z / kCellMetres) + kSide / 2});
  }

  /// In miles east and north of the origin.
  std::optional<Vec2> FindRoadstead() const {
    // Tries 72 bearings clockwise from due north and takes the first that suits, so the same land
    // gives the same roadstead.
    for (int degrees = 0; degrees < 360; degrees += 5) {
      const Vec3 miles = Euler({0, float(degrees), 0}) * Vec3(0, 0, kApproachMiles);
      const Vec3 point = miles * MetresPerMile();
      // The cells 40 m off on all four sides must be reached, so a channel only one cell wide is
      // refused.
      if (std::ranges::all_of(kAround, [&](Vec3 way) { return Has(point + way * kCellMetres); }))
        return Vec2(miles.x, miles.z);
    }
    return std::nullopt;
  }

private:
  // Odd, so that a middle cell lies on the origin: cells 0 to 80 reach 40 cells each way, or 1600
  // m at 40 m a cell.
  static constexpr int kSide = 81;
  static constexpr float kCellMetres = 40;
  static constexpr std::array<Vec3, 4> kAround{{{1, 0, 0}, {-1, 0, 0}, {0, 0, 1}, {0, 0, -1}}};

  // The inverse of the rounding in Has: cell (0, 0) lies at 1600 m west and 1600 m south.
  static Vec3 PointOf(Flood::Cell cell) { return Vec3(cell.x - kSide / 2, 0, cell.y - kSide / 2) * kCellMetres; }

  static bool IsClear(Flood::Cell cell) { return !OpenWorldGenerator::IsPointOnIsland(PointOf(cell)); }

  // Finds the seeds of the flood: the border cells that the chart shows as ocean. Water that meets
  // the border only where the chart has a lake or land is no seed.
  static std::vector<Flood::Cell> OceanAtEdge() {
    using namespace ChartProjection;
    // Both are static, so the chart is loaded and flooded for the first Fairway only. The flood is
    // made from the texture and must come after it.
    static const auto coast = Texture::Load("chart/coast");
    static const Flood ocean = FloodOcean(*coast);
    // The scene's origin as a fraction of the chart texture, counted from where New Orleans lies
    // on it. It is worked out from Player::area, so that must already be the area sailed to.
    const Vec2 origin =
        Vec2(Map::GetLocationPos(Player::area) - OpenWorldGenerator::GetPlayerMapOffset()) / kTextureUnits +
        Vec2(kNewOrleans.uv.x, kNewOrleans.uv.y);
    std::vector<Flood::Cell> edge;
    // Gives 4 * 81 = 324 entries for 320 cells, since each corner lies on two sides.
    for (int i = 0; i < kSide; ++i) edge.insert(edge.end(), {{i, 0}, {i, kSide - 1}, {0, i}, {kSide - 1, i}});
    std::erase_if(edge, [&](Flood::Cell cell) {
      // From metres to miles to a fraction of the texture. The next line scales both axes by the
      // width, which takes the chart to be square.
      const Vec3 away = PointOf(cell) / MetresPerMile() / kTextureMiles;
      const glm::ivec2 texel((origin + Vec2(away.x, away.z)) * float(coast->Width()));
      return !ocean.Reaches({texel.x, texel.y});
    });
    return edge;
  }

  Flood flood;
};

// Sails twice. The first call brings up the place itself, as the land round it can only be
// measured once it stands in the scene; the second moves the fleet by the offset found.
void SailOff(Pilot& pilot, Words& words) {
  Captain captain(pilot);
  const int area = words.Int();
  captain.Do("sail-near {} 0 0", area);
  const std::optional<Vec2> roadstead = Fairway().FindRoadstead();
  if (!roadstead) throw PilotFailure("no water leads there from the ocean");
  captain.Do("sail-near {} {} {}", area, roadstead->x, roadstead->y);
}

// Looks at all ships that ShipsManager knows, foes included, not just the player's own.
void RequireAllAfloat() {
  if (!ShipControl::GetShip()) throw PilotFailure("the player has no ship");
  for (const Ref<Ship>& ship : ShipsManager::GetShips()) {
    if (ship && OpenWorldGenerator::IsPointOnIsland(ship->object->Position()))
      throw PilotFailure(fmt::format("a ship of the party {} lies on dry land", EnumName(ship->party)));
  }
}

void Arrive(Captain& captain, int area) {
  captain.SailTo(area);
  RequireAllAfloat();
}

/// In by the chart, out into the open world, and in again from there.
void VisitPort(Captain& captain, int area) {
  Arrive(captain, area);
  captain.PutToOpenSea();
  // Measured only now, after putting out, because both the land and the ship's position belong to
  // the new scene.
  if (!Fairway().Has(ShipControl::GetShip()->object->Position())) throw PilotFailure("the fleet puts out into a lake");
  captain.Dock(area);
  captain.Settle();
  if (Player::area != area) throw PilotFailure(fmt::format("the fleet has docked in area {}", Player::area));
}

void StormTown(Captain& captain, int area) {
  captain.Do("restow explball 20");
  captain.Depart(area, "Attack");
  RequireAllAfloat();
  captain.Do("rout");
  // The condition settles the scene at each poll before it reads the victory flag.
  captain.Await("the town to fall", [&] {
    captain.Settle();
    return Player::attackTownVictory;
  });
}

// Puts one fight mission in the area and clears the others first, so the spot sailed to can belong
// to no other mission.
void VisitSpot(Captain& captain, int area) {
  const auto mission = std::make_shared<Mission>();
  mission->Generate(area, eMission::fight);
  Player::RemoveAllMissions();
  Player::AddMission(mission);
  Arrive(captain, area);
}

// The chart row gives only a position, so the nearest of Map::treasureIslands stands for it. The
// map, island and town must be set before sailing, because area -1 means the current treasure.
void SightTreasureIsland(Captain& captain, Vec2 chartPoint) {
  captain.PutToOpenSea();
  const auto distance = [&](const Location* island) { return Distance(island->ChartPos(), chartPoint); };
  Player::special.SetTreasureMap(1);
  Player::currTreasureIslandId = std::ranges::min(Map::treasureIslands, {}, distance)->area;
  Player::currTreasureIslandTownId = Player::area;
  captain.Do("sail-off -1");
  captain.Do("wait 3.1s");
  captain.ClearTheSea();
  captain.Do("expect \"Land on the island\"");
}

void Visit(Captain& captain, const PlaceRow& place) {
  // Gold and the reputation with each nation start afresh, so that a town stormed earlier does not
  // decide how the next one receives the fleet.
  Player::SetGold(kPurse);
  for (const eParty nation : EnumValues<eParty>()) Player::ClearReputation(nation);
  if (place.premium) Player::special.SetPremiumTowns();
  // Only a quest finds such a port.
  if (place.minTask == eTask::unavailable) Player::UncoverTown(place.area);
  switch (place.type) {
    case eLoc::town:
      VisitPort(captain, place.area);
      // A hidden town is entered but not stormed.
      if (!place.hidden) StormTown(captain, place.area);
      return;
    case eLoc::isBase: return VisitPort(captain, place.area);
    case eLoc::mission: return VisitSpot(captain, place.area);
    case eLoc::treasureIsland: return SightTreasureIsland(captain, place.ChartPosition());
    case eLoc::multiplayer: return;
  }
}

void VisitEveryPlace(Pilot& pilot, Words& words) {
  Captain captain(pilot);
  const int first = words.Int();
  // Without a second number, the run goes on to the last section of the chart.
  const int last = words.AtEnd() ? int(ChartSections().size()) - 1 : words.Int();
  std::vector<std::string> faults;
  for (int section = first; section <= last; ++section) {
    Player::maxMap = section;
    for (const PlaceRow& place : ChartSections().at(size_t(section)).place) {
      try {
        Visit(captain, place);
      } catch (const PilotFailure& failure) {
        // A failed place is noted and the tour goes on, so one run reports all the faults. Only
        // PilotFailure is caught; any other exception ends the run.
        faults.push_back(fmt::format("{} {} {}: {}", EnumName(place.type), place.area, place.name, failure.what()));
      }
    }
  }
  if (!faults.empty()) throw PilotFailure(Str::Join(faults, "\n"));
}

// The commands are added while this constant is initialised; its value is not read here.
const bool kRegistered = Pilot::AddCommands({
    {"sail-off AREA", "puts the fleet on open water within reach of a place of the open world; -1 is the treasure",
     SailOff},
    {"visit-every-place FIRST [LAST]", "sails to all that those sections of the chart show", VisitEveryPlace},
});

}  // namespace
