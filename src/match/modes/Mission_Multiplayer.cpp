/*
 * Decides when a multiplayer battle is over and who has won, and shows the clock. IdleVictory
 * wakes about once a second, and on the machine that may decide it starts the check of the mode,
 * then looks at the time limit. Checks that find the fight over may first wait in DelayVictory,
 * with delayedCallVictory holding off further checks meanwhile, and then hand the results to
 * MultiplayerGame. The host decides, or his deputy while he is paused. A separate loop draws the
 * clock on each machine and decides nothing.
 */
#include "match/modes/Mission_Multiplayer.h"

#include <utility>

#include "frame/components/GameAnalytics.h"
#include "frame/config/GameConfig.h"
#include "match/rules/MatchRules.h"
#include "match/spawn/PlayerMulti.h"
#include "missions/sea/Mission.h"
#include "net/session/MultiplayerConfig.h"
#include "sea/MatchQueries.h"
#include "sea/controller/Mission_UI.h"
#include "sea/forts/Fort.h"
#include "ships/Ship.h"
#include "ships/ShipsManager.h"
#include "state/factions/Party.h"
#include "ui/hints/Message.h"
#include "ui/text/Trl.h"

COMPONENT(Mission_Multiplayer);

using enum eMultiGameType;

namespace {

constexpr float kCheckInterval = 1;  // seconds
constexpr float kClockInterval = 0.05f;
constexpr int kSecondsInMinute = 60;

// There is no test for null, so callers must know that the match exists; the entry points test the
// instance first.
MultiplayerGame& Match() { return *MultiplayerGame::instance; }

int CountComputerShips() { return ShipsManager::GetNumberOfNonNetPlayerShips(false, false); }

// Counted from the list taken at the start, so it does not shrink when somebody leaves.
int StartPlayers() { return int(Match().allPlayersOnStart.size()); }

bool HasClock(const MultiplayerGame& match) {
  // A port attack has a clock even with a time limit of 0, because its time comes from elsewhere.
  return !match.Is(eMultiGameTypeBattleships) && (match.gameConfig.timeLimit > 0 || match.Is(eMultiGameTypePortAttack));
}

/// Tells him the result for a side of `own` players that met one of `others`.
void GiveResult(const MultiplayerPlayer& player, bool won, int own, int others) {
  // Both calls take the winners' number first. When three beat two, the winners are told 3 and 2,
  // and the losers, with own 2 and others 3, are told 3 and 2 as well.
  won ? Match().OnPlayerVictory(player.networkNum, own, others)
      : Match().OnPlayerDefeat(player.networkNum, others, own);
}

void GiveResultAgainstComputer(const MultiplayerPlayer& player, bool won) {
  // The computer has no roster, so the size of its side is read from the settings.
  GiveResult(player, won, StartPlayers(), Match().gameConfig.playersCount);
}

/// Nothing but a mortar hurts the fort, and without one they would fight on until the clock beats them.
Task WarnOfLastMortar() {
  const auto hasMortar = [](const Ship* ship) { return ship && ship->GetMortar() && Party::IsNetPlayer(ship->party); };
  // Until sailing is allowed the loop waits whatever ships it sees, so a list that is still empty
  // cannot set off the warning.
  while (!IsSailingAllowed() || std::ranges::any_of(ShipsManager::GetShips(), hasMortar))
    co_await Seconds(kCheckInterval);
  Message::Tell(Trl::Get("tNetNoMortar"), [] {
    const MultiplayerGame* match = MultiplayerGame::instance;
    return Fort::Stands() && match && !match->IsLocalPlayerVictoryDefeatOrDraw();
  });
}

}  // namespace

void Mission_Multiplayer::OnCreated() {
  // Has to come before the instance is set: StepSendStartingLevel takes the instance as a sign
  // that this machine is ready to begin.
  PlayerMulti::StartMission();
  instance = this;
  useReachedFinishPortAttack = GameConfig::GetConfigValueAsBool("MultiplayerUseReachedFinishPortAttack");
}

void Mission_Multiplayer::Start() {
  GameAnalytics::LogMissionStarted(eMission::multiplayer);
  if (IsMatchOfType(eMultiGameTypeRacing)) StartTask(InitRacing());
  if (IsMatchOfType(eMultiGameTypePortAttack)) StartTask(WarnOfLastMortar());
  StartTask(IdleVictory());
  if (MultiplayerGame::instance && HasClock(Match())) StartTask(RunClock());
  CallAfter(0, [] {
    Mission_UI::DisableMap();
    Mission_UI::HideMap();
  });
}

void Mission_Multiplayer::Update() {
  if (!MultiplayerGame::instance) return;
  if (Match().Is(eMultiGameTypeRacing)) StepRacing();
  PlayerMulti::StepMission();
}

// Who decides, and when.

