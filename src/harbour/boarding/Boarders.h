#pragma once

#include "engine/Engine.h"

class Ship;

/// Those of a crew who fight hand to hand at the rail while two ships are grappled. They are there to be seen, and
/// decide nothing.
class Boarders : public Component {
public:
  /// Lines them up along the rail that faces the other ship.
  static Object* Muster(Ship& ship, const Ship& enemy);

private:
  void Update() override;

  Ref<Ship> ship;
  std::vector<Ref<Object>> fighters;  ///< Those at the end are the first to fall.
};
