/*
 * Shows one web ranking at a time and moves between boards, months, and players or clans. The
 * handlers change the shared `choice` and then request the board it names; the reply brings the
 * rows and the range of months, from which labels and lines are set again. While a request is
 * under way, steps, switches and clicks are dropped, so the rows on screen stay in step with
 * `choice`.
 */
#include "lobby/boards/MultiplayerLeaderboardsScreen.h"

#include "engine/render/Text.h"
#include "frame/config/GameConfig.h"
#include "net/session/MultiplayerSession.h"
#include "net/web/MultiplayerWWW.h"
#include "ui/UI.h"

COMPONENT(MultiplayerLeaderboardsScreen, BASE(RankingScreen),
          FIELDS(leaderboardTypeText, playerNameColumLabelText, leaderboardSwitchButtonText, scrollPeriodPrevButton,
                 scrollPeriodNextButton),
          MESSAGES(OnNextLeaderboard, OnPrevLeaderboard, OnNextPeriodLeaderboard, OnPrevPeriodLeaderboard,
                   OnSwitchPlayersClans, OnClickScoreLine));

void MultiplayerLeaderboardsScreen::OnEnabled() {
  SetActive(leaderboardSwitchButtonText->object->Parent(),
            !GameConfig::GetConfigValueAsBool("MultiplayerHideClanLeaderboards"));
  // `choice` outlives the screen, so the player comes back to the board he left. Its rows are
  // fetched anew, and the lines stay empty until they arrive.
  ShowBoard({});
  RequestCurrLeaderboard();
}

void MultiplayerLeaderboardsScreen::StepBoard(int dir) {
  if (IsWaiting()) return;
  choice.StepBoard(dir);
  RequestCurrLeaderboard();
}

void MultiplayerLeaderboardsScreen::StepPeriod(int dir) {
  if (IsWaiting() || !choice.CanStepPeriod(dir)) return;
  choice.StepPeriod(dir);
  RequestCurrLeaderboard();
}

void MultiplayerLeaderboardsScreen::OnSwitchPlayersClans() {
  if (IsWaiting()) return;
  choice.SwitchPlayersClans();
  RequestCurrLeaderboard();
}

void MultiplayerLeaderboardsScreen::OnClickScoreLine(int row) {
  // A negative row turns into a huge `size_t` and fails the same test as one past the end. Rows of
  // a clan board carry the clan's id in `account_id`.
  if (IsWaiting() || choice.currPlayersLeaderboard || size_t(row) >= currRows.size()) return;
  session->ShowClanMainScreen(currRows[row].account_id, std::nullopt, UIState::leaderboardsScreen);
}

void MultiplayerLeaderboardsScreen::RequestCurrLeaderboard() {
  UpdateLeaderboardType();
  const auto onBoard = [this](const std::string&, const std::vector<LeaderboardScore>& rows, int oldest, int newest) {
    StopWaiting();
    choice.currPastPeriodMin = oldest;
    choice.currPastPeriodMax = newest;
    // Run a second time because the range of months has just changed, and the period buttons are
    // judged anew with it.
    UpdateLeaderboardType();
    ShowBoard(rows);
  };
  // The rows of the board before must not pass for those of this one.
  const OnError onError = OnFailure([this] { ShowBoard({}); });
  const auto get =
      choice.currPlayersLeaderboard ? MultiplayerWWW::GetScoreLeaderboard : MultiplayerWWW::GetScoreClanLeaderboard;
  WaitFor(get(choice.TypeText(), choice.currPastPeriod, true, onBoard, onError));
}

void MultiplayerLeaderboardsScreen::UpdateLeaderboardType() const {
  const bool players = choice.currPlayersLeaderboard;
  UI::SetText(leaderboardTypeText, choice.Title());
  UI::SetKey(leaderboardSwitchButtonText, players ? "tNetSwitchToClansLeaderboard" : "tNetSwitchToPlayersLeaderboard");
  UI::SetKey(playerNameColumLabelText, players ? "tNetLabelPlayerName" : "tNetLabelClan");
  for (Object* button : {scrollPeriodPrevButton, scrollPeriodNextButton}) {
    button->SetActive(choice.currLeaderboardType == LeaderboardChoice::kMonthly);
  }
  UI::SetEnabled(scrollPeriodPrevButton, choice.CanStepPeriod(-1));
  UI::SetEnabled(scrollPeriodNextButton, choice.CanStepPeriod(1));
}

void MultiplayerLeaderboardsScreen::ShowBoard(std::vector<LeaderboardScore> rows) {
  // Kept for OnClickScoreLine, which finds the clan by its row. After the move `rows` is spent, so
  // the lines are drawn from `currRows`.
  currRows = std::move(rows);
  ShowRows(currRows, !choice.currPlayersLeaderboard);
}
