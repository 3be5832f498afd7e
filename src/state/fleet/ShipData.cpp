/*
 * Loads the table of ship types and answers for them by id. Rows loads the table on first use,
 * Find and Get look a row up through it, and the other queries build on these. Maxima and hold
 * size, which upgrades and guns change, take a Manifest and are worked out afresh at each call.
 * Once loaded, the rows stay unchanged, so the references and pointers handed out remain good.
 */
#include "state/fleet/ShipData.h"

#include "state/Player.h"
#include "state/fleet/Manifest.h"
#include "state/fleet/ShipClass.h"
#include "ui/text/Trl.h"

/// A ship type as the table writes it; the rest follows from the id.
struct ShipTypeEntry {
  int id = 0;
  Vec3 speed;
  float deadAngle = 20;
  int crew = 0;
  int hull = 15;
  int sail = 10;
  int cargo = 8;
  // One broadside, then the two chaser batteries: {10, 2, 1} becomes 10, 10, 2, 1 in RowOf.
  std::array<int, 3> guns{};
  float deck = 0;
  float steam = 0;
  float head = 0;
  std::vector<eUpgrade> builtIn;
  std::vector<eUpgrade> blocked;
};
RECORD(ShipTypeEntry, FIELDS(id, speed, deadAngle, crew, hull, sail, cargo, guns, deck, steam, head, builtIn, blocked));

namespace {

// An id is the class times 100 plus the variant: 1282 is class 12, variant 82, and so premium.
constexpr int kVariantsPerClass = 100;
constexpr int kFirstMilitaryVariant = 50;
constexpr int kFirstPremiumVariant = 80;
constexpr int kCargoPerMissingGun = 15;
constexpr int kHeaviestCountedHull = 200;
constexpr int kRenamePrice = 5;

std::vector<ShipDataElement> rows;

eShipPurpose PurposeOf(int id) {
  // Ids below 100 are cargo whatever their variant, so 85 would not be premium.
  if (id < kVariantsPerClass) return eShipPurpose::cargo;
  const int variant = id % kVariantsPerClass;
  if (variant >= kFirstPremiumVariant) return eShipPurpose::premium;
  return variant >= kFirstMilitaryVariant ? eShipPurpose::military : eShipPurpose::civil;
}

ShipDataElement RowOf(const ShipTypeEntry& entry) {
  // A class number that the class table lacks makes ShipClass::Of throw, which stops the loading.
  const auto type = eShipType(entry.id / kVariantsPerClass);
  return {.id = entry.id,
          .type = type,
          .purpose = PurposeOf(entry.id),
          .speed = entry.speed,
          .steamSpeed = entry.steam,
          .deadAngle = entry.deadAngle,
          .Crew = entry.crew,
          .hull = entry.hull,
          .sail = entry.sail,
          .cargo = entry.cargo,
          .portFee = ShipClass::Of(type).portFee,
          .guns = {entry.guns[0], entry.guns[0], entry.guns[1], entry.guns[2]},
          .upgrade = entry.builtIn,
          .blockUpgrade = entry.blocked,
          .modelName = fmt::format("Ships/{}", entry.id),
          .addHeadHeight = entry.head,
          .barrelPosY = entry.deck};
}

/// One line for each class. Premium ships count only in a class that has no others.
std::string SummaryColumn(const std::function<int(const ShipDataElement&)>& figure) {
  std::string column;
  for (int type = int(eShipType::sloop); type < kShipClasses; ++type) {
    std::vector<int> ordinary, premium;
    for (const ShipDataElement& row : rows) {
      if (row.type == eShipType(type))
        (row.purpose == eShipPurpose::premium ? premium : ordinary).push_back(figure(row));
    }
    if (const std::vector<int>& figures = ordinary.empty() ? premium : ordinary; !figures.empty()) {
      const auto [least, most] = std::ranges::minmax(figures);
      // Figures of 80, 120 and 100 give "80-120"; a figure shared by all stands alone.
      column += least == most ? std::to_string(least) : fmt::format("{}-{}", least, most);
    }
    // Added for a class without ships too, so that the lines of all columns match up.
    column += '\n';
  }
  return column;
}

float Upgraded(int base, const Manifest& item, eUpgrade first, eUpgrade second) {
  // The second level replaces the first and is not put on top of it: 100 makes 120 with the first,
  // 140 with the second. The result keeps its fraction, since some callers round and others
  // truncate.
  return float(base) * (item.upgrade.Has(second) ? 1.4f : item.upgrade.Has(first) ? 1.2f : 1);
}

// Types not listed count with their present hull, so for them only the rounding differs between
// then and now.
int FormerHull(const ShipDataElement& row) {
  switch (row.id) {
    case ShipData::piratesThreeDecker: return 350;
    case 1081: return 320;
    case 1181:
    case 1182: return 300;
    case 1051: return 250;
    default: return row.hull;
  }
}

int FormerSail(const ShipDataElement& row) {
  switch (row.id) {
    case ShipData::piratesThreeDecker: return 200;
    case 1081: return 180;
    case 1181:
    case 1182:
    case 1051: return 150;
    case 1151: return 120;
    default: return row.sail;
  }
}

}  // namespace

