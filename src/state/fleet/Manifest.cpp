/*
 * Sets up, alters and prices the record of one ship or base building. Init gives a ship her points
 * first, then fittings and guns, then a hold sized by those guns, and this order matters. Maxima
 * are not fields here: ShipData works them out from typeID and upgrades, and the hold size from
 * the guns as well, so the stored values must be brought into step after a change. With a live
 * ship attached, upgrade changes alter the record first and are then passed on to her.
 */
#include "state/fleet/Manifest.h"

#include "frame/platform/Platform.h"
#include "match/MultiplayerGame.h"
#include "sea/batteryDirection.h"
#include "ships/Ship.h"
#include "ships/ShipsManager.h"
#include "ships/eAI.h"
#include "state/Player.h"
#include "state/bases/BData.h"
#include "state/fleet/ShipData.h"
#include "state/player/SaveFields.h"
#include "world/map/Location.h"
#include "world/map/Map.h"
#include "world/names/NameGenerator.h"

namespace {

constexpr int kFirstRandomColor = 6;
constexpr int kLastRandomColor = 11;
constexpr int kUnbuiltWarehouseSize = 4;
constexpr int kDoubleShot = -1;
constexpr float kFullRepair = 1000;

// Knots that a ship gains by doing without the weight of a ram, and the drag of a sea anchor.
constexpr float kKnotsWithoutRam = 0.5f;
constexpr float kKnotsWithoutStop = 0.25f;

/// Beginners get more for a ship: by level, from 1.
constexpr std::array kSellFactorOfLevel{2.0f, 1.9f, 1.7f, 1.5f, 1.3f, 1.1f};
constexpr float kShipSellerFactor = 1.2f;

// Each is rolled by itself: with none blocked, 0.7 * 0.7 * 0.8 * 0.8, or about 31 ships in 100,
// get nothing.
constexpr std::pair<eUpgrade, int> kRandomUpgradePercent[] = {
    {eUpgrade::stay_Sail, 30}, {eUpgrade::yard_Sail, 30}, {eUpgrade::cannonFront, 20}, {eUpgrade::cannonBack, 20}};

constexpr std::array kFullEquipment{
    eUpgrade::stay_Sail, eUpgrade::yard_Sail, eUpgrade::cannonFront, eUpgrade::cannonBack, eUpgrade::hp1,
    eUpgrade::hp2,       eUpgrade::crew1,     eUpgrade::crew2,       eUpgrade::dam1,       eUpgrade::dam2,
    eUpgrade::speed,     eUpgrade::steer,     eUpgrade::reload,      eUpgrade::deadAngle1, eUpgrade::deadAngle2};

// The maxima count the upgrades held at this moment: a row's hull of 100 gives 100 a side before
// hp1 is added and 120 after.
void MakeWhole(Manifest& ship) {
  ship.hull = ship.hullLeft = ShipData::GetHull(ship);
  ship.sail = ship.sailBack = ShipData::GetSail(ship);
  ship.crew = ShipData::GetCrew(ship);
}

void FitOut(Manifest& ship) {
  const ShipDataElement& row = ShipData::Get(ship.typeID);
  // Built-in fittings go in before the guns, as HasBattery looks them up and a chaser battery
  // without its fitting gets 0 guns.
  for (const eUpgrade builtIn : row.upgrade) ship.upgrade.Add(builtIn);
  for (size_t side = 0; side < ship.guns.size(); ++side) {
    ship.guns[side] = ship.HasBattery(batteryDirection(side)) ? row.guns[side] : 0;
  }
}

void Provision(Manifest& ship) {
  ship.hold = std::make_shared<CargoHold>();
  ship.hold->Init(ShipData::GetCargoSize(ship));
  ship.hold->SetGuns(ship.GetTotalGunsCount());
  if (ShipData::IsCargo(ship.typeID)) {
    ship.hold->FillFloatingCargo();
  } else if (ShipData::IsWhaler(ship.typeID)) {
    ship.hold->FillWhalerCargo();
  } else {
    ship.hold->FillMilitary();
  }
}

void LowerTo(int maximum, std::initializer_list<int*> values) {
  for (int* value : values) *value = std::min(*value, maximum);
}

}  // namespace

Manifest::Manifest() : aiType(eAI::stay) {}

ManifestPtr Manifest::NewShip(int shipTypeID) {
  // AddUpgrade and SpawnShip call shared_from_this, which throws unless a shared_ptr owns the
  // item.
  auto item = std::make_shared<Manifest>();
  item->Init(eManifest::ship, shipTypeID);
  return item;
}

