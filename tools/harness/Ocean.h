#pragma once

#include "engine/render/Texture.h"
#include "harness/Flood.h"

/// The texels of the texture "chart/coast" that can be reached by water from the middle of the Atlantic.
inline Flood FloodOcean(const Texture& coast) {
  // Green under this is water wide enough to sail: half a texel from the shore.
  constexpr float kSailableGreen = 0.47f;
  const int size = coast.Width();
  return {size, {{size * 3 / 4, size * 3 / 4}}, [&](Flood::Cell at) {
            return coast.GetPixel(at.x, at.y).g <= kSailableGreen;
          }};
}
