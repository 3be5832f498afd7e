// Ships joining and leaving the fleet, and what their crews cost.
#include <utility>

#include "match/MultiplayerGame.h"
#include "sea/camera/CameraMovement.h"
#include "sea/command/ShipControl.h"
#include "sea/controller/Mission_UI.h"
#include "ships/Ship.h"
#include "ships/ShipsManager.h"
#include "state/Player.h"
#include "state/fleet/Manifest.h"
#include "state/fleet/ShipData.h"
#include "state/player/SaveFields.h"
#include "ui/text/Trl.h"
#include "world/map/Map.h"

/// A ship type that always comes with its own name and paint.
struct FamousShip {
  int id = 0;
  std::string name;
  int color = 0;
};
RECORD(FamousShip, FIELDS(id, name, color));

namespace {

constexpr int kLastBerth = 63;
constexpr float kBerthClearance = 10;  // Metres.
constexpr float kLaunchHeading = 30;
constexpr float kMooredHeading = 270;
constexpr float kBossWageShare = 0.7f;
constexpr int kSmallestDesertingSurplus = 4;
constexpr int kSalvageBase = 0;
constexpr float kMourningSeconds = 8;

// Only ships present in the water can block a berth. The newcomer herself and the ship book's
// exhibit are left out.
bool IsBerthTaken(Vec3 place, const Manifest& newcomer) {
  return std::ranges::any_of(Player::GetShipsManifestsInArea(Player::area), [&](const ManifestPtr& other) {
    return other.get() != &newcomer && !other->isShipBook && other->ship &&
           Distance(other->ship->object->Position(), place) < kBerthClearance;
  });
}

Vec3 FindFreeBerth(const Manifest& newcomer) {
  const auto place = [](int berth) { return WithY(Player::currSpawnShipsStartPos + Player::GetPortShipPos(berth), 0); };
  int berth = 0;
  while (berth < kLastBerth && IsBerthTaken(place(berth), newcomer)) ++berth;
  // When all berths before it are taken, the last one is given without a test, so a ship always
  // gets a place.
  return place(berth);
}

ManifestPtr NewEmptyShip(int typeID) {
  ManifestPtr item = Manifest::NewShip(typeID);
  item->hold->Clear();
  return item;
}

std::string FateOf(const LostShip& lost) {
  const Manifest& ship = *lost.papers;
  std::string fate =
      Trl::GetFormat(lost.afloat ? "tConsortStruck" : "tConsortSunk", ShipData::GetTypeName(ship.typeID), ship.myName);
  // A ship that struck counts as adrift only while the player is at sea. The wording thus depends
  // on where he is when the text is made, not on where she was lost.
  const bool adrift = lost.afloat && !Player::IsInBaseOrTown();
  if (adrift) fate += " " + Trl::Get("tConsortAdrift");
  if (lost.salvaged) {
    const char* key = adrift ? "tConsortWaitsElse" : "tConsortWaits";
    fate += " " + Trl::GetFormat(key, Map::GetLocationName(kSalvageBase));
  }
  return fate;
}

std::vector<std::string> FatesOfTheLost() {
  std::vector<std::string> fates;
  for (const LostShip& lost : Player::lostShips) fates.push_back(FateOf(lost));
  return fates;
}

}  // namespace

void Player::AddManifest(ManifestPtr item) {
  while (item->IsShip() && FindManifestByUID(item->uid)) item->uid = DrawReplacementShipUID();
  // The fleet is replaced as a whole by a changed copy of its items, here and in the other methods
  // that add, remove or reorder.
  Fleet::Items items = manifest.ToVector();
  items.push_back(std::move(item));
  manifest = Fleet(std::move(items));
}

// Taken by value, so the papers stay alive even if the caller passes the very entry that is being
// removed. Papers not in the fleet are ignored.
void Player::RemoveManifest(ManifestPtr item) {
  const int index = FindManifestIndex(item);
  if (index < 0) return;
  Fleet::Items items = manifest.ToVector();
  // The last item fills the gap, so the order changes: removing B from A, B, C, D leaves A, D, C.
  items[size_t(index)] = items.back();
  items.pop_back();
  manifest = Fleet(std::move(items));
  // During a match the removed papers are kept in a separate list.
  if (MultiplayerGame::instance) manifestsRemovedInMultiplayer.push_back(std::move(item));
}

