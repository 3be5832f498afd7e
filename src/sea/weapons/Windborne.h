#pragma once

#include "engine/Engine.h"

/// Lets the smoke and spray of an effect drift down the wind, and keeps them in their place when the world is
/// recentred under the camera. It serves every emitter on and below its object.
class Windborne : public Component {
public:
  float drift = 2;  ///< Metres a second in a fair breeze.

private:
  void Start() override;
  void LateUpdate() override;

  Vec3 worldOffset;  ///< As the particles last knew it.
};
