/*
 * Runs a two-player match from laying out to the result. Update steps the clock of the current
 * phase and sends the board once it is due; when both boards are exchanged, ReceiveBoard starts
 * the moves. The player's shots go through SetClickOnEnemyBoard and the opponent's through
 * ReceiveBattleshipsPacket into ReveiceEnemyMove, and SetPlayerMove hands over the turn and
 * restarts the clock. The counters moveNumber and enemyMissesLeft keep the devices in step when
 * shots and time-outs cross. SetEndGame sets victory, after which clocks and packets are ignored.
 */
#include "minigames/battleships/BattleshipsWindow.h"

#include "engine/audio/SoundSource.h"
#include "engine/render/Text.h"
#include "engine/services/Prefs.h"
#include "engine/services/Settings.h"
#include "frame/platform/Platform.h"
#include "match/MultiplayerGame.h"
#include "match/rules/MatchRules.h"
#include "minigames/battleships/BattleshipsBoard.h"
#include "minigames/battleships/BattleshipsScaleAnim.h"
#include "net/session/MultiplayerConfig.h"
#include "ui/UI.h"
#include "ui/settings/MUI_data.h"
#include "ui/text/Trl.h"

COMPONENT(BattleshipsWindow,
          FIELDS(mode2Boards, mode1Board, boardPlayer, posBoardEnemy, pos1BoardMode, buttonRandom2, buttonReady2,
                 buttonRandom1, buttonReady1, chatButton),
          FIELDS(enemyLabel, statusPlayer, statusEnemy, statusText, timerText2, timerText1, statusColorError),
          FIELDS(sunkEnemyShipsInfo2, sunkEnemyShipsInfo1, sunkEnemyShips2, sunkEnemyShips1,
                 delaySwitch1ModeBoardPlayer, delaySwitch1ModeBoardEnemy, audioShoot, audioMiss, audioHit,
                 audioHitSunk),
          MESSAGES(OnClickRandom, OnClickReady, OnSwitchTo1BoardMode, OnSwitchTo2BoardsMode));

namespace {

constexpr const char* kLayoutKey = "Battleships1BoardMode";
constexpr float kEnlargeRatio = 0.8f;
constexpr int kEverybody = -1;
// Off the board on purpose: IsOnBoard is false for it, so a passed move skips the pause that shows
// a miss.
constexpr BoardCell kNoShot{-1, -1};

// Seconds.
constexpr int kMinute = 60;
constexpr float kErrorShown = 5;
constexpr float kShotFlight = 0.5f;
constexpr float kResultDelay = 3;
/// How long past the limit the opponent's move may still arrive.
constexpr int kLateMoveGrace = 5;
/// After a pause, what was sent meanwhile gets this long to come in before anybody is timed out.
constexpr float kResumeGrace = 2;
/// Bad lines hold back the end of one move, and the next, for no longer. A cheat would end every move.
constexpr int kLongestSilence = 60;

constexpr std::pair<const char*, float> kTips[] = {{"tBattleshipsInfoEditShips", 5},
                                                   {"tBattleshipsInfoMove", 4},
                                                   {"tBattleshipsInfoRotate", 4},
                                                   {"tBattleshipsInfoCollide", 6}};

// Serves for sending and for reading, so both devices must hold the same key.
std::string Scrambled(std::string_view board) { return Scramble(board, Settings::Get("battleships_key")); }

std::string MinutesAndSeconds(int seconds) { return fmt::format("{}:{:02}", seconds / kMinute, seconds % kMinute); }

/// It wraps, for the opponent may have sent any number.
int NextMove(int moveNumber) { return int(unsigned(moveNumber) + 1); }

// The callers must have made sure that there is a match. Without a local player the answer is no.
bool HasJustResumed() {
  const MultiplayerPlayer* local = MultiplayerGame::instance->GetLocalPlayer();
  return local && Time::Real() - local->setPausedTimeUnscaled <= kResumeGrace;
}

// A lost fleet counts as a death of its owner. Nothing is counted if the match or the player is
// gone.
void CountLostFleet(int playerNum) {
  const MultiplayerGame* match = MultiplayerGame::instance;
  if (MultiplayerPlayer* loser = match ? match->FindPlayer(playerNum) : nullptr) ++loser->deathsCount;
}

void PlayAtBattleVolume(SoundSource* source) {
  if (!source) return;
  source->volume = MUI_data::GetFloat(eSlider::volumeBattle);
  source->Play();
}

}  // namespace

