/*
 * Prices, builds, upgrades and runs the buildings of a base, using a table read once on first use.
 * Rules are looked up by building type, while a building's own state, such as its level, clock and
 * hold, lives in its Manifest. Process turns elapsed weeks into gold or goods, and Deliver sells
 * the goods or stores them. Prices, the warehouse and the waste reports depend on Player::area or
 * the current base, so that must be the building's base when these run.
 */
#include "state/bases/BData.h"

#include "state/Player.h"
#include "state/cargo/Cargo.h"
#include "state/fleet/Manifest.h"
#include "ui/text/Trl.h"
#include "world/map/Map.h"

/// One row of the table of buildings.
struct BuildingKind {
  eBuilding type = eBuilding::num;
  int bPrice = 0;
  int uPrice = 0;
  // Covers both prices: when set, they are flat ruby amounts that skip the base multiplier, the
  // mayor's factor and the growth by level.
  bool uRubinPrice = false;
  eBuilding prevRequired = eBuilding::num;
  int production = 1;
  // The value num means that the building makes no goods.
  eCargo makes = eCargo::num;
  bool earnsGold = false;
};
RECORD(BuildingKind, FIELDS(type, bPrice, uPrice, uRubinPrice, prevRequired, production, makes, earnsGold));

namespace {

constexpr int kDaysPerWeek = 7;
constexpr int kWarehouseSizePerLevel = 3000;
constexpr float kMayorPriceFactor = 0.75f;
constexpr int kGuildPercentPerLevel = 3;

const std::vector<BuildingKind>& Kinds() {
  static const std::vector<BuildingKind> kinds = ReadTable<BuildingKind>("buildings");
  return kinds;
}

BuildingKind KindOf(eBuilding type) {
  const auto found = std::ranges::find(Kinds(), type, &BuildingKind::type);
  // An unknown type yields a default row, whose type is num, whose prices are 0 and whose
  // production is 1, so callers never handle a missing entry.
  return found == Kinds().end() ? BuildingKind() : *found;
}

BuildingKind KindOf(const Manifest& building) { return KindOf(eBuilding(building.typeID)); }

/// A mayor pays the same in every base.
int LocalPrice(int price) {
  return TruncateToInt(float(price) * (Player::upgrade.Has(eSkill::mayor) ? kMayorPriceFactor : BData::CostMul()));
}

/// Advances the building's clock by whole weeks, and tells how many.
int TakeFinishedWeeks(Manifest& building) {
  // A clock ahead of today is pulled back, so the week count can't be negative.
  building.b_day = std::min(building.b_day, Player::day);
  const int weeks = (Player::day - building.b_day) / kDaysPerWeek;
  // Leftover days stay on the clock: from day 3 to day 20 gives 2 weeks and moves it to 17,
  // keeping 3 days towards the next week.
  building.b_day += weeks * kDaysPerWeek;
  return weeks;
}

/// One report names all that this base has made in vain.
void ReportWaste(eCargo good, int count) {
  std::vector<std::string>& reports = Player::independentMissionsReport;
  const std::string opening = Trl::GetFormat("tWarehouseFull", Map::GetLocationName(Player::area));
  // Only the last report is checked; the base's name in the opening makes another base start its
  // own entry.
  if (reports.empty() || !reports.back().starts_with(opening)) reports.push_back(opening);
  reports.back() += fmt::format("\n{}: {}", Cargo::GetName(good), count);
}

/// Returns the gold, if the goods were sold instead of stored.
int Deliver(CargoHold& warehouse, eCargo good, int count) {
  // An automatic sale bypasses the warehouse, so a full one wastes nothing here.
  if (Player::GetMerchantGuildManifestInThisBase() && Player::IsShopInThisBase() && warehouse.GetMerchantAuto(good)) {
    Player::AddInfoMerchantsAutoCargo(good, count);
    return count * Cargo::SellPrice(good);
  }
  if (const int wasted = warehouse.Add(good, count); wasted > 0) ReportWaste(good, wasted);
  return 0;
}

}  // namespace

std::string BData::GetName(eBuilding type) {
  return KindOf(type).type == eBuilding::num ? "" : Trl::Get("t" + EnumName(type));
}

eBuilding BData::PrevRequired(eBuilding type) { return KindOf(type).prevRequired; }

bool BData::IsPaidInRubies(eBuilding type) { return KindOf(type).uRubinPrice; }

float BData::CostMul() { return Player::IsExtraBaseReward(Player::area) ? 1 : 1 + 0.25f * float(Player::area); }

