#pragma once

#include "engine/core/Math.h"

/// A sequence of random numbers that is the same on every machine for the same seed. It is a plain
/// value: copy it to remember its state.
class RandomStream {
public:
  explicit RandomStream(int seed = 0);

  uint32_t Next();
  /// Excludes `to`. An empty range gives `from`; a reversed one gives `from` down to `to` + 1.
  int Range(int from, int to);
  /// Includes both ends.
  float Range(float from, float to);
  float Value() { return Range(0.0f, 1.0f); }

private:
  uint64_t state;
};

/// The generator that the whole game shares. Make one draw to a statement: C++ does not say in which
/// order arguments are evaluated, and the players of a match must all draw alike.
namespace Random {

void Seed(int seed);
RandomStream State();
void Restore(const RandomStream& state);

int Range(int from, int to);
float Range(float from, float to);
float Value();
Vec3 InsideUnitSphere();
Vec3 OnUnitSphere();
Quat Rotation();

/// One of the items, of which there must be at least one.
template <class Items>
auto Pick(const Items& items) {
  return items[size_t(Range(0, int(items.size())))];
}

}  // namespace Random

/// Smooth noise between about 0 and 1, with one hill or valley to a unit.
float PerlinNoise(float x, float y);
