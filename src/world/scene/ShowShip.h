#pragma once

#include "engine/Engine.h"
#include "state/factions/eParty.h"

class Ship;

/// A ship that sails behind a menu for ever, with no captain and no part in the game. She makes real way, for the
/// sake of her wake, and takes this object with her: put the camera and the sea inside it.
class ShowShip : public Component {
public:
  int typeID = 0;
  int paint = 0;  ///< One of the stock colour schemes.
  eParty flag = eParty::british;
  float heading = 0;         ///< Degrees.
  float windOnQuarter = 35;  ///< Degrees from her course to where the wind blows; she heels that way.
  float speed = 4;           ///< Metres a second.

private:
  void Start() override { StartTask(Launch()); }
  void Update() override;
  Task Launch();

  Ref<Ship> ship;
};
