#pragma once

#include "engine/Engine.h"

class MultiplayerGame;

/// How a match ended for the local player.
struct MatchOutcome {
  bool victory = false;
  int wonPlayersCnt = 0;
  int defeatedPlayersCnt = 0;
  int racingPlace = 0;  ///< 0 for none.
};

/// What that pays him.
struct MatchReward {
  int damageGold = 0;
  int victoryGold = 0;
  int multiplication = 0;  ///< Of the victory gold; 0 for none.
  int scorePoints = 0;
  int experience = 0;

  static MatchReward For(const MultiplayerGame& match, MatchOutcome outcome);
  int TotalGold() const { return damageGold + victoryGold * std::max(multiplication, 1); }
};