void ShipData::Initiate() {
  if (IsReady()) return;
  for (const ShipTypeEntry& entry : ReadTable<ShipTypeEntry>("ships")) rows.push_back(RowOf(entry));
  hullText = SummaryColumn(&ShipDataElement::hull);
  sailText = SummaryColumn(&ShipDataElement::sail);
  crewText = SummaryColumn(&ShipDataElement::Crew);
  cargoText = SummaryColumn(&ShipDataElement::cargo);
  broadsideText = SummaryColumn(&ShipDataElement::GetBroadsideRatio);
  cannonText = SummaryColumn([](const ShipDataElement& row) { return row.GetTotalGunsCount(true, true); });
}

bool ShipData::IsReady() { return !rows.empty(); }

const std::vector<ShipDataElement>& ShipData::Rows() {
  Initiate();
  return rows;
}

const ShipDataElement* ShipData::Find(int id) {
  const auto found = std::ranges::find(Rows(), id, &ShipDataElement::id);
  return found == rows.end() ? nullptr : &*found;
}

// A strange id is logged and answered with the second row, so the caller gets the figures of
// another type. Where an unknown id must be told apart, ask Find.
const ShipDataElement& ShipData::Get(int id) {
  if (const ShipDataElement* row = Find(id)) return *row;
  Log::Error("Ship id not found: {}", id);
  return rows.at(1);
}

int ShipData::GetShipsCount() { return int(Rows().size()); }

// A negative index turns into a huge size_t and gives 0, like one past the end.
int ShipData::GetIDByIndex(int index) { return size_t(index) < Rows().size() ? rows[size_t(index)].id : 0; }

int ShipData::GetIDByType(eShipType type) {
  const auto found = std::ranges::find(Rows(), type, &ShipDataElement::type);
  return found == rows.end() ? 0 : found->id;
}

eShipType ShipData::GetTypeByID(int id) { return Get(id).type; }

const std::string& ShipData::GetModel(int id) { return Get(id).modelName; }

Object* ShipData::SpawnShip(int typeID, Vec3 pos) {
  Object* ship = Templates::Spawn(GetModel(typeID), pos);
  ship->SetActive(true);
  return ship;
}

std::string ShipData::GetTypeName(int id) { return GetClassName(GetTypeByID(id)); }

std::string ShipData::GetClassName(eShipType type) {
  // The word double is a C++ keyword and cannot name an enumerator, but the text key uses it.
  return Trl::Get("tShipType_" + (type == eShipType::dbl ? "double" : EnumName(type)));
}

// PurposeOf only does sums on the number, so without Find an id such as 1255 would pass even if no
// ship had it.
bool ShipData::IsMilitary(int id) { return Find(id) && PurposeOf(id) == eShipPurpose::military; }

bool ShipData::IsCargo(int id) { return GetTypeByID(id) == eShipType::cargo; }

bool ShipData::IsWhaler(int id) { return GetTypeByID(id) == eShipType::whaler; }

int ShipData::GetPortFee(int id) { return Get(id).portFee; }

// A hull of 100 gives 2, and from 200 up it stays at 4.
float ShipData::GetRamDamage(int id) { return float(std::min(Get(id).hull, kHeaviestCountedHull)) / 50; }