void BattleshipsWindow::OnCreated() {
  object->Send("SetEnlargeScale", float(kEnlargeRatio));
  statusColorNormal = statusText->color;

  const Object* own = boardPlayer->object;
  // The enemy's board is a copy of the player's, taken before Init has run on either.
  Object* enemy = own->Clone(posBoardEnemy->Position(), kNoRotation, own->Parent());
  enemy->name = "BoardEnemy";
  enemy->Require<Renderer>().SetMaterial(posBoardEnemy->Require<Renderer>().SharedMaterial());
  posBoardEnemy->Destroy();
  boardEnemy = &enemy->Require<BattleshipsBoard>();
  // Kept before Start can switch the layout, since the single layout overwrites both placements
  // and Switch1BoardMode needs them to go back.
  playerBoard2Mode = {own->LocalPosition(), own->LocalScale()};
  enemyBoard2Mode = {enemy->LocalPosition(), enemy->LocalScale()};

  boardPlayer->Init(this, true);
  boardEnemy->Init(this, false);
  FindOpponent();
}

void BattleshipsWindow::Start() {
  StartTask(ShowEditingStatusTips());
  // Until a choice has been saved, phones and tablets begin with the single board.
  Switch1BoardMode(Prefs::GetInt(kLayoutKey, Platform::android || Platform::iOS) != 0);
}

void BattleshipsWindow::Update() {
  const MultiplayerGame* match = MultiplayerGame::instance;
  if (!match || IsEndGame()) return;
  boardPlayer->IsInEditMode() ? StepEditClock() : StepMoveClock();
  // Asked in every frame, because the player may be ready before the match has started.
  SendBoardWhenDue();
  // Alone in the match, the player wins, unless MatchRules::IsCutOff holds. SetEndGame sets
  // victory before its first wait, so the check at the top keeps this from starting again.
  if (match->players.size() == 1 && !MatchRules::IsCutOff(*match)) StartTask(SetEndGame(true));
}

void BattleshipsWindow::OnDestroyed() { Prefs::SetInt(kLayoutKey, isMode1Board); }

// Layout and texts.

void BattleshipsWindow::Switch1BoardMode(bool on) {
  isMode1Board = on;
  mode1Board->SetActive(on);
  mode2Boards->SetActive(!on);
  const Placement single{pos1BoardMode->LocalPosition(), pos1BoardMode->LocalScale()};
  for (BattleshipsBoard* board : {boardPlayer, boardEnemy}) {
    // In the single layout both boards get the same place; ShowBoardInPlay then leaves only one of
    // them visible.
    const Placement& place = on ? single : board == boardPlayer ? playerBoard2Mode : enemyBoard2Mode;
    board->object->Attach(on ? mode1Board : mode2Boards);
    board->object->SetLocalPosition(place.position);
    board->object->SetLocalScale(place.scale);
    // The factor makes up for the board's own scale: if the player's board has 1 in the double
    // layout and 2 in the single one, the labels get 0.5.
    board->ScaleLabels(playerBoard2Mode.scale.x / place.scale.x);
  }
  ShowBoardInPlay();
}

void BattleshipsWindow::ShowBoardInPlay() {
  // With two boards both are shown. The single layout shows the enemy's board during the player's
  // move and the player's own otherwise, which includes laying out, when playerMove is still
  // false.
  SetActive(boardPlayer, !isMode1Board || !playerMove);
  SetActive(boardEnemy, !isMode1Board || playerMove);
  sunkEnemyShipsInfo1->SetActive(playerMove);
  sunkEnemyShipsInfo2->SetActive(playing);
}

void BattleshipsWindow::ShowStatus(std::string_view key, bool error) {
  statusText->color = error ? statusColorError : statusColorNormal;
  // Any later status that is no error clears the time, so the tips need not wait for it.
  errorStartTime = error ? std::optional(Time::Now()) : std::nullopt;
  UI::SetText(statusText, key.empty() ? "" : Trl::Get(key));
}

void BattleshipsWindow::ShowTimer(const std::string& time) {
  // Both timers always get the same text, so one comparison serves for both and spares setting it
  // in each frame.
  if (timerText2->text == time) return;
  for (Text* timer : {timerText2, timerText1}) UI::SetText(timer, time);
}

