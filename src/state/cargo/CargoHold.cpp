/*
 * Keeps the amounts of a hold within its capacity, fills the holds of generated ships and stocks
 * the shops. Additions go through Add or AddToMission, which cut them to the free space, so the
 * fills can ask for more than there is room for. Size and guns must be set before a fill, since
 * both decide the amounts. SetHold checks nothing, and StartShop uses it to write the stock
 * directly. The save functions write and read the fields in one fixed order.
 */
#include "state/cargo/CargoHold.h"

#include <ranges>
#include <utility>

#include "state/Player.h"
#include "state/cargo/Cargo.h"
#include "state/player/SaveFields.h"
#include "world/map/Location.h"
#include "world/map/Map.h"

namespace {

constexpr int kShopSize = 500000;
constexpr float kMultiplayerStockFactor = 5;
constexpr int kDaysPerWeek = 7;

// Counts from the whole size, not from the free space; Add trims what no longer fits.
int UnitsToFill(const CargoHold& hold, eCargo type) { return hold.size / Cargo::GetWeight(type); }

/// A random amount from `least` units up to a share of the whole hold.
void AddUpToShare(CargoHold& hold, eCargo type, float least, float share) {
  // With size 2000 and a share of 0.2, wood at weight 40 comes to at most 400 / 40 = 10 units.
  hold.Add(type, TruncateToInt(Random::Range(least, float(hold.size) * share / float(Cargo::GetWeight(type)))));
}

void AddLargeLot(CargoHold& hold, eCargo type) {
  // A quarter to half of a full load: size 2000 holds 66 units of rum, so 16 to about 33.
  hold.Add(type, Random::Range(UnitsToFill(hold, type) / 4, UnitsToFill(hold, type) / 2));
}

void AddSmallLot(CargoHold& hold, eCargo type) { hold.Add(type, Random::Range(1, UnitsToFill(hold, type) / 4)); }

/// Every trader carries some shot and a large lot of whatever is scarce this month.
void FillTrader(CargoHold& hold, int shotPerGun, int otherLots, void (*addLot)(CargoHold&, eCargo)) {
  hold.Clear();
  // Shot goes in first, while the hold is empty, so that the lots cannot crowd it out.
  for (const eCargo shot : {eCargo::ball, eCargo::chainball}) hold.Add(shot, hold.shipGuns * shotPerGun);
  AddLargeLot(hold, Cargo::GetEventExpensiveCargo());
  for (int i = 0; i < otherLots; ++i) addLot(hold, Cargo::GetRandomCivilCargo());
}

float TownStockFactor() {
  const Location* town = Map::GetLocation(Player::area);
  switch (town ? town->size : eLocSize::med) {
    case eLocSize::capital: return 3;
    case eLocSize::big: return 2;
    case eLocSize::small: return 0.5f;
    default: return 1;
  }
}

int ShopStock(eCargo type, bool multiplayer) {
  // A dear or scarce good is sold out in single player, so he has to bring it from elsewhere.
  if (!multiplayer && (Cargo::IsExpensive(type) || type == Cargo::GetEventExpensiveCargo())) return 0;
  const float factor = multiplayer ? kMultiplayerStockFactor : TownStockFactor();
  const int usual = Cargo::shopCount[size_t(type)];
  // The day shifts the stock by 0 to 6 units. Rum on day 10 has 45 + (10 + 27) % 7 = 47, which a
  // big town doubles to 94; where rum is cheap it is 2 * (45 + 0) = 90 before the town's factor.
  const int units = Cargo::IsCheap(type) ? 2 * (usual + (Player::day + 2 * int(type)) % kDaysPerWeek)
                                         : usual + (Player::day + 3 * int(type)) % kDaysPerWeek;
  return TruncateToInt(factor * float(units));
}

}  // namespace

void CargoHold::Init(int capacity) {
  size = capacity;
  Clear();
}

void CargoHold::Copy(const CargoHold& other) {
  CopyCargoFromMultiplayer(other);
  missionHold = other.missionHold;
}

// The mission goods already in this hold stay as they are. Neither copy touches the open grid or
// the shop's state.
void CargoHold::CopyCargoFromMultiplayer(const CargoHold& other) {
  shipGuns = other.shipGuns;
  size = other.size;
  hold = other.hold;
  merchantAuto = other.merchantAuto;
}

int CargoHold::GetCount(eCargo type) const {
  // The check lets callers ask about `num`, which counts as 0; GetHold has no such check.
  return Slot(type) < hold.size() ? GetHold(type) + GetMissionHold(type) : 0;
}

int CargoHold::GetTotalWeight() const {
  int weight = 0;
  for (int good = 0; good < kCargoKinds; ++good) weight += Cargo::GetWeight(eCargo(good), GetCount(eCargo(good)));
  return weight;
}

int CargoHold::GetFreeSpaceFor(eCargo type) const { return GetFreeSpace() / Cargo::GetWeight(type); }

int CargoHold::GetTotalSellCargoValue() const {
  int value = 0;
  for (int good = 0; good < kCargoKinds; ++good) value += GetCount(eCargo(good)) * Cargo::SellPrice(eCargo(good));
  return value;
}

