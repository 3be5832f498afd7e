#pragma once

#include "engine/Engine.h"

/// The generator behind all that the players of a match draw alike. Every peer runs this very sequence.
namespace SharedRandom {

inline constexpr int kMax = 0x7fff;

/// Steps the state, and gives 0 to `kMax`.
inline int Next(uint32_t& state) {
  state = state * 214013 + 2531011;
  return int(state >> 16 & kMax);
}

inline int NewSeed() { return Random::Range(0, kMax); }

}  // namespace SharedRandom
