/*
 * Works out prices and picks goods from the table of columns, the player's day and area, and his
 * skills. Buying and selling prices start from a column, add the month's raise and are then
 * corrected for a good that is dear or cheap in the current town. The picks for the month, for
 * towns and for smugglers are plain arithmetic on day and area, so they come out the same whenever
 * they are asked and need no state of their own. The civil pick is random.
 */
#include "state/cargo/Cargo.h"

#include "engine/render/Material.h"
#include "state/Player.h"
#include "ui/text/Trl.h"
#include "world/map/Location.h"
#include "world/map/Map.h"

namespace {

constexpr int kDaysPerEvent = 30;
constexpr int kDearSurcharge = 5;
constexpr int kCheapDiscount = 5;
constexpr int kLowestHaggledPrice = 5;  // Nobody haggles over less.
constexpr int kJobPremium = 3;

int EventRaise(eCargo type) { return type == Cargo::GetEventExpensiveCargo() ? Cargo::eventPriceRaise : 0; }

int PriceIn(const CargoColumn& column, eCargo type) { return column[size_t(type)] + EventRaise(type); }

// Null at sea and in places that are not towns, so no good is dear or cheap there.
const Location* CurrentTown() {
  const Location* place = Map::GetLocation(Player::area);
  return place && place->type == eLoc::town ? place : nullptr;
}

int LocalSellPrice(eCargo type) {
  if (Cargo::IsAmmunition(type)) return PriceIn(Cargo::priceS, type);
  if (Cargo::IsExpensive(type)) return PriceIn(Cargo::priceSexp, type);
  return PriceIn(Cargo::priceS, type) - (Cargo::IsCheap(type) ? kCheapDiscount : 0);
}

}  // namespace

std::shared_ptr<Material> Cargo::GetIcon(eCargo type) { return Material::Load("cargo/" + EnumName(type)); }

std::string Cargo::GetName(eCargo type) { return Trl::Get("tCargo_" + EnumName(type)); }

std::string Cargo::GetCountedName(eCargo type) { return Trl::Get("tCargoOf_" + EnumName(type)); }

std::string Cargo::GetDescription(eCargo type) { return Trl::Get("tCargoD_" + EnumName(type)); }

eCargo Cargo::GetEventExpensiveCargo() {
  // Moves on by one good every 30 days and starts again after 300. Day 65 gives 65 / 30 = 2, two
  // places past cannon: sailCloth. Ammunition never comes up.
  return eCargo(int(eCargo::cannon) + std::max(Player::day, 0) / kDaysPerEvent % kTradeGoods);
}

eCargo Cargo::GetRandomCivilCargo() {
  const int roll = Random::Range(0, 100);
  if (roll < 3) return eCargo::spices;
  if (roll < 6) return eCargo::tobacco;
  if (roll < 21) return eCargo::cotton;
  if (roll < 36) return eCargo::sugar;
  // An even pick from wood to sugar, so cotton and sugar have a second chance here. Cannon cannot
  // come up, which GetFloatingExpensiveCargo relies on.
  return eCargo(Random::Range(int(eCargo::wood), int(eCargo::sugar) + 1));
}

eCargo Cargo::GetFloatingExpensiveCargo() {
  const eCargo scarce = GetEventExpensiveCargo();
  return scarce == eCargo::cannon ? GetRandomCivilCargo() : scarce;  // Iron does not float.
}

eCargo Cargo::GetSmugglerCargo(int area) {
  using enum eCargo;
  constexpr std::array kWanted{spices, spices, tobacco, tobacco, rum, oil, cannon, barrelTrap};
  return kWanted[size_t(area) % kWanted.size()];
}

eCargo Cargo::GetExpensiveCargoOf(int area, int day) {
  const int turn = area + day;
  // Area 3 on day 9: turn 12 is even and the divisor is 3 + 2 = 5, so 12 / 5 = 2 places past
  // barrelTrap gives rum.
  return turn % 2 == 0 ? eCargo(firstPriceChangeCargo + turn / (area % 4 + 2) % numPriceChangeCargo) : eCargo::num;
}

eCargo Cargo::GetCheapCargoOf(int area, int day) {
  const int turn = day + 3 * area;
  const auto good = eCargo(firstPriceChangeCargo + turn / 2 % numPriceChangeCargo);
  // 3 * area is odd or even just as area is, so a town has its cheap good on the days when it has
  // no dear one.
  return turn % 2 == 0 || good == GetEventExpensiveCargo() ? eCargo::num : good;
}

int Cargo::BuyPrice(eCargo type) {
  int price = PriceIn(priceB, type);
  if (IsAmmunition(type)) return price;
  if (IsExpensive(type)) {
    price += kDearSurcharge;
  } else if (IsCheap(type)) {
    price = PriceIn(priceBcheap, type);
  }
  return Player::upgrade.Has(eSkill::merchant1) ? price - 1 : price;
}

int Cargo::SellPrice(eCargo type) {
  int price = LocalSellPrice(type);
  if (price > kLowestHaggledPrice)
    price += int(Player::upgrade.Has(eSkill::merchant2)) + int(Player::IsNobleMerchant());
  // However many bonuses add up, a unit never sells for more than it costs here, or buying and
  // selling on the spot would earn gold.
  return std::max(std::min(price, BuyPrice(type)), 1);
}

int Cargo::SellPriceSmuggler(eCargo type) {
  // The multiplier works on the column's price alone; the month's raise is added unscaled.
  return TruncateToInt(float(priceSmug[size_t(type)]) * Player::SmugglerPriceMul() + float(EventRaise(type)));
}

int Cargo::SellPriceJob(eCargo type) { return priceB[size_t(type)] + kJobPremium; }

bool Cargo::IsExpensive(eCargo type) {
  const Location* town = CurrentTown();
  return town && town->GetExpensiveCargo() == type;
}

bool Cargo::IsCheap(eCargo type) {
  const Location* town = CurrentTown();
  return town && town->GetCheapCargo() == type;
}
