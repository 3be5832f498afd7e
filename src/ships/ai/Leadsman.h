#pragma once

#include "engine/Engine.h"

class Ship;

/// The hand in the chains of a computer captain's ship. He sounds the water before her, and tells the helm how to keep
/// her off shores and reefs.
class Leadsman {
public:
  /// Sounds once from where she is now. `wanted` is where her captain would rather go, a level direction.
  void Sound(const Ship& ship, Vec3 wanted);
  /// -1 to port or 1 to starboard while there is a shoal ahead, else 0.
  float Turn() const { return turn; }
  /// Whether the helm may be put over that way.
  bool Allows(float side) const { return turn == 0 ? !(side < 0 ? shoalToPort : shoalToStarboard) : turn * side > 0; }
  /// With land between her and the goal: where to steer for first, unless the way round is too long.
  std::optional<Vec3> NextCorner(const Ship& ship, Vec3 goal) const;

private:
  bool IsWayClear(const Ship& ship, Vec3 to) const;
  float ClearWater(const Ship& ship, Vec3 way, float reach) const;
  float FindTurn(const Ship& ship, Vec3 wanted, float reach) const;

  float draught = 0;  ///< With a little water under her keel, in metres; 0 until he has sounded.
  float turn = 0;
  bool shoalToPort = false, shoalToStarboard = false;
};
