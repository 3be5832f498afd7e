#pragma once

#include "state/factions/eParty.h"
#include "state/fleet/eUpgrade.h"
#include "state/player/eSkill.h"

#include <cstdint>
#include <string>
#include <string_view>

/// A set of 32 flags, saved as one number. It holds a ship's upgrades, the captain's skills, or the pirate clans whose
/// flag he has taken.
class Upgrade {
public:
  /// The highest upgrade id and the highest skill id.
  static constexpr int Num() { return 29; }
  static constexpr int SkillNum() { return 29; }

  void Init() { bits = 0; }
  bool GetVal(int index) const { return (bits & Mask(index)) != 0; }
  void SetVal(int index, bool on) { bits = on ? bits | Mask(index) : bits & ~Mask(index); }
  int Count() const;

  /// `none` counts as always present, since it is what the root of a tree requires.
  bool Has(int index) const { return index == 0 || GetVal(index); }
  bool Has(eUpgrade id) const { return Has(static_cast<int>(id)); }
  bool Has(eSkill id) const { return Has(static_cast<int>(id)); }
  void Add(eUpgrade id) { SetVal(static_cast<int>(id), true); }
  void Add(eSkill id) { SetVal(static_cast<int>(id), true); }
  void Remove(eUpgrade id) { SetVal(static_cast<int>(id), false); }
  void Remove(eSkill id) { SetVal(static_cast<int>(id), false); }

  bool HasFlag(eParty clan) const { return GetVal(FlagIndex(clan)); }
  void AddFlag(eParty clan) { SetVal(FlagIndex(clan), true); }

  std::string GetSaveString() const;
  /// False, with nothing changed, when the field is not a number.
  bool LoadFromString(std::string_view field);

private:
  static uint32_t Mask(int index) { return index >= 0 && index < 32 ? 1u << index : 0; }
  static int FlagIndex(eParty clan) { return static_cast<int>(clan) - static_cast<int>(eParty::pirate1); }

  uint32_t bits = 0;
};
