#pragma once

#include "engine/Engine.h"

/// Referees a convoy: it is won when no enemy is left, and the prizes are its only reward.
class Mission_ship : public Component {
  void Start() override { StartTask(Idle()); }
  Task Idle();
};

/// Stands beside the script of a fight. It closes the chart while an enemy is near, and declares the defeat when the
/// whole fleet is lost.
class Mission_MapDefeat : public Component {
public:
  /// Off in the open world, where the chart is how a captain finds his way.
  bool closesMap = true;

private:
  void Start() override { StartTask(Idle()); }
  Task Idle();
  void OpenMapWhenClear();
  void AdviseOnChase();

  bool wasClose = false;    ///< An enemy was, at the last look.
  int looksAtHerStern = 0;  ///< In a row, while no enemy fights and one is close.
};
