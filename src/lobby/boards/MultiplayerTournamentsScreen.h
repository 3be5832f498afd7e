#pragma once

#include "lobby/boards/RankingScreen.h"

/// The last, the current and the next tournament: when and in what it is sailed, and its ranking or its prizes.
class MultiplayerTournamentsScreen : public RankingScreen {
public:
  // Kept for the whole run.
  /// -1 the last, 0 the current, 1 the next.
  static inline int currentType = 0;
  static inline bool showMoreInfo = false;

  Ref<Text> leaderboardTypeText, tournamentNameText, tournamentInfo;
  Ref<Object> scrollPrevButton, scrollNextButton, moreInfoButton;
  /// The heads and rows of the ranking.
  Ref<Object> ranking;

  void OnNextLeaderboard() { Step(1); }
  void OnPrevLeaderboard() { Step(-1); }
  void OnShowMoreInfo();

  /// "1-3|rubins=5;*" in words. What is malformed gives nothing.
  static std::string ParsePrizesInfo(const std::string& prize);

private:
  void OnEnabled() override;

  void Step(int dir);
  void RequestCurrLeaderboard();
  void TakeTournament(const std::optional<TournamentInfo>& tournament);
  void UpdateTournamentInfo() const;
  std::string InfoText() const;

  std::optional<TournamentInfo> currTournamentInfo;
  bool receivedCurrInfo = false;
};
