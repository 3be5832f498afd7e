#pragma once

#include "net/web/WebRecords.h"

/// Reads the web server's tag-marked replies. What is missing or malformed keeps its default; nothing here fails.
namespace WebReplies {

struct Leaderboard {
  std::string type;  ///< "0" for the total.
  std::vector<LeaderboardScore> rows;
  int pastPeriodMin = 0;
  int pastPeriodMax = 0;
};

WWWReplyResult ParseResult(std::string_view reply);
std::optional<ClanInfo> ParseClanInfo(std::string_view reply);
PlayerScores ParsePlayerScore(std::string_view reply);
/// With `includeEmptyLocalPlayerScore`, a board that lacks the player, or his clan, ends with an empty row for it.
std::vector<LeaderboardScore> ParseRows(bool clans, std::string_view reply, bool includeEmptyLocalPlayerScore);
Leaderboard ParseLeaderboard(bool clans, std::string_view reply, bool includeEmptyLocalPlayerScore);
std::optional<TournamentInfo> ParseTournamentInfo(std::string_view reply);
std::vector<PlayerMessage> ParsePlayerMessages(std::string_view reply);

}  // namespace WebReplies
