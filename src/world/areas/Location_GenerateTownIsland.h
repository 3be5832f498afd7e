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

  /// Open water to seaward of `pos`, at least `searchRadius` from it, or else `pos` itself.
  static Vec3 GetFreeRandomPointAround(Vec3 pos, float searchRadius, float sphereRadius);

private:
  void OnCreated() override;
  Task InitYielded();
};
