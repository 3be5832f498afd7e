#pragma once

#include "engine/Engine.h"
#include "engine/core/DateTime.h"
#include "minigames/battleships/BattleshipsFleet.h"

class BattleshipsBoard;

/// A match of battleships, from laying out the fleet to the result. Once both players are ready each device holds both
/// fleets, so only the shots travel and each device works out its own end. The host shoots first; a hit keeps the move.
///
/// It shows both boards side by side, or, for small screens, only the one being shot at. Fields that end in 2 and 1
/// belong to those two layouts.
class BattleshipsWindow : public Component {
public:
  enum Packet { boardReady, shot, moveTimedOut };

  Ref<Object> mode2Boards, mode1Board;
  Ref<BattleshipsBoard> boardPlayer;
  /// Placeholders: for the enemy's board, which also takes its material, and for the single board.
  Ref<Object> posBoardEnemy, pos1BoardMode;
  Ref<Object> buttonRandom2, buttonReady2, buttonRandom1, buttonReady1;
  Ref<Object> chatButton;
  Ref<Text> enemyLabel, statusPlayer, statusEnemy, statusText, timerText2, timerText1;
  Color statusColorError = Rgb(1, 0, 0);
  /// The enemy's fleet in small, in fleet order.
  Ref<Object> sunkEnemyShipsInfo2, sunkEnemyShipsInfo1;
  std::vector<Ref<Object>> sunkEnemyShips2, sunkEnemyShips1;
  /// Seconds for which a miss stays in sight before the single board changes.
  float delaySwitch1ModeBoardPlayer = 1;
  float delaySwitch1ModeBoardEnemy = 1.3f;
  Ref<SoundSource> audioShoot, audioMiss, audioHit, audioHitSunk;

  bool IsPlayerMove() const { return playerMove; }
  bool IsEndGame() const { return victory.has_value(); }
  bool IsEndGameVictory() const { return victory == true; }

  // Buttons.
  void OnClickRandom();
  void OnClickReady();
  void OnSwitchTo1BoardMode() { Switch1BoardMode(true); }
  void OnSwitchTo2BoardsMode() { Switch1BoardMode(false); }

  /// A shot carries its cell in `p2` and `p3`; it and a time-out carry the move's number in `p4`; `p5` is the board.
  void ReceiveBattleshipsPacket(int fromPlayerNum, int packet, int p2, int p3, int p4, const std::string& p5);

  // For the boards.
  /// A cell off the board passes the move without a shot.
  Task SetClickOnEnemyBoard(BoardCell cell);
  Task PlayAudioSfx(bool hit, bool sunk);
  void ShowEnemyShipSunk(eBShipType type, const Object& wreck);

private:
  struct Placement {
    Vec3 position, scale;
  };

  void OnCreated() override;
  void Start() override;
  void Update() override;
  void OnDestroyed() override;

  // Layout and texts.
  void Switch1BoardMode(bool on);
  void ShowBoardInPlay();
  void ShowStatus(std::string_view key, bool error = false);
  void ShowTimer(const std::string& time);
  Task ShowEditingStatusTips();

  // Clocks.
  void StepEditClock();
  void StepMoveClock();
  int SecondsLeftOf(int limit) const;

  // The game.
  void FindOpponent();
  void SendBoardWhenDue();
  void ReceiveBoard(int fromPlayerNum, const std::string& scrambled);
  void SendToOpponent(Packet packet, BoardCell cell) const;
  void SetPlayerMove(bool player);
  Task ReveiceEnemyMove(BoardCell cell, int moveNum);
  void ReceiveTimeouted(int moveNum);
  Task SetEndGame(bool won);

  Ref<BattleshipsBoard> boardEnemy;
  Placement playerBoard2Mode, enemyBoard2Mode;
  bool isMode1Board = false;
  /// How many ships of each type the icons show as sunk.
  std::array<int, 4> sunkOfType{};
  Color statusColorNormal;
  /// When the error that the status shows was made.
  std::optional<double> errorStartTime;

  int netOpponentPlayerNum = -1;
  bool boardSent = false;
  bool enemyIsReady = false;
  bool playing = false;
  bool playerMove = false;
  int moveNumber = 0;
  /// How often the opponent may still miss: once for each of his turns, though a late shot may come after it.
  int enemyMissesLeft = 0;
  int lastTimeout = 0;      ///< The number of the opponent's last move that was timed out here.
  int movesLostInARow = 0;  ///< Timed out by the opponent since the player last made one.
  std::optional<bool> victory;
  /// Of the time for laying out, then of each move. It is the wall clock's, which also runs while the game is
  /// suspended.
  std::optional<DateTime> timeStart;
};
