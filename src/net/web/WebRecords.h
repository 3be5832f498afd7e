#pragma once

#include "engine/Engine.h"

ENUM(MultiplayerWWWErrorCode, CloudSaveNotInitialized, CloudSaveNotLoggedIn, ErrorConnectingServer);

/// One row of a leaderboard.
struct LeaderboardScore {
  uint32_t account_id = 0;
  std::string playerName;
  int position = 0;
  int gamesCnt = 0;
  int points = 0;
};

/// A tournament, and the range of leaderboard types that take part in it.
struct TournamentInfo {
  int type = 0;
  int tournament_id = 0;
  std::string official_name;
  int min_type = 0;
  int max_type = 0;
  bool isactive = false;
  bool isfinished = false;
  std::vector<LeaderboardScore> leaderboard;
};