std::string CargoHold::CargoText() const {
  std::string text;
  for (const eCargo good : EnumValues<eCargo>()) {
    if (GetCount(good) > 0) text += fmt::format("{} {}, ", EnumName(good), GetCount(good));
  }
  return text;
}

int CargoHold::Add(eCargo type, int amount) {
  // Throws for `num`, before anything has changed.
  int& plain = hold.at(Slot(type));
  if (amount > 0) {
    // With 100 free and rum at weight 30, adding 5 stores 3 and returns 2. The clamp to 0 matters
    // when the hold is overfull and the free space is negative.
    const int fits = Clamp(GetFreeSpaceFor(type), 0, amount);
    plain += fits;
    return amount - fits;
  }
  const int fromMission = std::min(-amount, GetMissionHold(type));
  missionHold[Slot(type)] -= fromMission;
  // With 4 plain and 3 mission units, removing 5 takes the 3 and leaves 4 - 5 + 3 = 2. Removing
  // more than there is empties both and still returns 0, so a caller who needs the full amount
  // must check GetCount first.
  plain = std::max(plain + amount + fromMission, 0);
  return 0;
}

int CargoHold::AddToMission(eCargo type, int amount) {
  // A removal goes through Add and so can reach the plain goods too.
  if (amount <= 0) return Add(type, amount);
  const int fits = Clamp(GetFreeSpaceFor(type), 0, amount);
  missionHold.at(Slot(type)) += fits;
  return amount - fits;
}

void CargoHold::Clear() {
  hold.fill(0);
  missionHold.fill(0);
  merchantAuto.fill(false);
}

void CargoHold::ClearCargo(eCargo type) { hold.at(Slot(type)) = missionHold.at(Slot(type)) = 0; }

void CargoHold::FillMilitary() {
  Clear();
  for (const eCargo shot : {eCargo::ball, eCargo::chainball, eCargo::crewball}) Add(shot, shipGuns * 8);
  for (const eCargo stores : {eCargo::wood, eCargo::sailCloth}) AddUpToShare(*this, stores, 0, 0.2f);
}

void CargoHold::FillMerchant() { FillTrader(*this, 5, 1, AddSmallLot); }

void CargoHold::FillEscortedMerchant() { FillTrader(*this, 6, 3, AddSmallLot); }

void CargoHold::FillTaxShip() { FillTrader(*this, 7, 3, AddLargeLot); }

void CargoHold::FillWhalerCargo() {
  Clear();
  Add(eCargo::ball, shipGuns * 5);
  // Asks for a whole hold of oil and gets what the shot has left free, so the shot must come
  // first.
  Add(eCargo::oil, UnitsToFill(*this, eCargo::oil));
}

void CargoHold::FillFloatingCargo() {
  Clear();
  AddUpToShare(*this, Cargo::GetFloatingExpensiveCargo(), 1, 0.8f);
  AddUpToShare(*this, Cargo::GetRandomCivilCargo(), 1, 0.5f);
  AddUpToShare(*this, Cargo::GetRandomCivilCargo(), 2, 0.5f);
}

void CargoHold::StartShop() {
  shop = true;
  // Notes the new area and compares the old one in a single step. On a return to the same area the
  // stock stays as trading left it, even if days have passed.
  if (std::exchange(lastArea, Player::area) == Player::area) return;
  const bool multiplayer = Player::IsInMultiplayerMode();
  Init(kShopSize);
  for (int good = 0; good < kCargoKinds; ++good) SetHold(eCargo(good), ShopStock(eCargo(good), multiplayer));
}

std::string CargoHold::GetSaveString() const {
  FieldWriter parts(',');
  parts.Add(size);
  for (const int amount : hold | std::views::take(kGoodsInSavedHold)) parts.Add(amount);
  for (const bool sold : merchantAuto | std::views::take(kGoodsInSavedHold)) parts.Add(int(sold));
  return parts.text;
}

void CargoHold::LoadFromStringTable(FieldReader& parts) {
  Init(parts.Int());
  for (int& amount : hold | std::views::take(kGoodsInSavedHold)) amount = parts.Int();
  // Flags missing at the end of the text count as off, so a hold saved without them still loads.
  for (bool& sold : merchantAuto | std::views::take(kGoodsInSavedHold))
    sold = !parts.AtEnd() && Str::ParseInt(parts.Text()) == 1;
}

// Empty goods are dropped from the end only. One that lies before a good he has is still written,
// as 0 and 0, because LoadLaterGoods tells the goods apart by position.
void CargoHold::SaveLaterGoods(FieldWriter& parts) const {
  // What older releases do not know is left out until he has it.
  size_t count = hold.size();
  while (count > kGoodsInSavedHold && hold[count - 1] == 0 && !merchantAuto[count - 1]) --count;
  for (size_t good = kGoodsInSavedHold; good < count; ++good) parts.Add(hold[good], int(merchantAuto[good]));
}

void CargoHold::LoadLaterGoods(FieldReader& parts) {
  for (size_t good = kGoodsInSavedHold; good < hold.size() && !parts.Peek().empty(); ++good) {
    hold[good] = parts.Int();
    merchantAuto[good] = parts.Bool();
  }
}
