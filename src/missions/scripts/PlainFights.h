#pragma once

#include "engine/Engine.h"

/// A fight against the warships of an enemy nation.
class Mission_KillAll : public Component {
  void Start() override { StartTask(Idle()); }
  Task Idle();
};

/// A pirate hunt for a governor's bounty.
class Mission_KillPirates : public Component {
  void Start() override { StartTask(Idle()); }
  Task Idle();
};

/// The relief of one of the player's bases.
class Mission_Siege : public Component {
  void Start() override { StartTask(Idle()); }
  Task Idle();
};
