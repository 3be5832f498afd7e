#pragma once

#include "../Pilot.h"
#include "sea/command/ShipControl.h"

/// The ship under the player's command. Without one the journey fails.
inline Ship& OwnShip() {
  Ship* own = ShipControl::GetShip();
  if (!own) throw PilotFailure("the player has no ship");
  return *own;
}
