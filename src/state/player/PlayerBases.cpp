// The player's bases: which are his, what stands in them, and what they have made while he was away.
#include <utility>

#include "sea/controller/Mission_UI.h"
#include "state/Areas.h"
#include "state/Player.h"
#include "state/bases/BData.h"
#include "state/fleet/Manifest.h"
#include "world/map/Map.h"

namespace {

constexpr int kLastBuildingArea = 20;

// Gives the first match in fleet order, or null. Ships are passed over first because their type
// ids are of another kind than the building types.
ManifestPtr FindBuilding(eBuilding type, int area) {
  for (const ManifestPtr& item : Player::manifest) {
    if (!item->IsShip() && item->In(area) && eBuilding(item->typeID) == type) return item;
  }
  return nullptr;
}

// Zero means that there is no such building.
int LevelOf(eBuilding type, int area) {
  const ManifestPtr building = FindBuilding(type, area);
  return building ? building->b_level : 0;
}

}  // namespace

ManifestPtr Player::GetBuildingManifestInThisBase(eBuilding type) { return FindBuilding(type, area); }

ManifestPtr Player::GetShipyardManifestInThisBase() { return FindBuilding(eBuilding::Shipyard, area); }

ManifestPtr Player::GetMerchantGuildManifestInThisBase() { return FindBuilding(eBuilding::MerchantGuild, area); }

ManifestPtr Player::GetConstructionOfficeManifestInThisBase() {
  return FindBuilding(eBuilding::ConstructionOffice, area);
}

ManifestPtr Player::GetShopManifestInThisBase() { return FindBuilding(eBuilding::Shop, area); }

bool Player::IsShopInThisBase() { return GetShopManifestInThisBase() != nullptr; }

// This lookup can change the fleet: without a warehouse here, the first one found in a town is
// moved to the current area for good. Towns granted as extra bases are passed over, since a
// warehouse there is in its place.
ManifestPtr Player::GetWarehouseManifestInThisBase() {
  if (ManifestPtr warehouse = FindBuilding(eBuilding::Warehouse, area)) return warehouse;
  // A warehouse that has strayed into a town is brought home.
  for (const ManifestPtr& item : manifest) {
    if (item->IsShip() || item->area < Areas::kFirstTown || IsExtraBaseReward(item->area)) continue;
    Log::Info("found manifest building in area:{}", item->area);
    if (eBuilding(item->typeID) != eBuilding::Warehouse) continue;
    item->area = area;
    return item;
  }
  return nullptr;
}

std::array<ManifestPtr, kBuildingKinds> Player::GetBuildingsInThisBase() {
  std::array<ManifestPtr, kBuildingKinds> buildings;
  for (const ManifestPtr& item : manifest) {
    // Slots are indexed by building type, and kinds not built stay null. Should a type occur
    // twice, the later item takes the slot, whereas FindBuilding gives the earlier.
    if (!item->IsShip() && item->In(area)) buildings.at(size_t(item->typeID)) = item;
  }
  return buildings;
}

int Player::GetFortLevel(int inArea) { return LevelOf(eBuilding::Fort, inArea); }

int Player::GetLighthouseLevel(int inArea) { return LevelOf(eBuilding::Lighthouse, inArea); }

// Counts every item that is not a ship, by area, and gives the largest count in one base. Areas
// outside 0 to maxBaseArea are left out.
int Player::GetMaxHousesCountInBase() {
  std::map<int, int> houses;
  int most = 0;
  for (const ManifestPtr& item : manifest) {
    if (!item->IsShip() && item->area >= 0 && item->area <= maxBaseArea) most = std::max(most, ++houses[item->area]);
  }
  return most;
}

// Gives the lowest area that lacks this type. If areas 0 to 19 all have one, the answer is 20
// without a look at that area.
int Player::FindFreeAreaForBuilding(int typeID) {
  int base = 0;
  while (base < kLastBuildingArea && FindBuilding(eBuilding(typeID), base)) ++base;
  return base;
}

void Player::ProcessBuildings() {
  if (!IsInBase()) return;
  int sales = 0;
  for (const ManifestPtr& building : GetBuildingsInThisBase()) {
    if (building) sales += BData::Process(*building);
  }
  const ManifestPtr guild = GetMerchantGuildManifestInThisBase();
  // The guild adds a percentage of the sales, rounded up by the 99: sales of 250 at 5 percent give
  // (1250 + 99) / 100 = 13. Without sales there is no bonus.
  const int bonus = guild && sales > 0 ? (sales * BData::Production(*guild) + 99) / 100 : 0;
  AddGold(sales + bonus);
  // The bonus is part of this total and is also kept on its own in the next counter, so the two
  // must not be added together.
  infoMerchantsAutoGold += sales + bonus;
  infoMerchantsExtraAutoGold += bonus;
}

void Player::CatchUpWithNews() {
  ProcessBuildings();
  // The unread lines are set aside while the missions step and then put back in front, so the
  // report reads from oldest to newest.
  std::vector<std::string> unread = std::exchange(independentMissionsReport, {});
  StepShipsOnIndependentMissions();
  independentMissionsReport.insert(independentMissionsReport.begin(), unread.begin(), unread.end());
}

void Player::AddInfoMerchantsAutoCargo(eCargo cargoType, int count) {
  infoMerchantsAutoCargo.at(size_t(cargoType)) += count;
}

bool Player::IsExtraBaseReward(int inArea) { return std::ranges::count(extraBasesRewards, inArea) > 0; }

void Player::AddExtraBaseReward(int inArea, bool reloadImmediate) {
  // A second grant of the same area ends here, without another save or level reload.
  if (IsExtraBaseReward(inArea)) return;
  extraBasesRewards.push_back(inArea);
  RaiseChangesCounter();
  // A quest may end at sea; the base is then saved on arrival.
  if (IsInBaseOrTown()) SaveImmediatelyAfterImportantChange();
  Map::UpdateAfterAddedExtraBaseReward();

  // The level needs reloading only if the player is in the new base now and a mission screen
  // exists to do it.
  if (inArea != area || !Mission_UI::inst) return;
  if (reloadImmediate) {
    Mission_UI::inst->ReloadGameLevel();
  } else {
    Mission_UI::inst->ReloadGameLevelAFterDialogs();
  }
}

// Towns and granted bases are open whatever the story says. The other areas wait for their task,
// which relies on the order of eTask.
bool Player::IsAreaBanned(int inArea) {
  if (inArea >= Areas::kFirstTown || IsExtraBaseReward(inArea)) return false;
  const bool aheadOfStory = (inArea == 1 && task < eTask::base1) || (inArea == 2 && task < eTask::base2) ||
                            (inArea >= 3 && task < eTask::base3);
  // One area beyond the highest base stays open as the next to settle: with maxBaseArea 4, area 5
  // is allowed and area 6 is banned.
  return aheadOfStory || inArea > maxBaseArea + 1;
}
