#pragma once

#include "Restarts.h"

/// How he leaves those whom he meets at sea.
class Fights {
public:
  Fights(Drifter& captain, Restarts& restarts) : captain(captain), restarts(restarts) {}

  void MeetFate();
  /// What was stored awaits him there.
  void GoHomeBeaten(const std::string& stored);

private:
  void Win();
  /// Boards a ship that has struck, if there is one, and mans her.
  void TakePrize();
  /// Perhaps one of several ships is lost.
  void TakeDamage();
  void Flee();
  void Lose();

  Drifter& captain;
  Restarts& restarts;
};
