/*
 * Runs a race on each device: it counts down to the start, watches the local ship cross her next
 * gate, and keeps the order of the field. PassGate moves the local ship on and sends the news
 * through the match, while ReceivePlayerRacingCheckpoint takes in such reports and writes gate,
 * lap and place into the player's record. Those records feed the ranking, the score panel and the
 * check for finishers. InitRacing has to find the gates first, since the gate index stays at -1
 * without them and no crossing is looked for.
 */
#include "match/MultiplayerGame.h"
#include "match/modes/Mission_Multiplayer.h"
#include "match/modes/MultiplayerRacingData.h"
#include "match/rules/RaceRules.h"
#include "sea/camera/CameraMovement.h"
#include "sea/command/ShipControl.h"
#include "sea/controller/Mission_UI.h"
#include "ships/Ship.h"
#include "ships/ShipsManager.h"
#include "state/player/eBackFromMulti.h"
#include "ui/hints/IngameUI.h"
#include "ui/text/Trl.h"
#include "ui/widgets/MUI_Fade.h"

using RaceRules::GetPlayerScorePrior;

namespace {

constexpr float kLapLineDelay = 0.1f;  // seconds
constexpr float kGoMessageSeconds = 2;
constexpr float kShortestStep = 0.1f;  // metres
constexpr float kTargetAheadAfterFinish = 10;

// Dereferences without a test, so a caller that may run without a match must check
// MultiplayerGame::instance first.
MultiplayerGame& Match() { return *MultiplayerGame::instance; }

// Gates and ships are compared at height zero, so waves and the height of a marker do not affect
// distances.
Vec3 OnWater(const Object& object) { return WithY(object.Position(), 0); }

bool HasFinished(const MultiplayerPlayer* player) { return player->racingFinishPlaceLocal > 0; }

}  // namespace

// The course.

Task Mission_Multiplayer::InitRacing() {
  const Object* course = Scene::Find("MultiplayerRacingData");
  racingData = course ? course->Get<MultiplayerRacingData>() : nullptr;
  // A missing object, a missing component and an empty list all give zero gates, so one test
  // covers them. The index is then left at -1.
  if (GateCount() == 0) {
    Log::Error("MultiplayerRacingData {}", !course       ? "object not found"
                                           : !racingData ? "component not found"
                                                         : "checkpoints.Length == 0");
    co_return;
  }
  nextRacingCheckpointIndex = 0;
  // A setting of 0 still means one lap, so GateAfter has a finish to reach.
  racingLapsCount = std::max(Match().gameConfig.racingLaps, 1);
  co_await Seconds(kLapLineDelay);
  if (racingLapsCount > 1) ShowLap();
}

int Mission_Multiplayer::GateCount() const { return racingData ? int(racingData->checkpoints.size()) : 0; }

Vec3 Mission_Multiplayer::GetCheckpointA(int idx) const {
  if (idx >= 0 && idx < GateCount()) return OnWater(*racingData->checkpoints[size_t(idx)]);
  Log::Error("bad idx");
  return kZero;
}

// A failure gives kOne where GetCheckpointA gives kZero, so a bad index yields two distinct points
// and not a gate without length.
Vec3 Mission_Multiplayer::GetCheckpointB(int idx) const {
  const Object* gate = idx >= 0 && idx < GateCount() ? racingData->checkpoints[size_t(idx)].get() : nullptr;
  if (gate && gate->Child(0)) return OnWater(*gate->Child(0));
  Log::Error("{}", gate ? "missing child" : "bad idx");
  return kOne;
}

// Steers for the nearest point of the gate, not for its middle. Once no gate is left, the target
// lies straight ahead of the bow, so her own heading counts as right. Without a ship it is kZero.
Vec3 Mission_Multiplayer::GetCurrentCheckpointDirectionTarget() const {
  const Ship* ship = ShipControl::GetShip();
  if (!ship) return kZero;
  const int gate = nextRacingCheckpointIndex;
  if (gate < 0) return ship->object->Position() + ship->object->Forward() * kTargetAheadAfterFinish;
  return RaceRules::NearestPointOnSegment(GetCheckpointA(gate), GetCheckpointB(gate), OnWater(*ship->object));
}

