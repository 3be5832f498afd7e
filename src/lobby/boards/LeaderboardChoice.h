#pragma once

#include "engine/Engine.h"

/// Which leaderboard the player is looking at, and the way from it to the others.
struct LeaderboardChoice {
  static constexpr int kTotal = 0;
  static constexpr int kMonthly = -1;

  /// One of the two above, a ship tier, or a game mode's pseudo-tier in `ShipData`.
  int currLeaderboardType = kTotal;
  bool currPlayersLeaderboard = true;
  /// Year times 100 plus month; 0 for the running month.
  int currPastPeriod = 0;
  /// The oldest and the newest past month that the server has.
  int currPastPeriodMin = 0;
  int currPastPeriodMax = 0;

  void StepBoard(int dir);
  /// Clans have no boards for the game modes.
  void SwitchPlayersClans();
  bool CanStepPeriod(int dir) const;
  void StepPeriod(int dir);

  std::string Title() const;
  /// As the server names the board.
  std::string TypeText() const;

  /// "Racing", "Battleships"...: how the text keys of a mode's board end. Empty for any other board.
  static std::string ModeName(int type);
  static std::string MonthName(int month);
};
