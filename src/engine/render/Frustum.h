#pragma once

#include <array>

#include "engine/core/Math.h"

/// The part of the world that a camera sees.
class Frustum {
public:
  explicit Frustum(const Mat4& viewProjection) {
    const Mat4 rows = glm::transpose(viewProjection);
    for (int side = 0; side < 6; ++side) planes[side] = rows[3] + (side % 2 ? -rows[side / 2] : rows[side / 2]);
  }

  /// May be true of a box that lies just off a corner.
  bool Touches(const Bounds& box) const {
    return std::ranges::all_of(planes, [&](const Vec4& plane) {
      return plane.x * (plane.x > 0 ? box.max.x : box.min.x) + plane.y * (plane.y > 0 ? box.max.y : box.min.y) +
                 plane.z * (plane.z > 0 ? box.max.z : box.min.z) + plane.w >=
             0;
    });
  }

private:
  /// Facing inward.
  std::array<Vec4, 6> planes;
};