// The local ship.

void Mission_Multiplayer::StepRacing() {
  StepCountdown();
  StepRacingCheckpoint();
  // The box waits until the local result is known and no player's ship is counted any more, so a
  // finisher can go on watching the others.
  const bool nothingToWatch = Match().IsLocalPlayerVictoryDefeatOrDraw() && CountPlayersShips() == 0;
  if (nothingToWatch && IngameUI::IsVisible() && !MUI_Fade::IsFading()) {
    Mission_UI::MessageBox(
        Match().disconnectedFromServer ? "tNetDisconnedtedFromServerInGame" : "tNetRacingFinishedInfo", false,
        ExitFinishedRacing);
  }
}

void Mission_Multiplayer::StepCountdown() {
  // The start time is taken in the first step after the match has started, and the count ends once
  // sailing is allowed.
  if (!Match().gameStarted || Match().IsGameStartedCanSail()) return;
  if (!countdownStartTime) countdownStartTime = DateTime::UtcNow();
  // Fractions are cut off and the top is clamped to 5. At 0 s elapsed 6 becomes 5, at 1.5 s 4.5
  // becomes 4, and at 5.2 s 0.8 becomes 0, so the race starts just after five seconds. The lower
  // clamp covers a long stall.
  const int left = Clamp(int(countdownSec - DateTime::UtcNow().SecondsSince(*countdownStartTime)), 0, countdownSec - 1);
  if (left > 0) return Mission_UI::MessageInfo(fmt::format("{}...", left));
  Match().SetRacingStarted();
  Mission_UI::MessageInfo(Trl::Get("tNetRacingCountdownGo"), kGoMessageSeconds, true);
}

void Mission_Multiplayer::StepRacingCheckpoint() {
  const Ship* ship = ShipControl::GetShip();
  const int gate = nextRacingCheckpointIndex;
  if (!ship || gate < 0) return;
  // The last position is stored without the world offset and gets the current one back before use.
  // Otherwise a shift of the floating origin between two steps would look like a leap of the ship
  // and might cross a gate.
  const Vec3 origin = WithY(CameraMovement::worldOffset, 0);
  const Vec3 here = OnWater(*ship->object);
  if (!racingLastShipPosition) racingLastShipPosition = here - origin;

  const Vec3 before = *racingLastShipPosition + origin;
  // So short a step has no reliable direction. The old position is kept, so that slow drifting
  // adds up until it is long enough to test. The very first call ends here too, as both points are
  // then the same.
  if (Distance(before, here) < kShortestStep) return;
  racingLastShipPosition = here - origin;
  if (RaceRules::PassesGate(GetCheckpointA(gate), GetCheckpointB(gate), before, here)) PassGate();
}

// Take gates A B C A and two laps. From gate 0 the index goes 1, 2, 3, then to gate 1 with one lap
// completed, because A has just been crossed as the last gate. After the next 3 comes -1 with two
// laps, which is the finish. Sender and receivers both use this rule, so they agree on what may
// follow.
std::pair<int, int> Mission_Multiplayer::GateAfter(int gate, int laps) const {
  if (gate + 1 < GateCount()) return {gate + 1, laps};
  if (laps + 1 >= racingLapsCount) return {-1, racingLapsCount};
  // Both entries must be the same object. On a course whose ends differ, the next lap begins at
  // gate 0.
  const bool lineIsFirstGate = GateCount() > 1 && racingData->checkpoints.front() == racingData->checkpoints.back();
  return {lineIsFirstGate ? 1 : 0, laps + 1};
}

