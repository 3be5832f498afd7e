#pragma once

/// Steering by tilting a phone or tablet.
namespace Tilt {

/// The device is held in the hands.
bool IsPossible();
/// And the player has chosen to steer with it.
bool IsActive();
/// From -1, left, to 1. A tilt of 1 / `gain` g gives full deflection at the middle sensitivity.
float Deflection(float gain);

}  // namespace Tilt