Task BattleshipsWindow::ShowEditingStatusTips() {
  // The condition is tested again after each wait, so a tip that was due does not overwrite the
  // status of a game that has begun.
  for (size_t tip = 0; boardPlayer->IsInEditMode() && !IsEndGame();) {
    // A fresh error holds the tips back; the same tip is tried again each second.
    if (errorStartTime && Time::Now() - *errorStartTime < kErrorShown) {
      co_await Seconds(1);
      continue;
    }
    ShowStatus(kTips[tip].first);
    co_await Seconds(kTips[tip].second);
    tip = (tip + 1) % std::size(kTips);
  }
}

void BattleshipsWindow::ShowEnemyShipSunk(eBShipType type, const Object& wreck) {
  const BattleshipsFleet& fleet = boardEnemy->Ships();
  const auto firstOfType = std::ranges::find(fleet, type, &BShipInfo::type) - fleet.begin();
  // The icons follow fleet order, so a type's first index plus the number already sunk gives the
  // slot. The first mast3 is at index 1, so the second one to sink takes slot 2. The count goes up
  // here, so this must run once for each wreck.
  const size_t slot = size_t(firstOfType + sunkOfType[size_t(type)]++);
  for (auto* icons : {&sunkEnemyShips2, &sunkEnemyShips1}) {
    Object* afloat = icons->at(slot);
    Object* sunk = wreck.Clone(afloat->Position(), afloat->Rotation(), afloat->Parent());
    sunk->SetLocalScale(afloat->LocalScale());
    sunk->SetActive(true);
    // The copy may bring the landing pulse along; ending it takes the icon straight to its final
    // size.
    if (auto* pulse = sunk->Get<BattleshipsScaleAnim>()) pulse->EndAnim();
    afloat->Destroy();
    icons->at(slot) = sunk;
  }
}

Task BattleshipsWindow::PlayAudioSfx(bool hit, bool sunk) {
  if (!MUI_data::Get(eCheck::soundBattle) || MUI_data::GetFloat(eSlider::volumeBattle) <= 0) co_return;
  if (audioShoot) {
    PlayAtBattleVolume(audioShoot);
    // The result is heard only after the shot has landed; without a shot sound there is nothing to
    // wait for.
    co_await Seconds(kShotFlight);
  }
  PlayAtBattleVolume(sunk ? audioHitSunk : hit ? audioHit : audioMiss);
}

// Clocks.

int BattleshipsWindow::SecondsLeftOf(int limit) const {
  // Goes below zero once the limit has passed, which StepMoveClock needs for the grace: with a
  // limit of 30, it gives -6 after 36 seconds. Before the clock has started, the full limit is
  // left.
  return timeStart ? int(limit - DateTime::UtcNow().SecondsSince(*timeStart)) : limit;
}

void BattleshipsWindow::StepEditClock() {
  if (!timeStart && MultiplayerGame::instance->gameStarted) timeStart = DateTime::UtcNow();
  const int limit = int(MultiplayerConfig::timeStartGameBattleships);
  const int left = std::max(SecondsLeftOf(limit), 0);
  ShowTimer(limit > kMinute ? MinutesAndSeconds(left) : fmt::format("{:02}", left));
  if (left > 0) return;
  // OnClickReady refuses a fleet with badly placed ships, so when time is up such a fleet is laid
  // out anew first.
  if (boardPlayer->AreSomeShipsOnBadPos()) boardPlayer->RandomizePositions();
  OnClickReady();
}

void BattleshipsWindow::StepMoveClock() {
  const int limit = MultiplayerGame::instance->gameConfig.timeLimit;
  // Without a time limit, no move is timed out and the timer stays blank.
  if (!playing || limit <= 0) return ShowTimer("");
  const int left = SecondsLeftOf(limit);
  const int shown = std::max(left, 0);
  ShowTimer(!playerMove ? "" : limit > kMinute ? MinutesAndSeconds(shown) : std::to_string(shown));

  // The clock ran on during the pause, so the limit may seem long past although the opponent's
  // packets are still to be read.
  if (HasJustResumed()) return;
  if (playerMove && left <= 0) {
    // The player's own time-out is an ordinary move without a shot, so the opponent receives it as
    // a miss.
    StartTask(SetClickOnEnemyBoard(kNoShot));
  } else if (!playerMove && left <= -kLateMoveGrace) {
    // The made-up miss below takes one from the count again, so this leaves room for the late shot
    // to be accepted.
    ++enemyMissesLeft;  // His shot may be on its way.
    lastTimeout = NextMove(moveNumber);
    StartTask(ReveiceEnemyMove(kNoShot, lastTimeout));
    // Sent last, because SendToOpponent reads moveNumber, which ReveiceEnemyMove has raised to the
    // number of the timed-out move.
    SendToOpponent(moveTimedOut, kNoShot);
  }
}

