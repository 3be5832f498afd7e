#pragma once

#include "engine/Engine.h"

class Camera;

/// The water in the picture that no part of the HUD covers.
class FreeWater {
public:
  /// Where a mark on the water is seen: at its own place, or else at the first free one on the way to the middle of the
  /// picture. Through the spyglass, and without a HUD, every place will do.
  Vec3 Show(Vec3 mark);

private:
  void LookOverHud();
  bool IsFree(const Camera& lens, Vec3 place) const;

  std::vector<Rect> panels;  ///< Pixels.
  double time = 0;           ///< Of the next look at the HUD.
};
