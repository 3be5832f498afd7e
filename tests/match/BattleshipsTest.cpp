/*
 * Plays Battleships in a real match and window, while the test stands in for the opponent. Begin
 * keeps the needed order: load the sea, find the window, declare the local fleet ready, then hear
 * the opponent's board, after which the local player has the first move. From there Shoot acts for
 * him and HearShot for player 2. The durations run before an expectation bracket the window's own
 * time limits from both sides.
 */
#include "MatchTest.h"
#include "engine/render/Text.h"
#include "engine/services/Settings.h"
#include "minigames/battleships/BattleshipsBoard.h"
#include "minigames/battleships/BattleshipsWindow.h"

namespace {

/// The local player hosts, against player 2.
class BattleshipsTest : public MatchTest {
protected:
  using enum BattleshipsWindow::Packet;

  void Open(int secondsForAMove) {
    config.timeLimit = secondsForAMove;
    OpenRoom(eMultiGameTypeBattleships, 2);
    StartBattle();
    RunFrames(3);
    window = Scene::FindComponent<BattleshipsWindow>();
    ASSERT_TRUE(window);
  }

  void Begin(int secondsForAMove) {
    Open(secondsForAMove);
    RunSeconds(2);
    window->OnClickReady();
    HearBoard(2, DefaultFleet());
    RunFrames(2);
  }

  void HearBoard(int from, const BattleshipsFleet& fleet) {
    const std::string board = Scramble(GetShipsAsString(fleet), Settings::Get("battleships_key"));
    window->ReceiveBattleshipsPacket(from, boardReady, 0, 0, 0, board);
  }

  void HearShot(BoardCell cell) { Hear(2, eMsg_BattleshipsPacket, int(shot), cell.x, cell.y, 1, ""); }
  void Shoot(BoardCell cell) { window->StartTask(window->SetClickOnEnemyBoard(cell)); }
  BattleshipsBoard& EnemyBoard() { return window->object->FindDescendant("BoardEnemy")->Require<BattleshipsBoard>(); }

