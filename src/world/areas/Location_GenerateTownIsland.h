#pragma once

#include "engine/Engine.h"

class FortGenerator;

/// The area of a town: its island and fort, the defenders' start off the fort and the attackers' beyond that.
/// The land lies towards -z and the sea towards +z.
class Location_GenerateTownIsland : public Component {
public:
  Ref<Object> island;
  std::vector<std::shared_ptr<Texture>> hmap;
  Ref<Object> startEnemy, startPlayerAttack, startPlayer;
  Ref<FortGenerator> fort;  ///< Optional.

  int seed = 0;

  /// What the port that an object belongs to follows from: the player's area or, in a match, a number that all share.
  static int SeedFor(const Object& object);
  /// Open water to seaward of `pos`, at least `searchRadius` from it, or else `pos` itself.
  static Vec3 GetFreeRandomPointAround(Vec3 pos, float searchRadius, float sphereRadius);

private:
  void OnCreated() override;
  Task InitYielded();
};
