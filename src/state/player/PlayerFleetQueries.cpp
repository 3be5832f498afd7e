// Counts and lists of the player's ships, and the goods spread over them.
#include "net/session/MultiplayerSession.h"
#include "sea/weapons/CannonBattery.h"
#include "ships/Ship.h"
#include "state/Player.h"
#include "state/fleet/Manifest.h"
#include "state/fleet/ShipData.h"
#include "ui/settings/MUI_data.h"
#include "world/map/Location.h"
#include "world/map/Map.h"

namespace {

// Answers questions about the player's fleet by filtering Player::manifest. The filters build on
// one another: ItemsWhere takes any item, ShipsWhere narrows that to ships, and ShipsHereWhere to
// ships that also pass IsWithHim. Most counts are the sizes of such lists, built afresh on each
// call, so nothing has to be kept in step when the fleet changes. ClearCargoInAllShips is the
// exception that alters state, since it takes goods out of the holds.
constexpr int kUnlimitedFleet = 1024;
constexpr int kShellsForTownAttack = 20;

template <class Test>
std::vector<ManifestPtr> ItemsWhere(Test test) {
  std::vector<ManifestPtr> found;
  for (const ManifestPtr& item : Player::manifest) {
    if (test(*item)) found.push_back(item);
  }
  return found;
}

template <class Test>
std::vector<ManifestPtr> ShipsWhere(Test test) {
  return ItemsWhere([&](const Manifest& item) { return item.IsShip() && test(item); });
}

template <class Test>
std::vector<ManifestPtr> ShipsHereWhere(Test test) {
  return ShipsWhere([&](const Manifest& ship) { return Player::IsWithHim(ship) && test(ship); });
}

// Not limited to ships: whatever is here and has a hold qualifies. The cargo methods use the hold
// without testing it, so they depend on this filter.
std::vector<ManifestPtr> HoldersHere() {
  return ItemsWhere([](const Manifest& item) { return Player::IsWithHim(item) && item.hold; });
}

/// Walks round `items` from just after `current`, and ends on `current` when nothing else can be shown.
ManifestPtr FollowingItem(Fleet::Items items, const ManifestPtr& current, const ManifestPtr& skip) {
  // The skipped item goes first, because erasing would spoil an iterator found earlier. With A B C
  // D and B as current, the rotation gives C D A B, and C is returned. If current is last, or not
  // in the list, the first item is returned.
  std::erase(items, skip);
  if (const auto at = std::ranges::find(items, current); at != items.end()) std::ranges::rotate(items, at + 1);
  return items.empty() ? nullptr : items.front();
}

/// In the hold and in the guns, which are loaded at sea.
int CountShells(const Manifest& papers) {
  // The hold is used untested, so the papers must have one.
  int shells = papers.hold->GetCount(eCargo::explball);
  for (const batteryDirection side : kBatteryDirections) {
    const CannonBattery* guns = papers.ship ? papers.ship->GetBattery(side) : nullptr;
    // Each gun of a battery loaded with shells counts as one shell. A hold with 12 and one such
    // battery of 8 guns give 20, just enough for a town attack. A ship that is not spawned has
    // only her hold counted.
    if (guns && guns->GetAmmo() == eCargo::explball) shells += guns->GetCannonsCount();
  }
  return shells;
}

}  // namespace

// In the open world and during attacks on towns or enemy bases, items that are not active do not
// count, even if they are in the same area.
bool Player::IsWithHim(const Manifest& item) {
  return item.In(area) && (item.activeShip || !(openWorld || attackTown || attackingEnemyBase));
}

int Player::GetMaxFleetSize() {
  // StartNewGame sets version 1, so new careers come under the limits below.
  if (special.GetGameRulesVersion() <= 0) return kUnlimitedFleet;
  // The higher skill is tested first, or a player with both would be held to 3 ships.
  if (upgrade.Has(eSkill::fleetSize4)) return fleetSizeMax;
  return upgrade.Has(eSkill::fleetSize3) ? 3 : 2;
}

int Player::GetNumberOfShipsReadyToSail() { return int(GetShipsManifestsReadyToSail().size()); }

int Player::GetNumberOfManifestsInThisArea() { return int(ItemsWhere(IsWithHim).size()); }

int Player::GetNumberOfManifestsForShop() { return int(HoldersHere().size()); }

int Player::GetNumberOfShipsInArea(int inArea) { return int(GetShipsManifestsInArea(inArea).size()); }

int Player::GetNumberOfLifeShipsInThisArea() {
  return int(ShipsHereWhere([](const Manifest& ship) { return ship.hull > 0 && ship.hullLeft > 0; }).size());
}

int Player::GetNumberOfCreatedShipsInThisArea() { return int(GetSpawnedShipsInThisArea().size()); }