  Ref<BattleshipsWindow> window;
};

TEST_F(BattleshipsTest, TheBoardIsTakenOnceAndOnlyFromTheOpponent) {
  Open(0);
  const BattleshipsFleet fleet = RandomFleet();
  // Player 3 is no opponent, so his board must not count, and a shot before the game begins must
  // not hand over the move.
  HearBoard(3, DefaultFleet());
  HearShot({9, 9});
  EXPECT_FALSE(window->IsPlayerMove());
  HearBoard(2, fleet);
  HearBoard(2, DefaultFleet());
  window->OnClickReady();
  ASSERT_TRUE(RunUntil([this] { return window->IsPlayerMove(); }));

  // A cell off the board costs the move like a miss, and yet another board from player 2 must not
  // change that or the fleet.
  Shoot({-1, -1});
  HearBoard(2, DefaultFleet());
  EXPECT_FALSE(window->IsPlayerMove());
  EXPECT_EQ(EnemyBoard().Ships(), fleet);
}

TEST_F(BattleshipsTest, ADawdlerIsMadeReadyWithALegalFleet) {
  Open(10);
  BattleshipsFleet crowded = DefaultFleet();
  crowded.back().anchor = {1, 0};
  window->boardPlayer->SetShips(crowded);
  // Placing ships has its own limit, far above the 10 seconds for a move: he still edits after 58
  // seconds and no longer after 59.5.
  RunSeconds(58);
  EXPECT_TRUE(window->boardPlayer->IsInEditMode());
  RunSeconds(1.5f);
  EXPECT_FALSE(window->boardPlayer->IsInEditMode());
  EXPECT_FALSE(window->boardPlayer->AreSomeShipsOnBadPos());
}

TEST_F(BattleshipsTest, MovesRunOutOnBothSides) {
  Begin(10);
  EXPECT_EQ(window->timerText2->text, "9");
  RunSeconds(8);
  Shoot({0, 0});
  // The hit at {0, 0} restarts the clock and keeps the move: it is still his 8.8 seconds later,
  // but gone after 9.2. The enemy gets longer, and holds the move for about 15 seconds.
  for (const auto& [seconds, ownMove] : {std::pair{8.8f, true}, {0.4f, false}, {14.5f, false}, {0.6f, true}}) {
    RunSeconds(seconds);
    EXPECT_EQ(window->IsPlayerMove(), ownMove) << seconds;
  }
  for (const auto& [number, ownMove] : {std::pair{3, true}, {4, false}}) {
    Hear(2, eMsg_BattleshipsPacket, int(moveTimedOut), -1, -1, number, "");
    EXPECT_EQ(window->IsPlayerMove(), ownMove) << "of two who time each other out, one has the move";
  }
}

TEST_F(BattleshipsTest, ACheatShootsNoMoreThanHisTurn) {
  Begin(10);
  const auto shoot = [this] {
    int taken = 0;
    for (int x = 0; x < 10; ++x) {
      HearShot({x, 9});
      taken += window->boardPlayer->IsClick({x, 9});
    }
    return taken;
  };
  // Nothing lands during the host's move. After his miss just the first shot does, as it misses
  // too and so ends the turn.
  EXPECT_EQ(shoot(), 0);
  Shoot({9, 9});
  EXPECT_EQ(shoot(), 1);
  EXPECT_TRUE(window->IsPlayerMove());
  for (int i = 0; i < 10; ++i) {
    Hear(2, eMsg_BattleshipsPacket, int(moveTimedOut), -1, -1, 1, "");
    HearShot({i, 8});
    EXPECT_EQ(window->boardPlayer->IsClick({i, 8}), i < 4) << "bad lines may cost him some moves, but not all";
  }
}

TEST_F(BattleshipsTest, AMissThatComesInTooLateGivesTheEnemyTwoTurns) {
  Begin(10);
  // The miss gives player 2 one turn and his claim of a timeout a second one, so the shots at x =
  // 0 and 1 count and the one at 2 does not.
  Shoot({9, 9});
  Hear(2, eMsg_BattleshipsPacket, int(moveTimedOut), -1, -1, 1, "");
  for (int x = 0; x < 3; ++x) {
    HearShot({x, 9});
    EXPECT_EQ(window->boardPlayer->IsClick({x, 9}), x < 2) << x;
  }
}

TEST_F(BattleshipsTest, ASingleBoardLingersOnAMiss) {
  Begin(0);
  window->OnSwitchTo1BoardMode();
  Shoot({9, 9});
  RunSeconds(0.9f);
  EXPECT_TRUE(EnemyBoard().object->IsActive());
  RunSeconds(0.2f);
  EXPECT_FALSE(EnemyBoard().object->IsActive());
  HearShot({9, 9});
  RunSeconds(1.2f);
  EXPECT_TRUE(window->boardPlayer->object->IsActive());
  RunSeconds(0.2f);
  EXPECT_TRUE(EnemyBoard().object->IsActive());
}

TEST_F(BattleshipsTest, SinkingTheLastShipWinsThreeSecondsLaterAndPaysThoughTheConnectionIsLostMeanwhile) {
  Begin(10);
  for (const BoardCell& cell : DefaultFleet()[2].GetBoardCoords()) Shoot(cell);
  EXPECT_EQ(window->sunkEnemyShips2[1]->name, "Wreck3");
  EXPECT_NE(window->sunkEnemyShips2[2]->name, "Wreck3");

  for (const BShipInfo& ship : DefaultFleet()) {
    for (const BoardCell& cell : ship.GetBoardCoords()) {
      // The cells of the ship sunk above are already shot. Each remaining shot is a hit, so the
      // move stays with the host and no frame needs to run in between.
      if (!EnemyBoard().IsClick(cell)) Shoot(cell);
    }
  }
  EXPECT_TRUE(window->IsEndGameVictory());
  match->disconnectedFromServer = true;
  RunSeconds(2.8f);
  EXPECT_FALSE(Captain(1).victory);
  RunSeconds(0.5f);
  EXPECT_TRUE(Captain(1).victory);
  EXPECT_EQ(match->finishMissionVictoryRewardGold, 200);
}

}  // namespace
