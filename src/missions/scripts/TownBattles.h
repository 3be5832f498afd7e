#pragma once

#include "engine/Engine.h"

/// The assault on a town. It falls when its fort is silenced and its ships are beaten; a side quest may send those in
/// several waves.
class Mission_AttackTown : public Component {
  void Start() override { StartTask(Idle()); }
  Task Idle();
  void PlanWaves();

  int wave = 0;
  int wavesCnt = 1;
  bool oneShipRemainingForNextWave = false;
};

/// The defence of a town of the home nation, beside a few ships of its navy.
class Mission_ProtectTown : public Component {
  void Start() override { StartTask(Idle()); }
  Task Idle();
  Task OtherShip();
};
