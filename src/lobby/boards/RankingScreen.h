#pragma once

#include "lobby/menu/MultiplayerScreen.h"
#include "net/web/WebRecords.h"

/// A screen with a ranking from the web server, in which the player's own row stands out.
class RankingScreen : public MultiplayerScreen {
public:
  /// One of each to a row. A ranking may do without the games.
  std::vector<Ref<Text>> positionsValues, playerNamesValues, pointsValues, gamesCntValues;
  Color ourScoreFontColor{1, 0, 0, 1};

  /// "3.", or the mark for one who is not ranked.
  static std::string PositionText(int position);

protected:
  void OnCreated() override;
  /// Empties the rows that are left over.
  void ShowRows(const std::vector<LeaderboardScore>& rows, bool ofClans = false) const;

private:
  Color normalFontColor;
};
