/*
 * Lays out the player's own results, one row for each ranking type. Opening the screen names the
 * rows, blanks their figures and requests the scores; the reply goes through the same ShowScores
 * that did the blanking. The fair-play rating comes from the local player's state and needs no
 * reply.
 */
#include "lobby/boards/MultiplayerPlayerScoreScreen.h"

#include "engine/render/Text.h"
#include "lobby/boards/LeaderboardChoice.h"
#include "lobby/boards/RankingScreen.h"
#include "net/session/MultiplayerSession.h"
#include "net/web/MultiplayerWWW.h"
#include "state/Player.h"
#include "ui/UI.h"
#include "ui/text/Trl.h"

COMPONENT(MultiplayerPlayerScoreScreen, BASE(MultiplayerScreen),
          FIELDS(tierLabels, positionsValues, pointsValues, gamesCntValues, fairnessRatingInfo, fairnessRatingButton),
          MESSAGES(OnShowRatingInfo));

void MultiplayerPlayerScoreScreen::OnEnabled() {
  // Leaves out the `kTotal` row, whose label is not set here. A type with a mode name gets that
  // mode's label; any other counts as a ship tier.
  for (int type = PlayerScores::kTotal + 1; type < PlayerScores::kTournament; ++type) {
    const std::string mode = LeaderboardChoice::ModeName(type);
    UI::SetText(tierLabels.at(type),
                mode.empty() ? Trl::GetFormat("tNetLabelTierFormat", type) : Trl::Get("tNetLabelScore" + mode));
  }
  ShowScores({}, {}, {});

  const bool rated = Player::IsUsingMultiplayerFairnessRating();
  SetActive(fairnessRatingInfo, rated);
  SetActive(fairnessRatingButton, rated);
  UI::SetText(fairnessRatingInfo,
              fmt::format("{} {}", Trl::Get("tNetFairPlayRatingValue"), Player::GetMultiplayerFairnessRating()));

  const auto onScores = [this](const auto& games, const auto& points, const auto& positions) {
    StopWaiting();
    ShowScores(games, points, positions);
  };
  WaitFor(MultiplayerWWW::GetPlayerScore(onScores, OnFailure()));
}

void MultiplayerPlayerScoreScreen::ShowScores(const std::vector<int>& games, const std::vector<int>& points,
                                              const std::vector<int>& positions) const {
  for (size_t row = 0; row < tierLabels.size(); ++row) {
    // Before the reply the lists are empty and so are the cells, while a row without games gets
    // the mark. With games {12, 0}, row 0 shows its figures, row 1 the mark and later rows
    // nothing. `points` and `positions` are read for played rows only, and must reach that far.
    const bool played = row < games.size() && games[row] > 0;
    const std::string blank = row < games.size() ? Trl::Get("tNetScoreNoneMark") : "";
    UI::SetText(positionsValues[row], played ? RankingScreen::PositionText(positions[row]) : blank);
    UI::SetText(pointsValues[row], played ? std::to_string(points[row]) : blank);
    UI::SetText(gamesCntValues[row], played ? std::to_string(games[row]) : blank);
  }
}

void MultiplayerPlayerScoreScreen::OnShowRatingInfo() { session->OnShowGameRulesScreen(); }
