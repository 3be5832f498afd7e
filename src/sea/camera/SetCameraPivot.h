#pragma once

#include "engine/Engine.h"

/// Turns the sea camera to the town, or back to the ship, whenever its object is switched on.
class SetCameraPivot : public Component {
public:
  bool town = true;
  bool ship = false;

private:
  void OnEnabled() override;
};
