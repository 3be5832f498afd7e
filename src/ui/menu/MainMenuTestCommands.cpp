// The main menu's developer buttons.

#include "cloud/account/CloudSave_UserSession.h"
#include "net/web/MultiplayerWWW.h"
#include "ui/menu/MainMenu.h"

namespace {

// Keeps its own copy of the name, because the callback may run after the caller has returned.
// "GetPlayerScore" logs "CallbackGetPlayerScoreError: " and the error's name.
MultiplayerWWW::OnError LogFailureOf(std::string request) {
  return [request](MultiplayerWWWErrorCode code) { Log::Info("Callback{}Error: {}", request, EnumName(code)); };
}

// Each number brings its own leading space, so 3 and 7 give " 3 7" and an empty list gives an
// empty text.
std::string Listed(const std::vector<int>& numbers) {
  std::string text;
  for (int number : numbers) text += fmt::format(" {}", number);
  return text;
}

void LogScores(const std::vector<int>& gamesCnt, const std::vector<int>& scores, const std::vector<int>& positions) {
  Log::Info("CallbackGetPlayerScore  gamesCnt:{}  scores:{}  positions:{}", Listed(gamesCnt), Listed(scores),
            Listed(positions));
}

// The two numbers at the end of the signature go unused. A row of the logged-in account ends in
// "(You)".
void LogLeaderboard(const std::string& type, const std::vector<LeaderboardScore>& rows, int, int) {
  Log::Info("leaderboard {}", type == "0" ? "TOTAL" : type);
  for (const LeaderboardScore& row : rows) {
    const bool own = row.account_id == CloudSave_UserSession::logged_account_id;
    Log::Info("{}. {} ({}) {} {}{}", row.position, row.playerName, row.account_id, row.points, row.gamesCnt,
              own ? "(You)" : "");
  }
}

}  // namespace

// Sends a fixed sample score; both callbacks do no more than write to the log.
void MainMenu::OnTestCmd1() {
  constexpr int kPoints = 1;
  constexpr int kTier = 1;
  constexpr uint32_t kSessionID = 55;
  constexpr uint32_t kSessionKey = 666;
  MultiplayerWWW::SendPlayerScore(
      false, false, kPoints, false, kPoints, kTier, kSessionID, kSessionKey,
      [] { Log::Info("CallbackSendPlayerScore"); }, LogFailureOf("SendPlayerScore"));
}

void MainMenu::OnTestCmd2() { MultiplayerWWW::GetPlayerScore(LogScores, LogFailureOf("GetPlayerScore")); }

void MainMenu::OnTestCmd3() {
  MultiplayerWWW::GetScoreLeaderboard("2", 0, true, LogLeaderboard, LogFailureOf("GetScoreLeaderboard"));
}