int BData::BCost(eBuilding type) {
  const BuildingKind kind = KindOf(type);
  return kind.uRubinPrice ? kind.bPrice : LocalPrice(kind.bPrice);
}

int BData::UCost(eBuilding type, int level) {
  const BuildingKind kind = KindOf(type);
  // The factor is 1 at level 1, 1.8 at level 2 and 2.6 at level 3. The result is truncated before
  // the local price is applied.
  return kind.uRubinPrice ? kind.uPrice : LocalPrice(TruncateToInt(float(kind.uPrice) * (float(level - 1) * 0.8f + 1)));
}

bool BData::CanUpgrade(eBuilding /*type*/, int level) {
  // The stronger skill is tested first, as its cap of 6 replaces the 5. The level passed in is the
  // current one, so without either skill level 2 may still rise to 3.
  const int cap = Player::upgrade.Has(eSkill::governor2) ? 6 : Player::upgrade.Has(eSkill::governor) ? 5 : 3;
  return level < cap;
}

ManifestPtr BData::Construct(eBuilding type) {
  auto building = std::make_shared<Manifest>();
  building->Init(eManifest::building, int(type));
  building->b_day = Player::day;
  if (building->hold) building->hold->Init(kWarehouseSizePerLevel);
  return building;
}

void BData::Upgrade(Manifest& building) {
  ++building.b_level;
  if (building.hold) building.hold->ExpandBy(kWarehouseSizePerLevel);
}

void BData::Demolish(Manifest& building) {
  building.b_level = 0;
  building.area = -1;
}

int BData::Production(eBuilding type) { return KindOf(type).production; }

int BData::Production(const Manifest& building) {
  const BuildingKind kind = KindOf(building);
  if (kind.type == eBuilding::MerchantGuild) return kind.production + kGuildPercentPerLevel * (building.b_level - 1);
  if (kind.type == eBuilding::ConstructionOffice) return kind.production * building.b_level;
  // Each level above the first adds half the base output. Multiplying before halving matters: 5 at
  // level 2 gives 15 / 2 = 7.
  return kind.production * (building.b_level + 1) / 2;
}

int BData::ProdAmountOfType(const Manifest& building, int column) {
  constexpr std::array kGoodsColumns{eCargo::sailCloth, eCargo::cotton, eCargo::wood, eCargo::rum, eCargo::ball};
  const BuildingKind kind = KindOf(building);
  const auto goods = size_t(column - 1);
  const bool belongs =
      column == 0 ? kind.earnsGold : goods < kGoodsColumns.size() && kind.makes == kGoodsColumns[goods];
  return belongs ? Production(building) : 0;
}

int BData::Progress(const Manifest& building) { return (Player::day - building.b_day) * 100 / kDaysPerWeek; }

bool BData::IsCargoProducedInBuilding(eCargo type) {
  // Rows without goods hold num too, so num must be ruled out first.
  return type != eCargo::num && std::ranges::count(Kinds(), type, &BuildingKind::makes) > 0;
}

int BData::Process(Manifest& building) {
  const BuildingKind kind = KindOf(building);
  if (!kind.earnsGold && kind.makes == eCargo::num) return 0;
  const int weeks = TakeFinishedWeeks(building);
  if (weeks == 0) return 0;
  const ManifestPtr warehouse = Player::GetWarehouseManifestInThisBase();
  if (!warehouse || !warehouse->hold) {
    Log::Error("Warehouse not found in area: {}", Player::area);
    return 0;
  }

  Player::RaiseChangesCounter();
  const int count = Production(building) * weeks;
  if (kind.earnsGold) {
    // Gold is credited here, so 0 is returned to keep it apart from the sale proceeds that Deliver
    // hands back uncredited.
    Player::AddGold(count);
    return 0;
  }
  const bool suppliesFort = kind.type == eBuilding::Forge && Player::GetFortLevel() >= 1;
  return Deliver(*warehouse->hold, kind.makes, suppliesFort ? count / 2 : count);
}

int BData::GetShipyardRecycleCargoCount(const Manifest& shipyard, eCargo /*item*/, int count) {
  const int level = shipyard.b_level;
  if (eBuilding(shipyard.typeID) != eBuilding::Shipyard || level < 2) return count;
  // The flat bonus helps small counts: at level 3, 2 items give max(2, 4) = 4, while 40 give
  // max(48, 42) = 48.
  return std::max(count * (level + 9) / 10, count + level - 1);
}