int Player::FindManifestIndex(const ManifestPtr& item) {
  const auto found = std::ranges::find(manifest, item);
  return found == manifest.end() ? -1 : int(std::distance(manifest.begin(), found));
}

ManifestPtr Player::FindManifestByUID(int uid) {
  const auto found = std::ranges::find(manifest, uid, &Manifest::uid);
  return found == manifest.end() ? nullptr : *found;
}

// Enters the ship in the fleet as active but does not spawn her.
ManifestPtr Player::AddShip(int typeID) {
  ManifestPtr item = NewEmptyShip(typeID);
  item->activeShip = true;
  AddManifest(item);
  return item;
}

void Player::CreateBoughtShip(int typeID, const std::string& purchaseInfo) {
  const ManifestPtr item = NewEmptyShip(typeID);
  item->inAppPurchaseInfo = purchaseInfo;
  // A famous ship gets her name and paint before she is added and spawned.
  InitBoughtShip(typeID, *item);
  CreateBoughtShip(item);
}

void Player::CreateBoughtShip(const ManifestPtr& item) {
  AddManifest(item);
  SpawnNewShip(item, false);
}

void Player::InitBoughtShip(int typeID, Manifest& item) {
  // The table is read once, on the first call, and kept for later ones. Types not in it leave the
  // papers untouched.
  static const std::vector<FamousShip> famousShips = ReadTable<FamousShip>("famous_ships");
  const auto famous = std::ranges::find(famousShips, typeID, &FamousShip::id);
  if (famous == famousShips.end()) return;
  item.myName = famous->name;
  item.color = famous->color;
}

void Player::SpawnNewShip(const ManifestPtr& item, bool shipBook, bool selectShip) {
  item->SpawnShip(shipBook ? WithY(currSpawnShipBookPos, 0) : FindFreeBerth(*item), kLaunchHeading);
  item->activeShip = true;
  Ship* ship = item->ship;
  // The papers are already marked active at this point, and that stands even if no ship came of
  // the spawning.
  if (!ship) return;

  ShipControl::AddShip(ship);
  ship->party = party;
  if (IsInBaseOrTown()) {
    // In port only the heading is changed, and the other two angles are kept.
    ship->object->SetEulerAngles(WithY(ship->object->EulerAngles(), kMooredHeading));
    ship->anchored = true;
  }
  // With the ship book open, a new ship stays hidden and becomes the one selected when the book
  // closes, even if selectShip is false.
  if (shipBookMode && !item->isShipBook) {
    ship->object->SetActive(false);
    shipBeforeBookMode = ship;
  } else if (selectShip) {
    ShipControl::SelectShip(ship);
  }
}

void Player::RemoveShip(ManifestPtr item) {
  if (!item) return;
  // The ship leaves the water and her area is cleared before the papers leave the fleet, so anyone
  // still holding them finds no area of the player's there. Control then passes on to another
  // ship.
  item->DespawnShip();
  item->area = -1;
  RemoveManifest(item);
  if (ShipControl::instance) ShipControl::instance->ChangeShip(1);
}

// A premium ship stays in the fleet, inactive, and waits at the salvage base. Others are struck
// from it. The answer tells which of the two happened, as LostShip::salvaged needs to know for the
// report.
bool Player::LoseShip(const ManifestPtr& item) {
  item->activeShip = false;
  const bool salvaged = ShipData::IsPremium(*item, true);
  if (salvaged) {
    item->area = kSalvageBase;
  } else {
    RemoveManifest(item);
  }
  return salvaged;
}

void Player::MournShip(const LostShip& lost) {
  // An earlier entry for the same papers gives way to the new one, so a ship that first struck and
  // then sank is reported once, with her latest fate.
  std::erase_if(lostShips, [&](const LostShip& other) { return other.papers == lost.papers; });
  lostShips.push_back(lost);
  // The loss is already on the list, so TakeLosses can still report it after a defeat.
  if (!ShipControl::HasShips()) return;  // Then it is a defeat.
  // He may not have read of the last one yet.
  Mission_UI::MessageInfo(Str::Join(FatesOfTheLost(), "\n"), kMourningSeconds, true);
}