void Mission_Multiplayer::PassGate() {
  bool recreateCargoPickups = false;
  const int lapBefore = racingCurrLaps;
  std::tie(nextRacingCheckpointIndex, racingCurrLaps) = GateAfter(nextRacingCheckpointIndex, racingCurrLaps);
  // The finish also raises the lap count, but there is no further lap to show or to renew pickups
  // for.
  if (racingCurrLaps > lapBefore && racingCurrLaps < racingLapsCount) {
    ShowLap();
    // This has to come before the report is sent, while the record of the local player still holds
    // the old lap, so that only the others are counted.
    const auto ahead = std::ranges::count_if(
        Match().players, [this](const auto& player) { return player->racingCheckpointLaps >= racingCurrLaps; });
    recreateCargoPickups = RaceRules::RenewsPickups(int(Match().players.size()), int(ahead));
  }
  Match().SendPlayerRacingCheckpoint(nextRacingCheckpointIndex, racingCurrLaps, recreateCargoPickups);
}

void Mission_Multiplayer::ShowLap() const {
  // The count holds completed laps, so the lap now being sailed is one more.
  Mission_UI::ShowRacingInfo(true, Trl::GetFormat("tNetRacingLapFormat", racingCurrLaps + 1, racingLapsCount));
}

bool Mission_Multiplayer::IsPlayerShipAvoidingRacing() const {
  const Ship* ship = ShipControl::GetShip();
  if (!ship || !MultiplayerGame::instance || nextRacingCheckpointIndex < 0) return false;
  const auto ranking = GetPlayersSortedByPosition();
  if (ranking.empty() || Match().IsLocalPlayerLostShipsVictoryDefeatOrDraw()) return false;

  // Progress is measured in gates. With 8 gates, a leader at gate 3 after one lap has 11, and a
  // ship at gate 6 of her first lap has 6. The gap of 5 reaches the limit of 4.
  const int leaderGates = ranking.front()->racingCheckpointIndex + ranking.front()->racingCheckpointLaps * GateCount();
  const int ownGates = nextRacingCheckpointIndex + racingCurrLaps * GateCount();
  if (leaderGates - ownGates < GateCount() / 2) return false;
  const Vec3 toGate = GetCurrentCheckpointDirectionTarget() - ship->object->Position();
  // Being far behind is not enough: the gate must also lie behind her beam, or she must carry no
  // sail.
  return Dot(toGate, ship->object->Forward()) < 0 || ship->sailState == eSailState::none;
}

// The field.

void Mission_Multiplayer::ReceivePlayerRacingCheckpoint(int playerNum, int checkpointIndex, int laps,
                                                        bool recreateCargoPickups) {
  MultiplayerPlayer* racer = Match().FindPlayer(playerNum);
  // A finisher must be turned away here. His index is -1, which the test below would take for gate
  // 0, and a further report could then pass as valid.
  if (!racer || GateCount() == 0 || racer->racingCheckpointLaps >= racingLapsCount) return;
  // He passes one after the other, and his word for each arrives.
  if (std::pair(checkpointIndex, laps) !=
      GateAfter(std::max(racer->racingCheckpointIndex, 0), racer->racingCheckpointLaps))
    return;
  racer->racingCheckpointIndex = checkpointIndex;
  racer->racingCheckpointLaps = laps;
  // Counts those already at the same gate and lap, so the first to get there has 0 and the second
  // 1. Racers who have moved on need no counting, since their higher gate ranks them ahead.
  racer->racingCheckpointPlace = int(std::ranges::count_if(Match().players, [&](const auto& other) {
    return other.get() != racer && other->racingCheckpointLaps == laps &&
           other->racingCheckpointIndex == checkpointIndex;
  }));
  // Several racers may ask for the same lap when their reports cross on the way. The set lets only
  // the first request through, and the flag is tested first so that a plain report does not use up
  // the lap.
  if (recreateCargoPickups && recreatedCargoPickupsAtLap.insert(laps).second) ShipsManager::RecreateCargoPickups();
  UpdateRacingScoreInfo();
}

std::vector<const MultiplayerPlayer*> Mission_Multiplayer::GetPlayersSortedByPosition() {
  std::vector<const MultiplayerPlayer*> ranking;
  // The list from the start still holds those who have left, so a finisher keeps his line after
  // leaving. Until it is filled, the current players are used.
  for (const auto& player : Match().allPlayersOnStart.empty() ? Match().players : Match().allPlayersOnStart) {
    const bool counts = HasFinished(player.get()) || Match().FindPlayer(player->networkNum);
    if (counts && GetPlayerScorePrior(*player) >= 0) ranking.push_back(player.get());
  }
  std::stable_sort(ranking.begin(), ranking.end(),
                   [](const auto* a, const auto* b) { return GetPlayerScorePrior(*a) > GetPlayerScorePrior(*b); });
  return ranking;
}

