#pragma once

#include <vector>

#include "engine/core/Enum.h"
#include "engine/core/Math.h"
#include "engine/scene/Component.h"
#include "engine/scene/Layers.h"

ENUM(LightType, point, directional);

/// A lantern, a fire, or the sun. A camera is lit by the four point lights that matter most to it.
/// A directional light shines along its object's forward, and stands in for the global "_SunDir"
/// and "_ColorSun".
class Light : public Component {
public:
  LightType type = LightType::point;
  Color color = kWhite;
  float intensity = 1;
  /// Where a point light has faded to nothing.
  float range = 10;
  /// It lights the cameras that draw any of these.
  LayerMask layers = LayerMask::All();

  /// The enabled lights.
  static const std::vector<Light*>& All();

private:
  void OnEnabled() override;
  void OnDisabled() override;
};