std::vector<std::string> Player::TakeLosses() {
  // The texts must be made before the list is cleared, and each loss is handed out only once.
  std::vector<std::string> fates = FatesOfTheLost();
  lostShips.clear();
  return fates;
}

void Player::ChangeShipOrder(ManifestPtr first, ManifestPtr second) {
  const int firstIndex = FindManifestIndex(first);
  const int secondIndex = FindManifestIndex(second);
  // Both must be in the fleet, or neither the order nor the places change.
  if (firstIndex < 0 || secondIndex < 0) return;
  Fleet::Items items = manifest.ToVector();
  std::swap(items[size_t(firstIndex)], items[size_t(secondIndex)]);
  manifest = Fleet(std::move(items));

  // Ships in the water trade places as well, which takes both of them. If one is not spawned, only
  // the order in the fleet changes.
  if (!first->ship || !second->ship) return;
  const Vec3 firstPlace = first->ship->object->Position();
  first->ship->object->SetPosition(second->ship->object->Position());
  second->ship->object->SetPosition(firstPlace);
}

void Player::ActivateOneShipInPort() {
  // Acts only in port and only if no ship is ready to sail. The first ship of the area in fleet
  // order is then made active.
  if (!IsInBaseOrTown() || GetNumberOfShipsReadyToSail() > 0) return;
  const std::vector<ManifestPtr> ships = GetShipsManifestsInArea(area);
  if (!ships.empty()) ships.front()->activeShip = true;
}

void Player::UnloadGuns() {
  for (const ManifestPtr& item : manifest) {
    if (item->ship) item->ship->UnloadAllAmmo();
  }
}

void Player::OnSetShipBookMode(bool on) {
  shipBookMode = on;
  if (on) {
    // The selected ship must be noted before the selection is cleared below, or there would be
    // nothing to return to on closing the book.
    shipBeforeBookMode = ShipControl::GetShip();
  } else {
    RemoveShipBookShip();
  }
  for (const ManifestPtr& item : manifest) SetActive(item->ship, !on);
  ShipControl::SelectShip(on ? nullptr : shipBeforeBookMode.get());
  CameraMovement::ResetCameraOnSetShipBookMode(on);
}

void Player::CreateShipBookShip(int typeID) {
  // The previous exhibit goes first, so the book shows one ship at a time.
  RemoveShipBookShip();
  const ManifestPtr exhibit = NewEmptyShip(typeID);
  // Must be set before SpawnNewShip, which would otherwise hide the exhibit as an ordinary
  // newcomer and make her the ship to return to.
  exhibit->isShipBook = true;
  InitBoughtShip(typeID, *exhibit);
  AddManifest(exhibit);
  SpawnNewShip(exhibit, true);
  CameraMovement::ResetCameraOnChangeShipBook();
}

void Player::RemoveShipBookShip() {
  for (const ManifestPtr& item : manifest) {
    if (item->isShipBook) RemoveShip(item);
  }
}

// One coin a sailor, over all ships wherever they lie. With the boss skill 33 sailors cost 23, as
// the fraction is cut off. A fleet costs at least 1, and only a player without one pays 0.
int Player::GetCrewPayment() {
  if (!manifest) return 0;
  int wages = 0;
  for (const ManifestPtr& item : manifest) {
    if (item->IsShip()) wages += item->crew;
  }
  if (upgrade.Has(eSkill::boss)) wages = TruncateToInt(float(wages) * kBossWageShare);
  return std::max(wages, 1);
}

int Player::Deserters() {
  int total = 0;
  for (const ManifestPtr& item : manifest) {
    if (!item->IsShip()) continue;
    const int surplus = item->crew - ShipData::GetMinCrew(item->typeID);
    if (surplus < kSmallestDesertingSurplus) continue;
    // The upper bound is not drawn, so fewer than half of the surplus leave: of 10 spare sailors 4
    // at most, of 4 just one. The crew therefore stays above the least she can sail with.
    const int deserters = Random::Range(0, surplus / 2);
    item->crew -= deserters;
    total += deserters;
  }
  return total == 1 ? 2 : total;  // The report speaks of sailors in the plural.
}

void Player::WeeklyMaintanence() {
  // Buildings get the call as well as ships, since the fleet holds both.
  for (const ManifestPtr& item : manifest) item->Maintanence();
}
