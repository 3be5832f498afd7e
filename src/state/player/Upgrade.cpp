/*
 * Saves the flags as one signed number, so bits 0 and 2 give "5", and casts it back on loading.
 */
#include "state/player/Upgrade.h"

#include <bit>

#include "engine/Engine.h"

int Upgrade::Count() const { return std::popcount(bits); }

std::string Upgrade::GetSaveString() const { return std::to_string(int32_t(bits)); }

bool Upgrade::LoadFromString(std::string_view field) {
  const std::optional<int> mask = Str::ParseInt(field);
  if (mask) bits = uint32_t(*mask);
  return mask.has_value();
}