int Player::ShipsInTownsCount() {
  const auto liesInTown = [](const Manifest& ship) {
    const Location* place = Map::GetLocation(ship.area);
    // An area without a location is passed over, and a ship lying in a base is not counted.
    return place && place->type == eLoc::town;
  };
  return int(ShipsWhere(liesInTown).size());
}

int Player::TotalShipsCount() { return int(std::ranges::count_if(manifest, &Manifest::IsShip)); }

int Player::CountShipOfType(eShipType type) {
  return int(ShipsWhere([&](const Manifest& ship) {
               return !ship.isShipBook && ShipData::GetTypeByID(ship.typeID) == type;
             }).size());
}

bool Player::HaveFleetToAttackTown(bool checkActive) {
  // One ship must meet all the conditions herself: shells are not pooled, so two mortar ships with
  // 10 each do not suffice.
  const auto canBombard = [&](const Manifest& ship) {
    return (ship.activeShip || !checkActive) && ship.upgrade.Has(eUpgrade::mortar1) &&
           CountShells(ship) >= kShellsForTownAttack;
  };
  return !ShipsHereWhere(canBombard).empty();
}

std::vector<Ship*> Player::GetSpawnedShipsInThisArea() {
  std::vector<Ship*> ships;
  for (const ManifestPtr& item : manifest) {
    if (IsWithHim(*item) && item->ship) ships.push_back(item->ship);
  }
  return ships;
}

std::vector<ManifestPtr> Player::GetShipsManifestsReadyToSail() {
  return ShipsHereWhere([](const Manifest& ship) { return ship.activeShip; });
}

std::vector<ManifestPtr> Player::GetShipsManifestsInArea(int inArea) {
  return ShipsWhere([&](const Manifest& ship) { return ship.In(inArea); });
}

// The order of this list matters: a match picks its ships by their index in it, so filtering or
// sorting it otherwise would launch the wrong ones.
std::vector<ManifestPtr> Player::GetShipsManifestsAvailableForMultiplayer() {
  if (MUI_data::Get(eCheck::netOnlySelectedShips)) {
    // Marked ships are taken wherever they lie. If none is marked, the choice falls back to the
    // ships in the player's area, active or not.
    std::vector<ManifestPtr> marked = ShipsWhere([](const Manifest& ship) { return ship.useInMultiplayer; });
    if (!marked.empty()) return marked;
  }
  return GetShipsManifestsInArea(area);
}

bool Player::HaveShipsManifestsAvailableForMultiplayerMatchingTier(int minTier, int maxTier) {
  return std::ranges::any_of(GetShipsManifestsAvailableForMultiplayer(), [&](const ManifestPtr& ship) {
    const int tier = MultiplayerSession::GetSessionTier(ship->typeID);
    return tier >= minTier && tier <= maxTier;
  });
}

int Player::GetShipsTiersMasksAvailableForMultiplayer() {
  int mask = 0;
  for (const ManifestPtr& ship : GetShipsManifestsAvailableForMultiplayer()) {
    // Tiers 1 and 3 give the mask 2 + 8 = 10. A negative tier is left out, as a shift by it would
    // be undefined.
    if (const int tier = MultiplayerSession::GetSessionTier(ship->typeID); tier >= 0) mask |= 1 << tier;
  }
  return mask;
}

ManifestPtr Player::GetNextManifestInThisBase(const ManifestPtr& current, const ManifestPtr& skip) {
  ManifestPtr next = FollowingItem(HoldersHere(), current, skip);
  if (!next) Log::Error("Player next manifest not found");
  return next;
}

ManifestPtr Player::GetPrevManifestInThisBase(const ManifestPtr& current, const ManifestPtr& skip) {
  Fleet::Items backwards = HoldersHere();
  // Stepping back is stepping forward through the reversed list: A B C becomes C B A, and the item
  // after B is A.
  std::ranges::reverse(backwards);
  ManifestPtr previous = FollowingItem(std::move(backwards), current, skip);
  if (!previous) Log::Error("Player prev manifest not found");
  return previous;
}

int Player::CountCargoInAllShips(eCargo cargo) {
  int count = 0;
  for (const ManifestPtr& item : HoldersHere()) count += item->hold->GetCount(cargo);
  return count;
}

int Player::ClearCargoInAllShips(eCargo cargo) { return ClearCargoInAllShips(cargo, CountCargoInAllShips(cargo)); }

int Player::ClearCargoInAllShips(eCargo cargo, int clearCount) {
  int removed = 0;
  for (const ManifestPtr& item : HoldersHere()) {
    // Takes from the holds in manifest order until the count is reached. To clear 10 from holds of
    // 6, 7 and 3 it takes 6, 4 and 0. The inner maximum keeps a negative clearCount from turning
    // into an addition, and the result is less than clearCount if the goods run out.
    const int taken = Clamp(item->hold->GetCount(cargo), 0, std::max(clearCount - removed, 0));
    item->hold->Add(cargo, -taken);
    removed += taken;
  }
  return removed;
}
