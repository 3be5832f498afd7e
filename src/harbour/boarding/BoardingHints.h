#pragma once

#include "engine/Engine.h"

class Ship;

/// Tells a player who sees no board button why it is missing.
class BoardingHints {
public:
  /// When he lies alongside an enemy who has not struck, or could throw his grapnels from there.
  void ExplainDefiance(const Ship& ship);
  /// When he is `distance` from a ship that he could board, and would have to lie still within `reach`.
  void ExplainApproach(const Ship& ship, bool isStill, float distance, float reach);
  /// What he reads about an enemy must not outlast her defiance, nor her.
  void WatchDefiant();
  /// He goes aboard, or has nobody to board any more: what he still reads about it goes.
  static void End();

private:
  bool Explain(const char* key, float secondsToNext);

  std::map<std::string_view, double> explained;  ///< By text: when it may be shown again.
  Ref<Ship> defiant;                             ///< The enemy whom the line on screen speaks of.
  double defiantUntil = 0;
  bool toldOfStriking = false;
};
