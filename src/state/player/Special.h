/*
 * Holds one int for each eSpecial, indexed by the enum's own number. The named getters and setters
 * are thin covers over GetVal and SetVal, and features count as owned when their value is above 0.
 * The save string follows the same order, so moving an entry of the enum would give old saves
 * another meaning.
 */
#pragma once

#include "state/player/eSpecial.h"

#include <array>
#include <string>
#include <string_view>

/// The player's odd counters and unlocks: repair kits, bought features, the base under siege, the treasure map.
class Special {
public:
  // Zeroing the array is not enough, because 0 is a valid area and no siege has to be -1.
  Special() { Init(); }
  void Init();

  // `at` throws for `num`, which lies one past the last value.
  int GetVal(eSpecial which) const { return u.at(static_cast<size_t>(which)); }
  void SetVal(eSpecial which, int value) { u.at(static_cast<size_t>(which)) = value; }
  void Add(eSpecial which, int amount) { SetVal(which, GetVal(which) + amount); }
  // Tests for `num` first, so asking for no special at all gives false instead of throwing.
  bool Has(eSpecial which) const { return which != eSpecial::num && GetVal(which) > 0; }

  int GetRepairKitCount() const { return GetVal(eSpecial::repairKit); }
  // Negative counts become 0, so AddRepairKit with -5 on a stock of 3 leaves none. SetVal and Add
  // do not check this.
  void SetRepairKitCount(int count);
  void AddRepairKit(int count);

  bool HasPremiumTowns() const { return Has(eSpecial::premiumTowns); }
  bool HasPremiumHouses() const { return Has(eSpecial::premiumHouses); }
  bool HasBaseFort() const { return Has(eSpecial::baseFort); }
  bool HasPremiumCustomization() const { return Has(eSpecial::premiumCustomization); }
  bool HasPremiumGiftGiver() const { return Has(eSpecial::premiumGiftGiver); }
  bool HasPremiumClanLeader() const { return Has(eSpecial::premiumClanLeader); }
  bool HasRemovedAds() const { return Has(eSpecial::removedAds); }

  void SetPremiumSpecialBonus(eSpecial bonus) { SetVal(bonus, 1); }
  void SetPremiumTowns() { SetVal(eSpecial::premiumTowns, 1); }
  void SetPremiumHouses() { SetVal(eSpecial::premiumHouses, 1); }
  void SetBaseFort() { SetVal(eSpecial::baseFort, 1); }
  void SetPremiumCustomization() { SetVal(eSpecial::premiumCustomization, 1); }
  void SetPremiumGiftGiver() { SetVal(eSpecial::premiumGiftGiver, 1); }
  void SetPremiumClanLeader() { SetVal(eSpecial::premiumClanLeader, 1); }
  void SetRemovedAds() { SetVal(eSpecial::removedAds, 1); }

  int GetGameRulesVersion() const { return GetVal(eSpecial::gameRulesVersion); }
  void SetGameRulesVersion(int version) { SetVal(eSpecial::gameRulesVersion, version); }
  /// An area, or -1.
  int GetBaseUnderSiege() const { return GetVal(eSpecial::baseUnderSiege); }
  void SetBaseUnderSiege(int area) { SetVal(eSpecial::baseUnderSiege, area); }
  void ClearBaseUnderSiege() { SetBaseUnderSiege(-1); }
  int GetTreasureMap() const { return GetVal(eSpecial::treasureMap); }
  void SetTreasureMap(int counter) { SetVal(eSpecial::treasureMap, counter); }
  /// The number of a pirate party, or 0.
  int GetFlag() const;
  void SetFlag(int party) { SetVal(eSpecial::flag, party); }

  std::string GetSaveString() const;
  /// False, with nothing changed, when a value is not a number.
  bool LoadFromString(std::string_view field);

private:
  // Sized by `num`, which therefore has to stay last in the enum.
  std::array<int, static_cast<size_t>(eSpecial::num)> u{};
};