// Getting ready.

void BattleshipsWindow::FindOpponent() {
  const MultiplayerGame* match = MultiplayerGame::instance;
  UI::SetKey(enemyLabel, "tBattleshipsEnemy");
  if (!match || match->players.size() < 2) return;
  // With two players, the opponent is whichever of the first two is not the local one.
  const MultiplayerPlayer& opponent = *match->players[match->players[0].get() == match->GetLocalPlayer() ? 1 : 0];
  netOpponentPlayerNum = opponent.networkNum;
  UI::SetText(enemyLabel, opponent.name);
  UI::SetKey(statusEnemy, "tBattleshipsEnemyStatusSelecting");
}

void BattleshipsWindow::OnClickRandom() { boardPlayer->RandomizePositions(); }

void BattleshipsWindow::OnClickReady() {
  // The clock comes here too when the time for laying out is up.
  if (IsEndGame()) return;
  if (boardPlayer->AreSomeShipsOnBadPos()) return ShowStatus("tBattleshipsReadyError", true);
  for (Object* button : {buttonRandom2, buttonReady2, buttonRandom1, buttonReady1}) button->SetActive(false);
  ShowStatus("");
  UI::SetKey(statusPlayer, "tBattleshipsStatusReady");
  boardPlayer->FinishEditMode();
  SendBoardWhenDue();
}

/// Until the match has started the opponent may still be loading, with no window to take the board.
void BattleshipsWindow::SendBoardWhenDue() {
  MultiplayerGame* match = MultiplayerGame::instance;
  if (boardSent || boardPlayer->IsInEditMode() || !match || !match->gameStarted) return;
  // Set before sending: should the packet come back to this device within the call, ReceiveBoard
  // must already find it true.
  boardSent = true;
  match->SendBattleshipsPacket(kEverybody, boardReady, 0, 0, 0, Scrambled(GetShipsAsString(boardPlayer->Ships())));
}

void BattleshipsWindow::ReceiveBoard(int fromPlayerNum, const std::string& scrambled) {
  // Only the first board from the opponent counts; a later one cannot change his fleet.
  if (fromPlayerNum == netOpponentPlayerNum && !enemyIsReady) {
    enemyIsReady = true;
    UI::SetKey(statusEnemy, "tBattleshipsStatusReady");
    boardEnemy->SetShips(ReadShipsFromString(Scrambled(scrambled)));
  }
  // Whichever call first finds both boards exchanged starts the game. A packet from another
  // number, such as the player's own sent to everybody, skips the block above but still reaches
  // this test.
  if (!boardSent || !enemyIsReady) return;
  playing = true;
  for (Text* status : {statusPlayer, statusEnemy}) UI::SetText(status, "");
  // The server moves first. Its opponent may not miss until the server has missed once, while on
  // the other device the opponent's first turn is already open.
  enemyMissesLeft = MultiplayerGame::instance->isServer ? 0 : 1;
  SetPlayerMove(MultiplayerGame::instance->isServer);
}

// Moves.

void BattleshipsWindow::ReceiveBattleshipsPacket(int fromPlayerNum, int packet, int p2, int p3, int p4,
                                                 const std::string& p5) {
  // A packet may come before OnCreated has made the enemy's board.
  if (!boardEnemy || IsEndGame()) return;
  if (!playing) {
    if (packet == boardReady) ReceiveBoard(fromPlayerNum, p5);
  } else if (fromPlayerNum == netOpponentPlayerNum) {
    // Hits use up no misses, so a run of hits is accepted in full, and the miss that ends it
    // closes the turn.
    if (packet == shot && enemyMissesLeft > 0) StartTask(ReveiceEnemyMove({p2, p3}, p4));
    if (packet == moveTimedOut) ReceiveTimeouted(p4);
  }
}

