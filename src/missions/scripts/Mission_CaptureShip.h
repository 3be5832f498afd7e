#pragma once

#include "engine/Engine.h"

/// The tavern's job of taking a pirate alive: she must strike her flag and stay afloat.
class Mission_CaptureShip : public Component {
  void Start() override { StartTask(Idle()); }
  Task Idle();
};
