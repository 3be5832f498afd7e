#pragma once

#include "engine/Engine.h"

class Location;

/// The director of the open world: it raises shores, towns and encounters around the fleet.
class OpenWorldGenerator : public Component {
public:
  static inline Ref<OpenWorldGenerator> instance;
  static inline Ref<Location> townLocation;  ///< The town whose model is shown.

  static bool IsPointOnIsland(Vec3 pos);
  /// Open water near `pos`, or the zero vector when there is none.
  static Vec3 GetFreeRandomPointAround(Vec3 pos, float maxSearchRadius, float sphereRadius);

  static Vec3 GetPlayerMapOffset();
};
