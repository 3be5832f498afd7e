#pragma once

#include "engine/scene/Component.h"

/// While one is enabled, the sun casts shadows for the main camera, in two maps that `shaders/include/shadows.glsl`
/// reads. Materials that set "_StillCaster" go into a wide one, which is drawn again only when they have changed or the
/// camera has travelled. Those that set "_MovingCaster" go into a small one just ahead of the camera, every frame.
class SunShadows : public Component {
public:
  static inline const SunShadows* enabled = nullptr;

  /// From the middle of each map to its edge.
  float stillReach = 500, movingReach = 60;
  /// That of the small map while the eye is among its casters, as on deck: then their shadows have shapes.
  float closeReach = 26;
  static inline bool closeUp = false;
  /// In degrees. A lower sun casts its shadows from this height, or they would cover everything.
  float lowestSun = 15;

  float MovingReach() const { return closeUp ? closeReach : movingReach; }

private:
  void OnEnabled() override { enabled = this; }
  void OnDisabled() override;
};
