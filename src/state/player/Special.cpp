/*
 * Resets the special values and turns them into a save field and back, with a bar after each
 * number.
 */
#include "state/player/Special.h"

#include "engine/Engine.h"
#include "state/factions/eParty.h"

void Special::Init() {
  u.fill(0);
  ClearBaseUnderSiege();
}

void Special::SetRepairKitCount(int count) { SetVal(eSpecial::repairKit, std::max(count, 0)); }

void Special::AddRepairKit(int count) { SetRepairKitCount(GetRepairKitCount() + count); }

int Special::GetFlag() const {
  const int party = GetVal(eSpecial::flag);
  // Values below the first pirate party, such as the initial 0, read as no flag.
  return party < int(eParty::pirate1) ? 0 : party;
}

std::string Special::GetSaveString() const {
  // What older releases do not know is left out until it is set.
  size_t count = u.size();
  while (count > size_t(eSpecial::boughtSkillPoints) && u[count - 1] == 0) --count;
  std::string field;
  for (size_t i = 0; i < count; ++i) field += std::to_string(u[i]) + '|';
  return field;
}

bool Special::LoadFromString(std::string_view field) {
  // Filled as a copy, so a bad piece leaves the old values whole. Missing or empty pieces keep
  // their present value: "3||1" sets the first and third.
  auto values = u;
  const std::vector<std::string> pieces = Str::Split(field, '|');
  for (size_t i = 0; i < std::min(pieces.size(), values.size()); ++i) {
    if (pieces[i].empty()) continue;
    const std::optional<int> value = Str::ParseInt(pieces[i]);
    if (!value) return false;
    values[i] = *value;
  }
  u = values;
  // Runs the loaded count through the setter, which raises a negative one to 0.
  SetRepairKitCount(GetRepairKitCount());
  return true;
}
