#pragma once

#include "engine/Engine.h"

/// The area of a base: its island, and the starts of both sides in a fight for it, which lie to the +x of the harbour.
class Location_GenerateBase : public Component {
public:
  Ref<Object> island;
  Ref<Object> startPlayer, startEnemy, startPlayerAttack;
  std::vector<std::shared_ptr<Texture>> hmap;

  /// Open water at least `startRadius` from `pos`, or else `pos` itself.
  static Vec3 GetFreeRandomPointAround(Vec3 pos, float startRadius, float sphereRadius);
  static Vec3 GetRandomPointAround(Vec3 pos, float radius);
  /// A point on the shore of what lies around `pos`, or else `pos` itself.
  static Vec3 GetCrateRandomPointAround(Vec3 pos);

private:
  void OnCreated() override;
  Task InitYielded();
};