void Mission_Multiplayer::UpdateRacingScoreInfo() {
  const auto ranking = GetPlayersSortedByPosition();
  // Nothing appears before the first gate is passed, but a panel once shown is also redrawn for an
  // empty ranking, or departed names would stay on it.
  if (ranking.empty() && !showingRacingScore) return;
  const bool anyFinished = std::ranges::any_of(ranking, HasFinished);
  std::vector<std::string> lines;
  for (const MultiplayerPlayer* player : ranking) {
    // Blanks stand in for the number of those still racing. Before the first finish no line gets a
    // prefix.
    const std::string place = HasFinished(player) ? fmt::format("{}. ", player->racingFinishPlaceLocal) : "   ";
    lines.push_back((anyFinished ? place : "") + MultiplayerGame::GetNameWithClan(player));
  }
  showingRacingScore = true;
  Mission_UI::ShowRacingScore(true,
                              Trl::Get(anyFinished ? "tNetRacingScoreTitleFinish" : "tNetRacingScoreTitleOngoning"),
                              Str::Join(lines, "\n"));
}

void Mission_Multiplayer::OnPlayerRemoved() {
  if (MultiplayerGame::instance && Match().Is(eMultiGameType::eMultiGameTypeRacing)) UpdateRacingScoreInfo();
}

void Mission_Multiplayer::CheckVictoryRacing() const {
  if (!racingData) return;
  MultiplayerGame& match = Match();
  BenchSunkPlayers();
  if (CountPlayersShips() == 0) {
    for (const auto& player : match.players) match.OnPlayerDefeat(player->networkNum, 0, 0);
  }
  for (const auto& player : match.players) {
    // One whose place is still on its way back must not be given another.
    const bool racing = !HasFinished(player.get()) && !match.IsPlayerLostShipsVictoryDefeatOrDraw(player.get());
    if (!racing || player->racingCheckpointLaps < racingLapsCount) continue;
    int lastPlace = 0;
    // Finishers who have left still count, so their places are not given out again. With 1 and 2
    // taken, the next is 3.
    for (const auto& other : match.allPlayersOnStart) lastPlace = std::max(lastPlace, other->racingFinishPlaceLocal);
    match.SetPlayerFinishedRacing(player->networkNum, lastPlace + 1);
  }
}

// After the finish.

MultiplayerPlayer* Mission_Multiplayer::GetOtherPlayerNotFinishedRacing(bool selectLeading) {
  if (!MultiplayerGame::instance) return nullptr;
  MultiplayerPlayer* found = nullptr;
  for (const auto& player : Match().players) {
    if (player->networkNum == Match().localPlayerNum) continue;
    if (MultiplayerGame::IsPlayerLostShipsVictoryDefeatOrDraw(player.get())) continue;
    // Without selectLeading the first match in the list is kept. A player before his first gate
    // has a score of -1 but still qualifies, so null means that nobody else is racing.
    if (!found || (selectLeading && GetPlayerScorePrior(*player) > GetPlayerScorePrior(*found))) found = player.get();
  }
  return found;
}

void Mission_Multiplayer::SwitchFinishedPlayerToObserver() {
  Match().OnPlayerLostShips(Match().localPlayerNum, true);
  if (Ship* ship = ShipControl::GetShip()) {
    ship->RemovePlayerShip();
    ship->Remove();
  }
}

// Either answer to the box leads home. If the match is already gone, the return counts as a
// defeat.
void Mission_Multiplayer::ExitFinishedRacing(bool) {
  const bool won = MultiplayerGame::instance && Match().IsLocalPlayerVictory();
  if (Mission_UI* ui = Mission_UI::inst) {
    ui->StartTask(ui->BackFromMissionToBase(won ? eBackFromMulti::Victory : eBackFromMulti::Defeat));
  }
}
