#pragma once

#include "engine/Engine.h"

/// The fight against the garrison of a base. The first of them teaches the player to use his guns.
class Mission_AttackBase : public Component {
  void Start() override { StartTask(Idle()); }
  Task Idle();
  Task Tutorial();
};
