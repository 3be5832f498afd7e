#pragma once

#include "engine/core/Str.h"

/// The id of an account or a clan: an unsigned 32-bit number in decimal.
inline std::optional<uint32_t> ParseId(std::string_view text) {
  const std::optional<int64_t> number = Str::ParseInt64(text);
  if (!number || *number < 0 || *number > UINT32_MAX) return std::nullopt;
  return uint32_t(*number);
}
