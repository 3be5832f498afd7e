#pragma once

#include "engine/Engine.h"

/// Rocks under the surface. Each picks its own heading, size and depth; the shallow ones tear a hull open.
/// In a match they draw from the shared sequence, so every player meets the same reefs.
class Reef : public Component {
public:
  /// White water that gives the rocks away, when they are near enough to the surface to matter.
  Ref<Object> breakers;

  static Object* Create(Vec3 pos);
  static Object* GetPrefab();

private:
  void OnCreated() override;
};