float ShipData::GetUpgradePriceMul(int id) { return float(std::min(Get(id).hull, kHeaviestCountedHull)) * 0.04f; }

int ShipData::GetRenamePrice(int /*id*/) { return kRenamePrice; }

Vec3 ShipData::GetSpeed(int id) { return Get(id).speed; }

int ShipData::GetMinCrew(int id) { return RoundToInt(0.35f * float(Get(id).Crew)); }

// The 1 is added before rounding, so even 10 berths, at 1.4, call for 1 hand.
int ShipData::GetMaintanenceCrew(int id) { return RoundToInt(0.04f * float(Get(id).Crew) + 1); }

int ShipData::GetTierFromTypeID(bool multiplayer, int id) {
  // The ships named here leave the tier of their class in multiplayer only; otherwise the class
  // decides.
  if (multiplayer && (id == 1282 || id == 1285 || id == 1286 || id == 2781)) return tierMulti6Premium;
  if (multiplayer && (id == 1052 || id == 1053)) return 4;
  return tier[size_t(GetTypeByID(id))];
}

int ShipData::GetTierFromTypeID(int id) { return GetTierFromTypeID(Player::IsInMultiplayerMode(), id); }

std::string ShipData::GetTierName(int ofTier) { return std::to_string(ofTier); }

int ShipData::GetMaxTier() { return Player::IsInMultiplayerMode() ? tierMulti6Premium : std::ranges::max(tier); }

int ShipData::GetHull(const Manifest& item) {
  return RoundToInt(Upgraded(Get(item.typeID).hull, item, eUpgrade::hp1, eUpgrade::hp2));
}

int ShipData::GetSail(const Manifest& item) {
  return RoundToInt(Upgraded(Get(item.typeID).sail, item, eUpgrade::sail1, eUpgrade::sail2));
}

int ShipData::GetCrew(const Manifest& item) {
  return RoundToInt(Upgraded(Get(item.typeID).Crew, item, eUpgrade::crew1, eUpgrade::crew2));
}

int ShipData::GetCargoSize(const Manifest& item) {
  const ShipDataElement& row = Get(item.typeID);
  const int gunPlaces =
      row.GetTotalGunsCount(item.upgrade.Has(eUpgrade::cannonFront), item.upgrade.Has(eUpgrade::cannonBack));
  const int missingGuns = std::max(gunPlaces - item.GetTotalGunsCount(), 0);
  // The upgrade factor applies to the row's cargo alone. Cargo 200 with cargo1 makes 240, and 16
  // guns in 20 places add 4 * 15 = 60, in all 300.
  return RoundToInt(Upgraded(row.cargo, item, eUpgrade::cargo1, eUpgrade::cargo2)) + missingGuns * kCargoPerMissingGun;
}

int ShipData::GetHullBefore72Rebalansing(const Manifest& item) {
  // Truncates where GetHull rounds: 18 with hp1 makes 21.6, once 21 and now 22. Loading uses this
  // to see whether a saved ship was whole.
  return TruncateToInt(Upgraded(FormerHull(Get(item.typeID)), item, eUpgrade::hp1, eUpgrade::hp2));
}

int ShipData::GetSailBefore72Rebalansing(const Manifest& item) {
  return TruncateToInt(Upgraded(FormerSail(Get(item.typeID)), item, eUpgrade::sail1, eUpgrade::sail2));
}

bool ShipData::IsPremium(const Manifest& item, bool retDutchFlutePremium) {
  // A flute counts as premium only if the caller asks for it and this very one carries purchase
  // info.
  const bool boughtFlute = retDutchFlutePremium && item.typeID == dutchFlute && !item.inAppPurchaseInfo.empty();
  return Find(item.typeID) && (PurposeOf(item.typeID) == eShipPurpose::premium || boughtFlute);
}

std::string ShipData::GetBroadsideRatioText(const Manifest& item) { return Get(item.typeID).GetBroadsideRatioText(); }

// An unknown typeID gets the rank that goes with the row Get falls back on.
int ShipData::GetShipMinRank(const Manifest& item) { return ShipClass::Of(GetTypeByID(item.typeID)).minRank; }

int ShipData::GetShipMaxRank(const Manifest& item) { return ShipClass::Of(GetTypeByID(item.typeID)).maxRank; }
