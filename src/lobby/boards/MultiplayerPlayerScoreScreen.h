#pragma once

#include "lobby/menu/MultiplayerScreen.h"

/// The player's own place, points and games on every leaderboard, and his fair-play rating.
class MultiplayerPlayerScoreScreen : public MultiplayerScreen {
public:
  /// One of each to a row, indexed as in `PlayerScores`.
  std::vector<Ref<Text>> tierLabels, positionsValues, pointsValues, gamesCntValues;
  Ref<Text> fairnessRatingInfo;
  Ref<Object> fairnessRatingButton;

  void OnShowRatingInfo();

private:
  void OnEnabled() override;
  void ShowScores(const std::vector<int>& games, const std::vector<int>& points,
                  const std::vector<int>& positions) const;
};