void Manifest::Init(eManifest kind, int kindID) {
  type = kind;
  typeID = kindID;
  upgrade.Init();
  area = Player::area;
  if (!IsShip()) {
    RestoreBuildingName();
    // Other buildings leave with a null hold.
    if (eBuilding(typeID) != eBuilding::Warehouse) return;
    hold = std::make_shared<CargoHold>();
    hold->Init(kUnbuiltWarehouseSize);
    return;
  }

  uid = DrawClockUID(1000);
  MakeWhole(*this);  // Before the built-in upgrades, whose extra points must be paid for as repairs.
  FitOut(*this);
  myName = NameGenerator::Get();
  Provision(*this);
  color = Random::Range(kFirstRandomColor, kLastRandomColor + 1);
}

// A building's save field carries no name, so loading calls this once typeID is read.
void Manifest::RestoreBuildingName() {
  if (!IsShip()) myName = BData::GetName(eBuilding(typeID));
}

void Manifest::DespawnShip() {
  if (!ship) return;
  ShipsManager::Remove(ship);
  ship->object->Destroy();
}

bool Manifest::HasSailCrew() const { return crew >= ShipData::GetMinCrew(typeID); }

// CheckCrew may later clear activeShip alone, so toldToStay still tells an order to stay from a
// lack of hands.
void Manifest::Order(bool toSail) {
  activeShip = toSail;
  toldToStay = !toSail;
}

void Manifest::CheckCrew() {
  // At sea an undermanned ship stays active. Anywhere else the flag is cleared, and this method
  // does not set it again when hands join.
  const bool atSea = ship && !Player::IsInBaseOrTown();
  if (!atSea && !HasSailCrew()) activeShip = false;
}

// Compares sums, not single values. With maxima of 100 hull and 50 sail and 20 gun places a whole
// ship makes 320, so one missing gun, at 319, already counts as damage. Crew is left out.
bool Manifest::IsShipDamaged() const {
  const int allGuns =
      ShipData::Get(typeID).GetTotalGunsCount(upgrade.Has(eUpgrade::cannonFront), upgrade.Has(eUpgrade::cannonBack));
  return hull + hullLeft + sail + sailBack + GetTotalGunsCount() <
         2 * (ShipData::GetHull(*this) + ShipData::GetSail(*this)) + allGuns;
}

// A type with 100 berths wants 5 hands; with 2 aboard, each side and each end loses 3 points, but
// none falls below 1.
void Manifest::Maintanence() {
  if (!IsShip()) return;
  const int missingHands = ShipData::GetMaintanenceCrew(typeID) - crew;
  if (missingHands <= 0) return;
  for (int* points : {&sail, &sailBack, &hull, &hullLeft}) *points = std::max(*points - missingHands, 1);
}

Vec3 Manifest::CalcMaxSpeed(int shipTypeID) const { return CalcMaxSpeed(ShipData::Get(shipTypeID)); }

Vec3 Manifest::CalcMaxSpeed(const ShipDataElement& row) const {
  Vec3 speed = row.speed;
  if (!IsShip()) return speed;
  if (upgrade.Has(eUpgrade::speed)) speed *= Vec3(1.1f, 1.1f, 1);
  if (upgrade.Has(eUpgrade::yard_Sail)) speed.x *= 1.2f;
  if (upgrade.Has(eUpgrade::stay_Sail)) speed.y *= 1.2f;
  if (upgrade.Has(eUpgrade::steer)) speed.z *= 1.3f;

  const auto doesWithout = [&](eUpgrade id) { return !upgrade.Has(id) && !row.HasBlockedUpgrade(id); };
  // Added after the factors so that upgrades do not multiply them: 10 knots with speed and
  // yard_Sail make 13.2, then 13.95 without ram and stop. A type that cannot carry the fitting
  // gains nothing by its absence.
  if (doesWithout(eUpgrade::ram)) speed.x += kKnotsWithoutRam;
  if (doesWithout(eUpgrade::stop)) speed.x += kKnotsWithoutStop;
  return speed;
}

void Manifest::UpdateCargoSize() {
  // A warehouse is passed over, as its typeID is no ship type.
  if (hold && IsShip()) hold->SetSize(ShipData::GetCargoSize(*this));
}

int Manifest::PortFee() const { return ShipData::GetPortFee(typeID); }

float Manifest::GetUpgradePriceMul() const { return ShipData::GetUpgradePriceMul(typeID); }

int Manifest::GetFlatSellPrice() const {
  return TruncateToInt(2.5f * float(GetTotalGunsCount()) + float(hull + hullLeft + sail + sailBack));
}

int Manifest::GetSellPrice() const {
  // Level 1 is index 0. A level below 1 turns into a huge index and, like one above 6, finds no
  // factor in the table.
  const auto levelIndex = size_t(Player::GetLevel() - 1);
  // The help for beginners is for prizes. On a ship from a store that takes gold he would make a profit.
  const bool boughtForGold = Platform::inappsForGold && !inAppPurchaseInfo.empty();
  const bool helped = levelIndex < kSellFactorOfLevel.size() && !boughtForGold;
  float factor = helped ? kSellFactorOfLevel[levelIndex] : 1;
  if (Player::upgrade.Has(eSkill::shipSeller)) factor *= kShipSellerFactor;
  // The market is where the player is, not where the ship lies: size 1 halves the price, size 3
  // gives 0.9 of it.
  if (const Location* market = Map::GetLocation(Player::area)) factor *= 0.2f * float(market->size) + 0.3f;
  return TruncateToInt(factor * float(GetFlatSellPrice()));
}

