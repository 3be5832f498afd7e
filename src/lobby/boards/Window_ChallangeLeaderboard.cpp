/*
 * Empties the table, then requests the ranking for the challenge of the day and fills the rows
 * when the reply comes.
 */
#include "lobby/boards/Window_ChallangeLeaderboard.h"

#include "net/web/MultiplayerWWW.h"

COMPONENT(Window_ChallangeLeaderboard, BASE(RankingScreen));

void Window_ChallangeLeaderboard::OnEnabled() {
  ShowRows({});
  const auto onRows = [this](const std::vector<LeaderboardScore>& rows) {
    StopWaiting();
    ShowRows(rows);
  };
  WaitFor(MultiplayerWWW::GetChallangeOfTheDayLeaderboard(true, onRows, OnFailure()));
}