void BattleshipsWindow::SendToOpponent(Packet packet, BoardCell cell) const {
  MultiplayerGame* match = MultiplayerGame::instance;
  if (match) match->SendBattleshipsPacket(netOpponentPlayerNum, packet, cell.x, cell.y, moveNumber, "");
}

void BattleshipsWindow::SetPlayerMove(bool player) {
  playerMove = player;
  // Each move gets the full time, also when a hit keeps the turn with the same player.
  timeStart = DateTime::UtcNow();
  ShowStatus(player ? "tBattleshipsYourMove" : "tBattleshipsEnemyMove");
  ShowBoardInPlay();
}

Task BattleshipsWindow::SetClickOnEnemyBoard(BoardCell cell) {
  if (!playerMove) co_return;
  const bool hit = boardEnemy->SetClick(cell);
  // A miss opens a turn for the opponent, which is worth one miss of his own.
  if (!hit) ++enemyMissesLeft;
  movesLostInARow = 0;
  if (!hit && IsOnBoard(cell) && isMode1Board) {
    // Blocks further clicks while the miss stays in sight; the turn itself is handed over only
    // after the wait.
    playerMove = false;
    co_await Seconds(delaySwitch1ModeBoardPlayer);
    if (IsEndGame()) co_return;
  }
  // Raised before sending, since the packet carries the new number.
  moveNumber = NextMove(moveNumber);
  SendToOpponent(shot, cell);
  SetPlayerMove(hit);
  // The shot has been sent by now, so the other device can sink the last ship and find its own
  // defeat.
  if (!boardEnemy->AreAllShipsSunk()) co_return;
  CountLostFleet(netOpponentPlayerNum);
  StartTask(SetEndGame(true));
}

Task BattleshipsWindow::ReveiceEnemyMove(BoardCell cell, int moveNum) {
  // A late shot may carry a lower number than a move already timed out here; the number must not
  // go back.
  moveNumber = std::max(moveNumber, moveNum);
  const bool hit = boardPlayer->SetClick(cell);
  if (!hit) --enemyMissesLeft;
  if (!hit && IsOnBoard(cell) && isMode1Board) {
    co_await Seconds(delaySwitch1ModeBoardEnemy);
    // The match may have ended during the wait, for instance because the opponent left.
    if (IsEndGame()) co_return;
  }
  if (boardPlayer->AreAllShipsSunk()) {
    CountLostFleet(MultiplayerGame::instance->localPlayerNum);
    StartTask(SetEndGame(false));
  } else if (hit) {
    // The opponent keeps the move after a hit and gets the full time again.
    timeStart = DateTime::UtcNow();
  } else {
    SetPlayerMove(true);
  }
}

void BattleshipsWindow::ReceiveTimeouted(int moveNum) {
  const MultiplayerGame& match = *MultiplayerGame::instance;
  const int limit = match.gameConfig.timeLimit;
  const bool wasAway = HasJustResumed();
  // With a limit of 20, each lost move stands for 25 seconds: the first two, at 25 and 50, are
  // given up, and the third, at 75, is refused. Just after a pause the move is given up without
  // being counted.
  if (limit <= 0 || (!wasAway && ++movesLostInARow * (limit + kLateMoveGrace) > kLongestSilence)) return;
  // Even when a shot of the player's is on its way: once it has come in, the enemy takes another turn.
  ++enemyMissesLeft;
  // Both may have taken the move at once. If both gave it back, they would do so for ever.
  if (match.isServer && moveNum <= lastTimeout) return;
  moveNumber = std::max(moveNumber, moveNum);
  // The opponent has taken the move as passed, so the turn goes to him without a shot being sent.
  SetPlayerMove(false);
}

Task BattleshipsWindow::SetEndGame(bool won) {
  playerMove = false;
  // From here on IsEndGame holds, so it must be set before the wait, during which packets and
  // updates still come in.
  victory = won;
  ShowTimer("");
  ShowStatus(won ? "tMultiplayerMissionFinished" : "tMultiplayerMissionFailed");
  co_await Seconds(kResultDelay);
  MultiplayerGame* match = MultiplayerGame::instance;
  // The match may have been closed while the result was shown.
  if (!match) co_return;
  won ? match->OnPlayerVictory(match->localPlayerNum, 1, 1) : match->OnPlayerDefeat(match->localPlayerNum, 1, 1);
}
