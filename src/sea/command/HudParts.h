#pragma once

class ShipControl;

/// Steps of the fleet command's frame. All but `HideNoGoWedge` need a controlled ship.
namespace HudParts {

/// Turns the four battery buttons so that they lie on screen as the ship's sides do.
void TurnBatteryDial(ShipControl& command);
void PlaceNoGoWedge(ShipControl& command);
void HideNoGoWedge(ShipControl& command);
void SteerByTilt(ShipControl& command);

}  // namespace HudParts
