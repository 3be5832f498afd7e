/*
 * Fills the columns of a ranking table for the screens built on it. A derived screen hands its
 * rows to ShowRows, which writes every line of the table, also those without a row. The player's
 * own row, or his clan's, gets another colour and bold type.
 */
#include "lobby/boards/RankingScreen.h"

#include "cloud/account/CloudSave_UserSession.h"
#include "engine/render/Text.h"
#include "net/session/MultiplayerConfig.h"
#include "ui/UI.h"
#include "ui/text/Trl.h"

COMPONENT(RankingScreen, BASE(MultiplayerScreen),
          FIELDS(positionsValues, playerNamesValues, pointsValues, gamesCntValues, ourScoreFontColor));

// Must be read before ShowRows first paints a row in the player's colour. At least one position
// label has to be assigned.
void RankingScreen::OnCreated() { normalFontColor = positionsValues.at(0)->color; }

std::string RankingScreen::PositionText(int position) {
  return position == 0 ? Trl::Get("tNetScoreNoneMark") : Trl::GetFormat("tNetPositionValueFormat", position);
}

void RankingScreen::ShowRows(const std::vector<LeaderboardScore>& rows, bool ofClans) const {
  // In a ranking of clans `account_id` holds clan ids, so it is compared with the clan's.
  const uint32_t ownId = ofClans ? CloudSave_UserSession::logged_clan_id : CloudSave_UserSession::logged_account_id;
  for (size_t i = 0; i < positionsValues.size(); ++i) {
    const bool filled = i < rows.size();
    const LeaderboardScore row = filled ? rows[i] : LeaderboardScore();
    const bool own = filled && row.account_id == ownId;
    const auto show = [&](const std::vector<Ref<Text>>& column, const std::string& text) {
      // A column may be shorter than the positions, or missing altogether.
      if (i >= column.size()) return;
      // Both styles are set each time, because a line that held the player's row may hold
      // another's next.
      column[i]->color = own ? ourScoreFontColor : normalFontColor;
      column[i]->font = own ? FontStyle::bold : FontStyle::regular;
      UI::SetText(column[i], filled ? text : "");
    };
    // Whoever has position 0 gets the mark for his figures as well.
    const auto figure = [&](int value) { return row.position == 0 ? PositionText(0) : std::to_string(value); };
    show(positionsValues, PositionText(row.position));
    show(playerNamesValues, ofClans ? MultiplayerConfig::ClanTag(row.playerName) : row.playerName);
    show(pointsValues, figure(row.points));
    show(gamesCntValues, figure(row.gamesCnt));
  }
}