int Manifest::GetBuyPrice() const {
  // Needs a hold, so it is for ships. One that is not military, with a flat price of 452 and a
  // hold of 505, costs 50 + 1356 = 1406.
  return hold->GetSize() / 10 + GetFlatSellPrice() * (ShipData::IsMilitary(typeID) ? 5 : 3);
}

void Manifest::SetGuns(batteryDirection side, int count) {
  guns.at(size_t(side)) = count;
  UpdateCargoSize();
}

bool Manifest::HasBattery(batteryDirection side) const {
  if (side == batteryDirection::front) return upgrade.Has(eUpgrade::cannonFront);
  if (side == batteryDirection::back) return upgrade.Has(eUpgrade::cannonBack);
  return side == batteryDirection::right || side == batteryDirection::left;
}

void Manifest::RemoveGunsWithoutBattery() {
  for (size_t side = 0; side < guns.size(); ++side) {
    if (!HasBattery(batteryDirection(side))) guns[side] = 0;
  }
}

// The first side with room takes the gun, so repeated calls fill the right broadside before the
// left. The hold's size is left as it was.
bool Manifest::AddCannon() {
  return AddCannon(batteryDirection::right) || AddCannon(batteryDirection::left) ||
         AddCannon(batteryDirection::front) || AddCannon(batteryDirection::back);
}

bool Manifest::AddCannon(batteryDirection side) {
  if (!HasBattery(side) || GetGunsCount(side) >= ShipData::Get(typeID).GetGunsCount(side)) return false;
  ++guns[size_t(side)];
  return true;
}

void Manifest::SetBatteryAmmo(batteryDirection side, eCargo ammo, bool doubleShot) {
  // Only round shot can be doubled; for other ammo the wish is dropped.
  batteryAmmoType.at(size_t(side)) = doubleShot && ammo == eCargo::ball ? kDoubleShot : int(ammo);
}

eCargo Manifest::GetBatteryAmmo(batteryDirection side, bool& doubleShot) const {
  const int stored = batteryAmmoType.at(size_t(side));
  doubleShot = stored < 0;
  return doubleShot ? eCargo::ball : eCargo(stored);
}

void Manifest::AddUpgrade(eUpgrade id) {
  using enum eUpgrade;
  upgrade.Add(id);
  if (id == cargo1 || id == cargo2) UpdateCargoSize();
  if (!ship) return;
  for (const bool otherSide : {false, true}) {
    if (id == hp1 || id == hp2) ship->RepairHull(otherSide, kFullRepair);
    if (id == sail1 || id == sail2) ship->RepairSail(otherSide, kFullRepair);
  }
  if (id == cannonFront) ship->ActivateBattery(batteryDirection::front);
  if (id == cannonBack) ship->ActivateBattery(batteryDirection::back);
  ship->AddManifest(shared_from_this());
}

void Manifest::RemoveUpgrade(eUpgrade id) {
  using enum eUpgrade;
  upgrade.Remove(id);
  // Guns go first, because the hold size worked out next depends on how many are left.
  RemoveGunsWithoutBattery();
  UpdateCargoSize();
  if (!ship) return;
  // Only lowers: 140 points drop to a new maximum of 100, while a damaged side with 80 keeps its
  // 80.
  if (id == hp1 || id == hp2) LowerTo(ShipData::GetHull(*this), {&hull, &hullLeft});
  if (id == sail1 || id == sail2) LowerTo(ShipData::GetSail(*this), {&sail, &sailBack});
  if (id == crew1 || id == crew2) LowerTo(ShipData::GetCrew(*this), {&crew});
  if (id == cannonFront) ship->DeactivateBattery(batteryDirection::front);
  if (id == cannonBack) ship->DeactivateBattery(batteryDirection::back);
  ship->UpdateAfterRemovedUpgrades();
}

void Manifest::AddRandomUpgrades() {
  for (const auto& [id, percent] : kRandomUpgradePercent) {
    if (ShipData::Get(typeID).HasBlockedUpgrade(id)) continue;
    // All players of a match must equip the ship alike.
    const int roll = MultiplayerGame::instance ? MultiplayerGame::instance->Rand() % 100 : Random::Range(0, 100);
    if (roll < percent) upgrade.Add(id);
  }
}

void Manifest::AddAllUpgrades() {
  for (const eUpgrade id : kFullEquipment) {
    if (!ShipData::Get(typeID).HasBlockedUpgrade(id)) upgrade.Add(id);
  }
  // After the upgrades this time, unlike in Init, so the extra points come with them.
  MakeWhole(*this);
}
