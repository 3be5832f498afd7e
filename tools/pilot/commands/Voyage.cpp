// Short cuts across the open world, and a guide for the treasure island.
#include "../Pilot.h"
#include "sea/camera/CameraMovement.h"
#include "sea/command/ShipControl.h"
#include "ships/Ship.h"
#include "state/Player.h"
#include "world/chart/ChartProjection.h"
#include "world/map/Location.h"
#include "world/map/Map.h"
#include "world/openworld/OpenWorldGenerator.h"
#include "world/treasure/IslandSailor.h"
#include "world/treasure/TreasureIsland.h"

namespace {

constexpr int kSettleFrames = 5;

// Takes a point in chart units and brings the open world to the fleet, so that the flagship lies
// at that point. Callers must have checked that the world and the flagship exist.
void JumpTo(Pilot& pilot, Vec2 chartPoint) {
  const OpenWorldGenerator* world = OpenWorldGenerator::instance;
  const float metresPerUnit = world->shoreSize / world->mapSize / ChartProjection::kTextureUnits;
  // Distances are counted from the place of the player's current area, not from where the fleet is
  // now.
  const Vec2 away = (chartPoint - Map::GetLocation(Player::area)->ChartPos()) * metresPerUnit;
  // The fleet stays at the scene's origin, and the world moves under it.
  const Vec3 shift = -Vec3(away.x, 0, away.y) - CameraMovement::worldOffset;
  // The old offset is part of the shift and cancels out, so repeated jumps do not add up. With the
  // point 300 metres east and an offset of -50, the shift is -250 and the new offset -300. The
  // world must move by the same shift.
  CameraMovement::worldOffset += shift;
  world->object->Move(shift);
  // Taken before the loop, because the flagship is moved too. The height is zeroed so that each
  // ship keeps hers, and the formation stays as it was.
  const Vec3 flagship = WithY(ShipControl::GetShip()->object->Position(), 0);
  for (const Ship* ship : ShipControl::GetShips()) ship->object->Move(-flagship);
  pilot.RunFrames(kSettleFrames);
}

void SailNear(Pilot& pilot, Words& words) {
  if (!OpenWorldGenerator::instance || !ShipControl::GetShip())
    throw PilotFailure("the fleet is not in the open world");
  const int area = words.Int();
  const Location* place = area < 0 ? Map::GetSoughtTreasureIsland() : Map::GetLocation(area);
  if (!place) throw PilotFailure("there is no such place");
  // Read into a local first, since the two arguments of the constructor below could be evaluated
  // in either order.
  const float east = words.Float();
  JumpTo(pilot, place->ChartPos() + Vec2(east, words.Float()) / ChartProjection::mileMul);
}

void GiveTreasureMap(Pilot&, Words& words) { Player::FoundNextTreasureMap_FromQuestReward(words.Int()); }

void FaceClue(Pilot& pilot, Words& words) {
  if (!TreasureIsland::instance) throw PilotFailure("the player is not on a treasure island");
  // Clues count from 1 and the list from 0. Number 0 wraps round to a huge index, which at()
  // rejects.
  const TreasurePuzzle::Clue& clue = TreasureIsland::instance->Puzzle().clues.at(size_t(words.Int() - 1));
  const TreasurePuzzle::Cell way = TreasurePuzzle::aDir.at(size_t(clue.direction));
  IslandSailor& sailor = *Scene::FindComponent<IslandSailor>();
  if (!pilot.RunUntil([&] { return !sailor.IsWalking(); }, 1000)) throw PilotFailure("the sailor does not stop");
  // The direction is a step on the puzzle's flat grid, whose y becomes z in the scene.
  sailor.UpdateDir(Vec3(way.x, 0, way.y));
}

const bool kRegistered = Pilot::AddCommands({
    {"sail-near AREA EAST NORTH", "puts the fleet so many miles from a place of the open world; -1 is the treasure",
     SailNear},
    {"treasure-map TOWN", "gives him a map of an island near that town, in a sea scene", GiveTreasureMap},
    {"face-clue NUMBER", "turns the sailor on a treasure island the way of that clue, from 1", FaceClue},
});

}  // namespace
