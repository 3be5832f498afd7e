#pragma once

#include "engine/Engine.h"
#include "ui/colour/eColorSetupMaterial.h"

/// Turns the sea scene into the port, mission, open world or match that the player's state asks for.
class SceneBuilder : public Component {
public:
  static inline float sunAngle = 0;
  /// A colour style whose ambience the next build must use, whatever the hour.
  static inline eColorSetupMaterial forceNextLoadColorSetup = eColorSetupMaterial::_none_;

private:
  void Start() override;
};
