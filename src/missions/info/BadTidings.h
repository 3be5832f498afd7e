#pragma once

#include "engine/Engine.h"

/// Now and then lays siege to one of the player's bases, and reminds him of it in every port until it is lifted.
class Window_BaseUnderSiege : public Component {
  void OnCreated() override { StartTask(StartYielded()); }
  Task StartYielded();
};

/// Every tenth day, gives a conquered town back to its old masters and tells the player when he reaches port.
class Window_TownLost : public Component {
  void OnCreated() override { StartTask(StartYielded()); }
  Task StartYielded();
};
