#pragma once

#include "engine/Engine.h"
#include "state/cargo/eCargo.h"

/// One number for each good, by eCargo. "No good" has a 1.
struct CargoColumn : std::array<int, kCargoKinds + 1> {
  template <std::same_as<int>... Numbers>
  requires(sizeof...(Numbers) == kCargoKinds) constexpr CargoColumn(Numbers... numbers)
      : std::array<int, kCargoKinds + 1>{numbers..., 1} {}
};

/// The table of goods: what they weigh and what they cost here and today. Each town has a cheap and a dear good, and
/// each month one good is scarce everywhere.
class Cargo {
public:
  Cargo() = delete;

  // clang-format off
  //                                         ball chain grape shell  gun wood sail trap  oil  rum cott. sug. spic. tob.
  static constexpr CargoColumn weight      {    1,    1,    1,    1,  50,  40,  40,  30,  30,  30,  60,  50,  50,  40};
  static constexpr CargoColumn priceB      {    1,    1,    2,    4,  10,  10,  12,  18,  19,  20,  21,  22,  31,  33};
  static constexpr CargoColumn priceBcheap {    1,    1,    2,    4,   7,   6,   6,   9,  10,  11,  12,  13,  19,  20};
  static constexpr CargoColumn priceS      {    1,    1,    1,    1,   4,   6,   7,   9,  10,  11,  12,  13,  21,  22};
  static constexpr CargoColumn priceSexp   {    1,    1,    1,    1,  10,   9,   9,  13,  14,  16,  16,  20,  24,  26};
  static constexpr CargoColumn priceSmug   {    1,    1,    1,    1,  17,  15,  18,  23,  24,  26,  28,  30,  38,  40};
  static constexpr CargoColumn shopCount   { 1500,  800, 1000,  500,  30,  60,  60,  25,  30,  45,  60,  50,  40,  30};
  // clang-format on

  /// Gold for one point of hull or sail, and for mounting one gun.
  static constexpr int hullRepairPrice = 2;
  static constexpr int sailRepairPrice = 2;
  static constexpr int cannonMountPrice = 10;
  /// The run of goods that a town can have cheap or dear.
  static constexpr int firstPriceChangeCargo = static_cast<int>(eCargo::barrelTrap);
  static constexpr int numPriceChangeCargo = kCargoKinds - firstPriceChangeCargo;
  static constexpr int eventPriceRaise = 11;

  static bool IsAmmunition(eCargo type) { return type < eCargo::cannon; }
  static int GetWeight(eCargo type, int count = 1) { return count * weight[static_cast<size_t>(type)]; }
  static std::shared_ptr<Material> GetIcon(eCargo type);
  static std::string GetName(eCargo type);
  /// The name as it reads after a number: "casks of rum".
  static std::string GetCountedName(eCargo type);
  static std::string GetDescription(eCargo type);

  /// The good that is scarce this month.
  static eCargo GetEventExpensiveCargo();
  static eCargo GetRandomCivilCargo();
  static eCargo GetFloatingExpensiveCargo();
  static eCargo GetSmugglerCargo(int area);
  /// What a town has dear, and cheap, on a day; `num` for nothing.
  static eCargo GetExpensiveCargoOf(int area, int day);
  static eCargo GetCheapCargoOf(int area, int day);

  /// What the player pays, and receives, for one unit in the current area.
  static int BuyPrice(eCargo type);
  static int SellPrice(eCargo type);
  static int SellPriceSmuggler(eCargo type);
  static int SellPriceJob(eCargo type);
  static bool IsExpensive(eCargo type);
  static bool IsCheap(eCargo type);
};
