#pragma once

#include "lobby/boards/LeaderboardChoice.h"
#include "lobby/boards/RankingScreen.h"

/// The rankings of players and of clans: of all time, by month, by ship tier and by game mode.
class MultiplayerLeaderboardsScreen : public RankingScreen {
public:
  /// Kept for the whole run.
  static inline LeaderboardChoice choice;

  Ref<Text> leaderboardTypeText, playerNameColumLabelText;
  /// The caption of the button that is its parent.
  Ref<Text> leaderboardSwitchButtonText;
  Ref<Object> scrollPeriodPrevButton, scrollPeriodNextButton;

  void OnNextLeaderboard() { StepBoard(1); }
  void OnPrevLeaderboard() { StepBoard(-1); }
  void OnNextPeriodLeaderboard() { StepPeriod(1); }
  void OnPrevPeriodLeaderboard() { StepPeriod(-1); }
  void OnSwitchPlayersClans();
  /// Opens a clan's page.
  void OnClickScoreLine(int row);

private:
  void OnEnabled() override;

  void StepBoard(int dir);
  void StepPeriod(int dir);
  void RequestCurrLeaderboard();
  void UpdateLeaderboardType() const;
  void ShowBoard(std::vector<LeaderboardScore> rows);

  std::vector<LeaderboardScore> currRows;
};
