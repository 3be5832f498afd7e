#pragma once

#include "engine/Engine.h"

class Ship;

/// The window from which a gift is sent to another player.
class Window_GiftGiver : public Component {
public:
  void SetGivingShip(Ship* ship);
};
