#pragma once

#include "engine/Engine.h"

/// The area of a spot at sea: an island, with a cargo off its shore, the player near the cargo, the enemy near the
/// player and, once he has found his sea legs, a few reefs.
class Location_GenerateIsland : public Component {
public:
  Ref<Object> island;
  Ref<Object> startPlayer, startEnemy, startCargo;
  std::array<int, 9> reefNum{0, 1, 1, 2, 0, 3, 4, 2, 5};  ///< By area.

  /// Open water at least `searchRadius` from `pos`, or else `pos` itself.
  static Vec3 GetFreeRandomPointAround(Vec3 pos, float searchRadius, float sphereRadius);
  static Vec3 GetRandomPointAround(Vec3 pos, float radius);
  /// A point on the shore of what lies around `pos`, or else `pos` itself.
  static Vec3 GetCrateRandomPointAround(Vec3 pos, float sphereR);

private:
  void OnCreated() override;
  Task InitYielded();

  void PlaceCargoAndPlayer();
  void PlaceReefs();
  /// Tells whether he is near enough to the player.
  bool PlaceEnemy();
};