bool Mission_Multiplayer::CanCheckVictoryConditions() {
  // Before the start somebody may still be loading, with no window to show him a result.
  const MultiplayerGame* match = MultiplayerGame::instance;
  if (!match || !match->gameStarted) return false;
  const MultiplayerPlayer* host = match->GetServerPlayer();
  // The deputy is the first in the roster who is not the host, so while the host is paused a
  // single guest takes over.
  return match->isServer || (host && host->isPaused && match->GetDeputyPlayer() == match->GetLocalPlayer());
}

Task Mission_Multiplayer::IdleVictory() {
  while (true) {
    co_await Seconds(kCheckInterval);
    // Goes on waiting instead of ending, since this task is started once.
    if (!MultiplayerGame::instance) continue;
    // Set before the question of who decides, so that guests have a running clock to show too.
    if (!timeLimitStart && HasClock(Match()) && Match().IsGameStartedCanSail()) timeLimitStart = DateTime::UtcNow();
    if (!CanCheckVictoryConditions() || delayedCallVictory) continue;
    if (MatchRules::IsCutOff(Match())) {
      // A machine that is cut off settles its own player's result and nobody else's.
      Match().OnPlayerDraw(Match().localPlayerNum);
      continue;
    }
    TellOfLostConnection();
    StartCheckOfMode();
    // A check that has gone into DelayVictory has its result on the way, and the clock must not
    // hand out another.
    if (!delayedCallVictory) CheckTimeLimitOver();
  }
}

/// Against the computer, or when his rivals in a race have gone down, he goes on alone. Otherwise the result tells him.
void Mission_Multiplayer::TellOfLostConnection() {
  const bool goesOn = MatchRules::IsAgainstComputer(Match()) || Match().Is(eMultiGameTypeRacing);
  if (!Match().disconnectedFromServer || !goesOn) return;
  // The exchange marks the message as told even if a result keeps it from being shown, so it can
  // appear once at most.
  if (std::exchange(toldOfLostConnection, true) || Match().IsLocalPlayerVictoryDefeatOrDraw()) return;
  Mission_UI::MessageBox("tNetDisconnectedFightOn");
}

void Mission_Multiplayer::StartCheckOfMode() {
  switch (const eMultiGameType type = Match().gameConfig.gameType) {
    case eMultiGameTypePvP: StartTask(CheckVictoryPvP()); break;
    case eMultiGameTypePvE: StartTask(CheckVictoryPvE()); break;
    case eMultiGameTypePortAttack: StartTask(CheckVictoryPortAttack()); break;
    case eMultiGameTypeRoyale: StartTask(CheckVictoryRoyale()); break;
    case eMultiGameTypeRacing: CheckVictoryRacing(); break;
    case eMultiGameTypeBattleships: break;
    default: Log::Error("Check victory - unknown gameType={}", EnumName(type));
  }
}

/// Lets the last ship be seen to go down.
Task Mission_Multiplayer::DelayVictory() {
  // Set before the wait, so IdleVictory starts no second check. Callers must ask
  // CanCheckVictoryConditions again afterwards, as the host may be back or the match gone by then.
  delayedCallVictory = true;
  co_await Seconds(MultiplayerConfig::delayedVictoryTime);
  delayedCallVictory = false;
}

// The modes.

int Mission_Multiplayer::CountShipsOf(const MultiplayerPlayer& player) {
  return ShipsManager::GetNumberOfPartyShips(player.party, false, false);
}

int Mission_Multiplayer::CountPlayersShips() {
  int ships = 0;
  for (const auto& player : Match().players) ships += CountShipsOf(*player);
  return ships;
}

void Mission_Multiplayer::BenchSunkPlayers() {
  // With no ship left at all nobody is benched, because the result is due for everybody.
  if (CountPlayersShips() == 0) return;
  for (const auto& player : Match().players) {
    if (CountShipsOf(*player) == 0) Match().OnPlayerLostShips(player->networkNum, false);
  }
}

Task Mission_Multiplayer::CheckVictoryPvP() {
  // Both arrays are indexed by team. Starters come from the list at the start, ships from the
  // players still here.
  std::array<int, 2> starters{}, ships{};
  for (const auto& player : Match().allPlayersOnStart) ++starters[size_t(player->team)];
  for (const auto& player : Match().players) ships[size_t(player->team)] += CountShipsOf(*player);
  for (const auto& player : Match().players) {
    // Just those whose team fights on are benched; a team sunk as a whole gets its result below.
    if (CountShipsOf(*player) == 0 && ships[size_t(player->team)] > 0)
      Match().OnPlayerLostShips(player->networkNum, false);
  }
  if (ships[0] > 0 && ships[1] > 0) co_return;

  co_await DelayVictory();
  if (!CanCheckVictoryConditions()) co_return;
  for (const auto& player : Match().players) {
    const auto team = size_t(player->team);
    // The ships were counted before the wait, so a loss during it changes nothing. If both teams
    // were down by then, both lose.
    GiveResult(*player, ships[team] > 0, starters[team], starters[1 - team]);
  }
}

