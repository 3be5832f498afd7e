#pragma once

#include "engine/Engine.h"

/// Applies the graphics-quality slider to the sea.
class Quality : public Component {
public:
  static inline Color colorWater{0, 0, 0, 1};
  static inline Color colorWaterNoSurface{0, 0, 0, 1};
  static inline float quality = -1;  ///< 0 to 1; negative until first applied.

  static bool WaterWaves() { return quality > 0.8f; }
};
