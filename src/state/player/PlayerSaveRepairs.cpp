// Puts a fleet that was just read back in order, and brings the ships of older releases up to date.
#include "sea/batteryDirection.h"
#include "state/Areas.h"
#include "state/Player.h"
#include "state/fleet/Manifest.h"
#include "state/fleet/ShipData.h"

namespace {

/// A type that was given a gun or two more on each side; ships that had all their guns get the new ones.
struct Rearmament {
  const bool* done;
  int typeID;
  int oldTotal;
  int newBroadside;
};
constexpr Rearmament kRearmaments[] = {
    {&Player::loadededver84orLater, 1285, 112, 53}, {&Player::loadededver85orLater, 1181, 82, 40},
    {&Player::loadededver85orLater, 1281, 118, 56}, {&Player::loadededver85orLater, 1285, 118, 59},
    {&Player::loadededver97orLater, 1285, 130, 61}, {&Player::loadededver97orLater, 1282, 136, 64}};

bool IsOneOf(int typeID, std::initializer_list<int> types) { return std::ranges::count(types, typeID) > 0; }

bool IsStranded(const Manifest& ship) {
  if (ship.area >= Areas::kFirstHiddenTown) return !Player::IsTownUncovered(ship.area);
  if (ship.area == Player::areaShipOnIndependentMission) return !Player::FindShipOnIndependentMissionFromUID(ship.uid);
  return ship.area < 0 || ship.area > Areas::kFirstSeaSpot;
}

/// Of equal buildings in one base the last one stays.
void RemoveDuplicateBuildings() {
  Fleet::Items items = Player::manifest.ToVector();
  std::set<std::pair<int, int>> built;
  std::set<const Manifest*> duplicates;
  for (auto item = items.rbegin(); item != items.rend(); ++item) {
    if (!(*item)->IsShip() && !built.emplace((*item)->area, (*item)->typeID).second) duplicates.insert(item->get());
  }
  for (size_t i = 0; i < items.size();) {
    if (duplicates.contains(items[i].get())) {
      items[i] = items.back();
      items.pop_back();
    } else {
      ++i;
    }
  }
  Player::manifest = Fleet(std::move(items));
}

void TopUp(std::initializer_list<int*> values, int maximum, int abovePercent) {
  for (int* value : values) {
    if (*value > maximum * abovePercent / 100) *value = maximum;
  }
}

/// Hulls, sails and crews were raised twice; a ship that was in fair shape then gets the new maximum.
void CatchUpWithRebalancing(Manifest& ship) {
  if (!Player::loadededver83orLater) {
    TopUp({&ship.hull, &ship.hullLeft}, ShipData::GetHull(ship), 30);
    TopUp({&ship.sail, &ship.sailBack}, ShipData::GetSail(ship), 30);
    TopUp({&ship.crew}, ShipData::GetCrew(ship), 30);
  }
  if (Player::loadededver85orLater) return;
  if (IsOneOf(ship.typeID, {1251, 1252, 1151})) TopUp({&ship.hull, &ship.hullLeft}, ShipData::GetHull(ship), 50);
  if (IsOneOf(ship.typeID, {1251, 1252, 1151, 1181, 1182, 1081, 1051, 981})) {
    TopUp({&ship.sail, &ship.sailBack}, ShipData::GetSail(ship), 50);
  }
}

void Rearm(Manifest& ship) {
  for (const Rearmament& change : kRearmaments) {
    if (*change.done || ship.typeID != change.typeID || ship.GetTotalGunsCount() != change.oldTotal) continue;
    for (const batteryDirection side : {batteryDirection::right, batteryDirection::left}) {
      ship.SetGuns(side, std::max(ship.GetGunsCount(side), change.newBroadside));
    }
  }
}

}  // namespace

void Player::PostLoadProcess() {
  if (!manifest) return;
  FixMissingBuildings();
  RemoveDuplicateBuildings();
  for (const ManifestPtr& item : manifest) {
    if (!item->IsShip()) continue;
    if (IsStranded(*item)) item->area = 0;
    item->RemoveGunsWithoutBattery();
    item->UpdateCargoSize();
    CatchUpWithRebalancing(*item);
    Rearm(*item);
  }
}

void Player::FixMissingBuildings() {
  for (const ManifestPtr& item : manifest) {
    if (item->IsShip() || item->area < Areas::kFirstTown || IsExtraBaseReward(item->area)) continue;
    item->area = FindFreeAreaForBuilding(item->typeID);
    Log::Info("Missing building {} moved to area {}", item->typeID, item->area);
  }
}