Task Mission_Multiplayer::CheckVictoryPvE() {
  BenchSunkPlayers();
  // Kept for the result, so a last ship that sinks during the wait does not turn a victory into a
  // defeat.
  const bool afloat = CountPlayersShips() > 0;
  if (afloat && CountComputerShips() > 0) co_return;

  co_await DelayVictory();
  if (!CanCheckVictoryConditions()) co_return;
  for (const auto& player : Match().players) GiveResultAgainstComputer(*player, afloat);
}

Task Mission_Multiplayer::CheckVictoryPortAttack() {
  BenchSunkPlayers();
  // With four starters the second wave comes once five or fewer computer ships are left. The
  // deputy never creates it, and the flag lets it come once.
  if (Match().isServer && !createdPortAttackSecondWave && StartPlayers() >= CountComputerShips() - 1) {
    createdPortAttackSecondWave = true;
    PlayerMulti::CreateSecondWaveShips(StartPlayers());
    co_return;  // The port is not taken while they are on their way.
  }
  const bool afloat = CountPlayersShips() > 0;
  // The attack goes on while the players have a ship and either computer ships or the fort remain.
  if (afloat && (CountComputerShips() > 0 || Fort::Stands())) co_return;

  if (!useReachedFinishPortAttack) {
    co_await DelayVictory();
    if (!CanCheckVictoryConditions()) co_return;
  } else if (afloat && !std::exchange(portAttackCompleted, true)) {
    Match().SendPortAttackCompleted();
  }
  // One captain in the harbour takes the port for all who have no ship left, even if he has gone since.
  const bool entered = std::ranges::any_of(Match().allPlayersOnStart, &MultiplayerPlayer::reachedFinishPortAttack);
  for (const auto& player : Match().players) {
    const bool isIn = player->reachedFinishPortAttack || (entered && CountShipsOf(*player) == 0);
    const bool won = useReachedFinishPortAttack ? isIn : afloat;
    // A captain still afloat outside the harbour gets no result yet and is looked at again next
    // time. Once all ships are gone, those who have not won are defeated.
    if (won || !afloat) GiveResultAgainstComputer(*player, won);
  }
}

Task Mission_Multiplayer::CheckVictoryRoyale() {
  BenchSunkPlayers();
  // Ships are counted here, not players, and none left ends the fight too.
  if (CountPlayersShips() > 1) co_return;

  co_await DelayVictory();
  if (!CanCheckVictoryConditions()) co_return;
  // Unlike in the team fight, ships are counted after the wait, so a last ship that sinks
  // meanwhile loses as well. With eight starters the numbers are 1 and 7.
  for (const auto& player : Match().players) GiveResult(*player, CountShipsOf(*player) > 0, 1, StartPlayers() - 1);
}

// The clock: the time limit or, in a port attack, the time to bring the fort down.

std::optional<int> Mission_Multiplayer::SecondsLeft() const {
  // Empty means there is no clock to show or obey. Without a time limit the start is never set, so
  // a limit of 0 does not count as time run out.
  if (!MultiplayerGame::instance || !timeLimitStart) return std::nullopt;
  const MultiplayerGameConfig& config = Match().gameConfig;
  int64_t limit = int64_t(config.timeLimit) * kSecondsInMinute;
  if (Match().Is(eMultiGameTypePortAttack)) {
    // Once the fort is down the clock stops, and time can no longer defeat the attackers.
    if (!Fort::Stands()) return std::nullopt;
    // This is in seconds already, unlike the limit above, and double speed halves it.
    limit = MultiplayerConfig::portAttackDestroyFortTimeSec / (config.speed2x ? 2 : 1);
  }
  // Cut to whole seconds, so 0.9 left counts as 0. Without the lower bound, a check that comes
  // once a second could step past 0 and never see the time run out.
  return std::max(TruncateToInt(float(double(limit) - DateTime::UtcNow().SecondsSince(*timeLimitStart))), 0);
}

void Mission_Multiplayer::CheckTimeLimitOver() const {
  // An empty value also differs from 0, so a match without a clock returns here.
  if (SecondsLeft() != 0) return;
  for (const auto& player : Match().players) {
    const int number = player->networkNum;
    // Failing to bring the fort down in time is a defeat for all; elsewhere time running out is a
    // draw.
    Match().Is(eMultiGameTypePortAttack) ? Match().OnPlayerDefeat(number, 0, 0) : Match().OnPlayerDraw(number);
  }
}

void Mission_Multiplayer::DisplayTimeLimit() const {
  const std::optional<int> left = SecondsLeft();
  if (!left) return Mission_UI::ShowTimeLimit(false, "", false);
  // 125 seconds show as 2:05.
  const std::string text = fmt::format("{}:{:02}", *left / kSecondsInMinute, *left % kSecondsInMinute);
  // The last flag is set from 0:59 down, not yet at 1:00.
  Mission_UI::ShowTimeLimit(true, text, *left < kSecondsInMinute);
}

Task Mission_Multiplayer::RunClock() const {
  while (true) {
    // Drawn before the first wait, so the display is right from the start, and hidden again
    // whenever SecondsLeft is empty.
    DisplayTimeLimit();
    co_await Seconds(kClockInterval);
  }
}
