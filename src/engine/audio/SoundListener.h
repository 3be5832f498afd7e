#pragma once

#include "engine/core/Math.h"
#include "engine/scene/Component.h"

/// The player's ears, usually on the camera. The one enabled last counts.
class SoundListener : public Component {
public:
  /// A point of the world as the listener has it: +x to the right, +z ahead.
  static Vec3 Relative(Vec3 worldPoint);

private:
  void OnEnabled() override;
  void OnDisabled() override;
};
