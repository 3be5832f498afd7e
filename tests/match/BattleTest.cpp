/*
 * Plays battles through the match object, with one local captain, while the others exist as
 * messages handed in by Hear and as direct calls of match events. Settings in config come first,
 * then OpenRoom, whose last number picks the local captain, and then LoadSea or StartBattle, since
 * ships and map exist only after these. Many rules are judged as the game runs, so a test lets
 * frames or seconds pass, or moves the clock, before it looks at the outcome.
 */
#include <utility>

#include "MatchTest.h"
#include "match/modes/Mission_Multiplayer.h"
#include "match/modes/MultiplayerRacingData.h"
#include "match/spawn/PlayerMulti.h"
#include "net/rooms/SessionDestroyCause.h"
#include "sea/camera/CameraMovement.h"
#include "sea/command/ShipControl.h"
#include "sea/controller/Mission_UI.h"
#include "sea/forts/Fort.h"
#include "sea/weapons/BarrelTrap.h"
#include "ships/ShipsManager.h"
#include "ships/flotsam/CargoPickup.h"
#include "ships/flotsam/Reef.h"
#include "state/Player.h"
#include "state/story/eTask.h"

namespace {

class BattleTest : public MatchTest {
protected:
  // Takes a place on the map and adds the world offset itself, because scene positions are shifted
  // by it. The frames afterwards let the game notice the new place.
  void Put(int num, float x, float z, float yaw = 0) {
    ShipOf(num).object->SetPosition(Vec3(x, 0, z) + CameraMovement::worldOffset);
    ShipOf(num).object->SetEulerAngles({0, yaw, 0});
    RunFrames(3);
  }
  /// Tells of so many gates of the first lap.
  void PassGates(int num, int count) {
    // A count above the number of gates means the whole lap. The last gate is told as -1 with one
    // lap done: five gates give 1, 2, 3, 4 and then -1. The race must be loaded, as the gates come
    // from the mission.
    const int gates = int(Mission_Multiplayer::instance->racingData->checkpoints.size());
    for (int next = 1; next <= std::min(count, gates); ++next)
      Hear(num, eMsg_PlayerRacingCheckpoint, num, next < gates ? next : -1, int(next == gates), false);
  }
  // Moves only the clock and runs no frames, so rules that go by it act once the test runs some.
  static void SkipWallClock(double seconds) { DateTime::SetClock(DateTime::UtcNow().AddSeconds(seconds)); }
};

// Captain 2 has loaded and captain 3 has not, so the battle waits. Number 9 is not among the
// three, and his leaving changes nothing. When 3 leaves, nobody is left to wait for.
TEST_F(BattleTest, WaitsForEverybodyToLoad) {
  OpenRoom(eMultiGameTypePvP, 3);
  LoadSea();
  Hear(2, eMsg_SetPlayerStartingLevel, 2, 1);
  RunSeconds(4);
  EXPECT_FALSE(match->gameStarted);
  EXPECT_TRUE(ScreenSays("Waiting for the other captains"));
  match->Event_playerDisconnected(9);
  EXPECT_FALSE(match->IsExitGameWithoutFairnessPenalty()) << "he had slipped in, and nobody misses him";
  match->Event_playerDisconnected(3);
  RunSeconds(0.5f);
  EXPECT_TRUE(match->gameStarted);
  EXPECT_TRUE(match->IsExitGameWithoutPenalty());
}

// Captain 3 leaves after the order to load but before the sea exists. The computer's ships and the
// fort are still measured for three, while no ship appears for the one who left.
TEST_F(BattleTest, SeaIsFilledForThoseWhoSetOutEvenIfOneLeavesWhileItLoads) {
  OpenRoom(eMultiGameTypePortAttack, 3);
  Hear(1, eMsg_LoadLevel, "sea", 7, 7, false);
  match->Event_playerDisconnected(3);
  ASSERT_TRUE(RunUntil([] { return bool(Mission_Multiplayer::instance); }));
  EXPECT_EQ(ShipsManager::GetNumberOfNonNetPlayerShips(false, false), 9);
  EXPECT_GE(Fort::instance->HP, 360);
  EXPECT_EQ(ShipsManager::GetNumberOfPartyShips(eParty::netPlayer3, false, false), 0);
}

TEST_F(BattleTest, GuestWhoseSessionIsLostIsToldAndLeavesWithoutPenalty) {
  OpenRoom(eMultiGameTypePvP, 2, 2);
  StartBattle();
  EXPECT_FALSE(match->IsExitGameWithoutPenalty());
  const auto session = match->session;
  match->Event_destroyedSession(*session, SessionDestroyCause::ServerDisconnected, 0);
  RunFrames(3);
  EXPECT_TRUE(ScreenSays("connection is lost"));
  EXPECT_TRUE(match->IsExitGameWithoutPenalty());
}

// The rival leaves before the battle has begun, so the victory brings no points and there is
// nobody to fight again.
TEST_F(BattleTest, AVictoryOverNobodyScoresNothingAndCannotBeRepeated) {
  OpenRoom(eMultiGameTypePvP, 2);
  LoadSea();
  match->Event_playerDisconnected(2);
  ASSERT_TRUE(RunUntil([&] { return Captain(1).victory; }));
  EXPECT_EQ(match->finishMissionScorePoints, 0);
  EXPECT_FALSE(match->IsRevengePossible());
}

TEST_F(BattleTest, NorDoesOneThatOnlyTheLossOfTheConnectionGaveWhichPaysForTheSunkAlone) {
  OpenRoom(eMultiGameTypePvP, 4);
  StartBattle();
  EXPECT_TRUE(match->IsRevengePossible());
  Captain(2).deathsCount = Captain(3).deathsCount = 1;  // A rival and a friend.
  // Set before the victory arrives, since this flag is what tells it from an earned one. Of the
  // two rivals one was sunk, which pays 100 gold; the sunk friend adds nothing.
  match->disconnectedFromServer = true;
  Hear(1, eMsg_SetPlayerVictory, 1, 2, 2);
  EXPECT_EQ(match->finishMissionVictoryRewardGold, 100);
  EXPECT_EQ(match->finishMissionScorePoints, 0);
  EXPECT_FALSE(match->IsRevengePossible());
}

TEST_F(BattleTest, LosingTheConnectionIsNoVictory) {
  OpenRoom(eMultiGameTypePvP, 2, 2);
  StartBattle();
  // To the client a lost connection looks like this: the flag, then the host's role passing to
  // him, then the other one leaving. Without the flag the last step would pass for a rival's
  // flight and give him the victory.
  match->disconnectedFromServer = true;
  match->Event_hostMigrated(2);
  match->Event_playerDisconnected(1);
  ASSERT_TRUE(RunUntil([&] { return Captain(2).draw; }));
  RunFrames(2);
  EXPECT_TRUE(ScreenSays("The connection is lost, and the match with it."));
  EXPECT_FALSE(ScreenSays("has left the battle") || ScreenSays("Victory!"));
}

TEST_F(BattleTest, AgainstTheComputerHeFightsOnAloneWhenTheConnectionIsLost) {
  OpenRoom(eMultiGameTypePvE, 2);
  StartBattle();
  match->disconnectedFromServer = true;
  match->Event_playerDisconnected(2);
  // A few seconds pass to show that no outcome follows later either.
  RunSeconds(5);
  EXPECT_TRUE(ScreenSays("You fight on alone."));
  EXPECT_FALSE(match->IsLocalPlayerVictoryDefeatOrDraw());
}

TEST_F(BattleTest, SoDoesARacerWhoseRivalsHaveGoneDown) {
  config.map = 12;
  OpenRoom(eMultiGameTypeRacing, 2);
  StartBattle();
  Captain(2).deathsCount = 1;
  match->disconnectedFromServer = true;
  match->Event_playerDisconnected(2);
  RunSeconds(5);
  EXPECT_TRUE(ScreenSays("You fight on alone."));
  EXPECT_FALSE(match->IsLocalPlayerVictoryDefeatOrDraw());
}

TEST_F(BattleTest, ButNotOneWhoOnlyWatched) {
  OpenRoom(eMultiGameTypePvE, 2);
  StartBattle();
  // Without ships he is a mere onlooker, so nobody is left to fight on and the match ends in a
  // draw.
  Captain(1).lostShips = true;
  match->disconnectedFromServer = true;
  match->Event_playerDisconnected(2);
  ASSERT_TRUE(RunUntil([&] { return Captain(1).draw; }));
  EXPECT_FALSE(ScreenSays("You fight on alone."));
}

TEST_F(BattleTest, OnlyTheHostSendsASecondWaveAndNoLargerThanThePlayersFleet) {
  OpenRoom(eMultiGameTypePortAttack, 3, 3);
  StartBattle();
  const int before = ShipsManager::GetNumberOfNonNetPlayerShips(false, false);
  // Captain 2 is not the host, and his six hundred reports add no ship. The same reports from
  // captain 1, the host, add just three.
  for (const int sender : {2, 1}) {
    for (int id = 100; id < 700; ++id) Hear(sender, eMsg_SecondWaveShip, sender, 1282, kZero, id);
    // The host's next report may name any of them before her first frame.
    EXPECT_EQ(std::ranges::count(Scene::FindComponents<Ship>(), 0, &Ship::multiplayerID), 0);
    RunFrames(2);
    EXPECT_EQ(ShipsManager::GetNumberOfNonNetPlayerShips(false, false), before + (sender == 1 ? 3 : 0));
  }
}

// Docking counts for the comrades who are already sunk, and it goes on counting after the one who
// docked has left. A captain still afloat has to come in himself; once he is sunk too, he shares
// the earlier docking.
TEST_F(BattleTest, ThePortIsTakenForTheSunkOnceAComradeHasDockedEvenIfHeHasLeftSince) {
  OpenRoom(eMultiGameTypePortAttack, 3);
  StartBattle();
  SinkShipOf(3);
  EXPECT_TRUE(RunUntil([] { return ScreenSays("None of you has a mortar"); }, 3));
  const auto sinkTheComputers = [this] {
    // The ships are looked up anew at each call, so the second call finds those of the second
    // wave.
    for (Ship* ship : ShipsManager::GetAllNonNetPlayerShips()) ship->OnRemoteDestroy();
    RunSeconds(1.2f);
  };
  sinkTheComputers();
  sinkTheComputers();  // The second wave.
  // Far more than the fort can bear. With ships and fort gone, the call for a mortar gives way to
  // the order to dock.
  Fort::instance->Hit(10'000);
  EXPECT_TRUE(RunUntil([] { return ScreenSays("Break through to the harbour"); }));
  EXPECT_FALSE(ScreenSays("None of you has a mortar"));

  Hear(2, eMsg_SetPlayerReachedFinishPortAttack, 2);
  match->Event_playerDisconnected(2);
  RunSeconds(1.2f);
  EXPECT_TRUE(Captain(3).victory);
  EXPECT_FALSE(match->IsLocalPlayerVictoryDefeatOrDraw()) << "he has yet to come in";
  SinkShipOf(1);
  RunSeconds(1.2f);
  EXPECT_EQ(match->finishMissionVictoryRewardGold, 1000);
}

// The local captain is the sunk one. He is shown the host's ship instead of the order to dock, and
// is marked as arrived as soon as captain 2 docks.
TEST_F(BattleTest, TheSunkAreNotToldToDockAndComeInWithWhomeverDocksFirst) {
  OpenRoom(eMultiGameTypePortAttack, 3, 3);
  StartBattle();
  SinkShipOf(3);
  Hear(1, eMsg_SetPlayerLostShips, 3, false);
  Hear(1, eMsg_SetPortAttackCompleted, true);
  RunSeconds(4);
  EXPECT_FALSE(ScreenSays("Break through to the harbour"));
  EXPECT_EQ(match->GetOtherTeamShipToFollow(), &ShipOf(1));
  Hear(2, eMsg_SetPlayerReachedFinishPortAttack, 2);
  RunFrames(2);
  EXPECT_TRUE(Captain(3).reachedFinishPortAttack);
}

TEST_F(BattleTest, TheResultTakesThePlaceOfWhateverWasOpen) {
  OpenRoom(eMultiGameTypePvP, 2);
  StartBattle();
  // Two boxes are opened on top of each other, because the result has to clear away both and not
  // just the upper one.
  ShipControl::instance->ExitGame();
  Mission_UI::MessageBoxNoTranslate("Heave to?", true);
  RunFrames(2);
  EXPECT_TRUE(ScreenSays("It will count as a defeat.") && ScreenSays("Heave to?"));
  SinkShipOf(2);
  ASSERT_TRUE(RunUntil([&] { return Captain(1).victory; }));
  RunFrames(2);
  EXPECT_FALSE(ScreenSays("It will count as a defeat.") || ScreenSays("Heave to?"));
}

TEST_F(BattleTest, HomeFlagOfTheComputersFleetMakesNoFriends) {
  OpenRoom(eMultiGameTypePvE, 2);
  StartBattle();
  Party::SetFriend(eParty::player, PlayerMulti::aiParty);
  EXPECT_EQ(Party::GetRadarColor(PlayerMulti::aiParty), eRadarColor::red);
}

// The gold would fulfil the task, so an unchanged task after six seconds shows that story orders
// are not judged during a match.
TEST_F(BattleTest, StoryOrdersWaitForAPort) {
  OpenRoom(eMultiGameTypePvP, 2);
  StartBattle();
  Player::task = eTask::gold300;
  Player::AddGold(300);
  RunSeconds(6);
  EXPECT_EQ(Player::task, eTask::gold300);
}

// Odd numbers fight even ones, so captain 3 is the friend whose ship the sunk captain 1 follows.
TEST_F(BattleTest, SunkPlayerWatchesHisTeamAndSharesItsVictory) {
  OpenRoom(eMultiGameTypePvP, 4);
  StartBattle();
  SinkShipOf(1);
  ASSERT_TRUE(RunUntil([&] { return match->IsLocalPlayerObserver(); }, 2));
  EXPECT_EQ(match->GetOtherTeamShipToFollow(), &ShipOf(3));

  SinkShipOf(2);
  SinkShipOf(4);
  // The result is held back for a while after the last rival sinks: not yet there at 2.9 seconds,
  // but given by 4.4.
  RunSeconds(2.9f);
  EXPECT_FALSE(match->IsLocalPlayerVictoryDefeatOrDraw());
  RunSeconds(1.5f);
  EXPECT_TRUE(Captain(1).victory && Captain(3).victory && Captain(2).defeat && Captain(4).defeat);
  EXPECT_EQ(match->finishMissionTotalRewardGold, 200);
}

// The local captain is a guest. With the time up he still waits for the host's word, and only the
// host's pause lets him call the draw, which then holds for both.
TEST_F(BattleTest, DeputyCallsTheDrawWhileTheHostIsPaused) {
  config.timeLimit = 5;
  OpenRoom(eMultiGameTypePvP, 2, 2);
  StartBattle();
  RunSeconds(1.2f);
  // Fits any time from 4:50 to 4:59, so the test does not hang on the exact second.
  EXPECT_TRUE(ScreenSays("4:5"));
  SkipWallClock(300);
  RunSeconds(2);
  EXPECT_FALSE(Captain(2).draw);
  Hear(1, eMsg_ApplicationPause, 1, true);
  RunSeconds(2);
  EXPECT_TRUE(Captain(1).draw && Captain(2).draw);
}

TEST_F(BattleTest, ASinkingInHerCaptainsAbsenceCountsThoughTheWordOfItIsLate) {
  config.respawnCnt = 2;
  OpenRoom(eMultiGameTypeRoyale, 3);
  StartBattle();
  // Each call sends the report once more and returns the count after it. Captain 3 claims to have
  // sunk a ship of captain 2, who is the one to tell of his own losses while he is present.
  const auto deaths = [&] {
    Hear(3, eMsg_ShipSunk, Captain(2).party, Captain(3).party, false);
    return Captain(2).deathsCount;
  };
  EXPECT_EQ(deaths(), 0);
  // He goes away and comes back, so the claim arrives when he is present again. It counts because
  // it may concern his absence; 26 seconds later the same claim no longer does.
  for (const bool away : {true, false}) Hear(2, eMsg_ApplicationPause, 2, away);
  EXPECT_EQ(deaths(), 1);
  RunSeconds(26);
  EXPECT_EQ(deaths(), 1);
}

TEST_F(BattleTest, OnlyTheOwnerMovesOrRemovesAShipAndStalePositionsAreDropped) {
  OpenRoom(eMultiGameTypeRoyale, 3);
  StartBattle();
  const auto report = [&](int packetNum, int x) {
    Hear(2, eMsg_SetPlayerPositionsPacket, 2, packetNum * 300, false, packetNum, fmt::format("1;1,0,{},0,0,0,0;", x));
    return ShipOf(2).posFromNet.x;
  };
  // The packets arrive as 5, 7 and 6. The last is older than what is already known, so the
  // position from packet 7 stays.
  const float first = report(5, 1000);
  const float newest = report(7, 2000);
  EXPECT_GT(newest, first);
  EXPECT_EQ(report(6, 3000), newest);

  // The word of captain 3 on a ship of captain 2 is ignored; the same message from her owner
  // removes her.
  Hear(3, eMsg_SetDestroyedShip, Captain(2).party, 1);
  EXPECT_TRUE(match->GetPlayerControlledShip(2));
  Hear(2, eMsg_SetDestroyedShip, Captain(2).party, 1);
  EXPECT_FALSE(match->GetPlayerControlledShip(2));
}

TEST_F(BattleTest, BorderHasABandAndSinksAfterAMinute) {
  OpenRoom(eMultiGameTypePvP, 2);
  StartBattle();
  // The order matters, as each step starts from the state that the last one left. At 5 beyond the
  // line there is no warning yet, at 12 it comes, at 5 inside it stays and at 12 inside it goes.
  // The last step leaves her outside and warned, which the minute below needs.
  for (const auto& [beyond, warned] : {std::pair{5.0f, false}, {12, true}, {-5, true}, {-12, false}, {50, true}}) {
    Put(1, match->gameAreaMax.x + beyond, 0);
    EXPECT_EQ(ScreenSays("beyond the buoys"), warned) << beyond;
  }
  SkipWallClock(60);
  EXPECT_TRUE(RunUntil([&] { return Captain(1).defeat; }));
}

TEST_F(BattleTest, RunningFromEveryEnemyIsWarnedOfAndPunished) {
  Configure("MultiplayerWarnPvPAvoidTime = 1\nMultiplayerMaxPvPAvoidTime = 3");
  OpenRoom(eMultiGameTypePvP, 2);
  StartBattle();
  Put(1, -900, 0, 270);
  RunSeconds(1.5f);
  EXPECT_TRUE(ScreenSays("No running from a fight"));
  // A hit on the rival takes the warning back but grants no lasting pardon: as he keeps away, the
  // three seconds run out and he loses.
  match->OnShipHit(&ShipOf(2), Captain(1).party);
  RunFrames(2);
  EXPECT_FALSE(ScreenSays("No running from a fight"));
  EXPECT_TRUE(RunUntil([&] { return Captain(1).defeat; }));
}

TEST_F(BattleTest, GuestsKeepPaceWithTheHostsRefills) {
  OpenRoom(eMultiGameTypeRoyale, 3, 2);
  StartBattle();
  const uint32_t before = match->holdReefRand;
  const size_t pickups = Scene::FindComponents<CargoPickup>().size();
  Hear(1, eMsg_CreateNextPickupCargo, 0, 10'000'100);
  Hear(1, eMsg_CreateNextPickupCargo, 1, 10'000'101);
  Hear(1, eMsg_CreateNextPickupCargo, 999, 10'000'102);
  // Keeps the random state that the host's messages led to and puts the former one back, so that
  // the same refill can be played again as host.
  const uint32_t asGuest = std::exchange(match->holdReefRand, before);

  match->Event_hostMigrated(2);
  ASSERT_TRUE(RunUntil([&] { return match->holdReefRand != before; }, 31));
  // Equal states mean that host and guests draw the same places next time. The four new pickups
  // are those told by the host together with those of his own refill.
  EXPECT_EQ(match->holdReefRand, asGuest);
  EXPECT_EQ(Scene::FindComponents<CargoPickup>().size(), pickups + 4);
}

TEST_F(BattleTest, FlotsamThatCameAndWentWithinOneFrameLeavesNothingBehind) {
  OpenRoom(eMultiGameTypeRoyale, 3, 2);
  StartBattle();
  const size_t pickups = Scene::FindComponents<CargoPickup>().size();
  const Ship& thrower = ShipOf(1);
  Hear(1, eMsg_CreateNextPickupCargo, 0, 10'000'100);
  Hear(1, eMsg_SetThrowBarrel, thrower.TrueParty(), thrower.multiplayerID, kZero, kNoRotation, 77, false, false);
  ASSERT_EQ(Scene::FindComponents<CargoPickup>().size(), pickups + 1);
  ASSERT_TRUE(Scene::FindComponent<BarrelTrap>());

  // No frame has run since the pickup and the barrel were made, so they are removed before their
  // first update. The frames below would show whatever survived.
  Hear(1, eMsg_PickedCargoPickup, 10'000'100);
  Hear(1, eMsg_SetDestroyedBarrelTrap, 77, false);
  RunFrames(2);
  EXPECT_EQ(Scene::FindComponents<CargoPickup>().size(), pickups);
  EXPECT_FALSE(Scene::FindComponent<BarrelTrap>());
}

// With a minimum of 4 above the maximum of 3 the minimum wins. A spacing far longer than the
// border still leaves four marks.
TEST_F(BattleTest, OddSettingsAndMapsDoNoHarm) {
  Configure("MultiplayerReefsMinCnt = 4\nMultiplayerReefsMaxCnt = 3");
  OpenRoom(eMultiGameTypePvP, 2);
  match->allowedAreaLimitObjectDist = 100'000;
  LoadSea();
  EXPECT_EQ(Scene::FindComponents<Reef>().size(), 4u);
  EXPECT_EQ(Scene::Find("MultiplayerAllowedAreaLimitObjects")->ChildCount(), 4);
  // The sea lacks the start points that these calls look for. Each has to log an error that names
  // them and return, not bring the game down.
  PlayerMulti::CreateSecondWaveShips(2);
  EXPECT_TRUE(TakeError("Start_EnemySecond"));

  for (Object* point : Scene::FindAllWithTag("Start_Enemy")) point->SetActive(false);
  match->gameConfig.gameType = eMultiGameTypePvE;
  PlayerMulti::StartMission();
  EXPECT_TRUE(TakeError("not found Start_Enemy"));
}

TEST_F(BattleTest, BorderWithoutSpacingHasNoBuoys) {
  OpenRoom(eMultiGameTypePvP, 2);
  match->allowedAreaLimitObjectDist = 0;
  LoadSea();
  EXPECT_FALSE(Scene::Find("MultiplayerAllowedAreaLimitObjects"));
}

// Captain 4 skips gates and so gets no place. Captain 3 finishes before captain 2, but no frame
// runs between them: the list first shows them as they arrived, and the places then go by the
// roster. A captain who leaves afterwards keeps his place.
TEST_F(BattleTest, RacersWhoFinishTogetherGetPlacesInRosterOrder) {
  config.map = 12;
  OpenRoom(eMultiGameTypeRacing, 4);
  StartBattle();
  PassGates(4, 2);
  Hear(4, eMsg_PlayerRacingCheckpoint, 4, -1, 1, false);  // Straight to the finish.
  PassGates(3, 100);
  PassGates(2, 100);
  EXPECT_TRUE(ScreenSays("Captain3\nCaptain2\nCaptain4"));
  RunSeconds(1.2f);
  match->Event_playerDisconnected(2);
  EXPECT_TRUE(ScreenSays("1. Captain2\n2. Captain3\n   Captain4"));
  EXPECT_FALSE(match->IsRevengePossible());
}

TEST_F(BattleTest, RematchBanksOnceAndStartsAfresh) {
  OpenRoom(eMultiGameTypePvP, 2);
  const int gold = Player::GetGold();
  StartBattle();
  SinkShipOf(2);
  ASSERT_TRUE(RunUntil([&] { return Captain(1).victory; }));
  // Gives the chat a line, so that its being empty after the restart proves something.
  match->ReceiveChat("Captain2", "Again!", false);
  match->RequestLocalPlayerRevenge();
  RunFrames(5);
  EXPECT_FALSE(match->restartingRevenge);
  Hear(2, eMsg_RequestingRevenge, 2);
  RunFrames(5);
  // Both captains have asked by now. However the preparation is announced, the reward is banked
  // once, 200 gold more than before.
  Hear(1, eMsg_PrepareStartRevenge);
  EXPECT_EQ(Player::GetGold(), gold + 200);

  match->SetReadyLocalPlayerRevenge();
  // The guest sends his ship and a random number along, and 77 must turn up as his holdRand in the
  // new battle.
  Hear(2, eMsg_ReadyStartRevenge, 2, Captain(2).selectedShips.front().save, 77);
  ASSERT_TRUE(RunUntil([&] { return match->isRevenge && Mission_Multiplayer::instance && match->levelLoaded; }));
  RunFrames(3);
  EXPECT_TRUE(ShipOf(1).IsAlive() && ShipOf(2).IsAlive());
  EXPECT_EQ(Captain(2).holdRand, 77u);
  EXPECT_FALSE(Captain(1).victory || Captain(2).requestingRevenge || match->gameStarted);
  EXPECT_TRUE(match->chatLines.empty());

  // The ship of the new battle has the same party and number as the one before, so the message
  // alone cannot tell which is meant. Until captain 2 reports that he has loaded the sea, his
  // reports are taken to concern the old battle.
  const auto wreckGoesDown = [this] { Hear(2, eMsg_SetDestroyedShip, Captain(2).party, 1); };
  wreckGoesDown();
  EXPECT_TRUE(ShipsManager::FindMultiplayerShip(Captain(2).party, 1)) << "it was that of the battle before";
  Hear(2, eMsg_SetPlayerStartingLevel, 2, 1);
  wreckGoesDown();
  EXPECT_FALSE(ShipsManager::FindMultiplayerShip(Captain(2).party, 1));
}

}  // namespace
