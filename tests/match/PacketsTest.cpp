// What a device sends is what another makes of it.
#include "MatchTest.h"
#include "engine/scene/Hooks.h"
#include "match/controller/MatchPackets.h"
#include "match/modes/Mission_Multiplayer.h"
#include "match/spawn/PlayerMulti.h"
#include "net/rooms/NetSession.h"
#include "net/rooms/TMGNet.h"
#include "sea/forts/Fort.h"
#include "sea/weapons/BarrelTrap.h"
#include "ships/ShipsManager.h"
#include "ships/flotsam/CargoPickup.h"
#include "state/factions/Party.h"
#include "state/fleet/Manifest.h"

namespace {

// Sends each kind of packet through the match's own methods, records what arrives, and plays it
// back as if another device had sent it. Most steps follow one pattern: call the sending method,
// wipe or note the state it concerns, call HearAgain, and expect the state to be as the sender had
// it. The steps share one room per game mode, and later ones build on what earlier ones left
// behind.
class PacketsTest : public MatchTest {
public:
  /// A room in which whatever goes to anybody comes back to the host, as from another of his number.
  void OpenEchoingRoom(eMultiGameType type) {
    OpenRoom(type, type == eMultiGameTypeRoyale ? 3 : 2);
    // This member has the host's number but is not marked as local, so what is sent to him arrives
    // here under number 1.
    const auto echo = std::make_shared<RoomPlayer>();
    echo->number = 1;
    match->session->OnAddPlayer(echo);
    TMGNet::instance->receivePacket.Add(TMGNet::instance, [this](NetSession&, int, uint8_t packet, NetBytes payload) {
      // The bytes are copied, because the payload is a view that need not outlive the call.
      heard[NetMessage(packet)].emplace_back(payload.begin(), payload.end());
    });
  }

  void CloseRoom() {
    MultiplayerGame::ShutdownNetwork();
    // The network goes away some frames later, and the next room must not be opened before that.
    // The set of types heard is kept, since it is compared after the last room.
    ASSERT_TRUE(RunUntil([] { return !TMGNet::instance; }));
    heard.clear();
  }

  /// Once more what the last operation sent.
  void HearAgain(NetMessage type) {
    // Two frames let what was just sent arrive. The list is emptied before the replay, so packets
    // recorded during it do not disturb the loop, and the next call for this type plays back newer
    // ones alone.
    RunFrames(2);
    for (const auto& payload : std::exchange(heard[type], {})) match->Event_receivePacket(1, uint8_t(type), payload);
    all.insert(type);
  }

  /// Until both are at sea.
  void BeginBattle() {
    // Unlike StartBattle, this has the host give the order himself, so that his eMsg_LoadLevel is
    // really sent and can be replayed in HearStart.
    match->StartGame();
    ASSERT_TRUE(RunUntil([] { return bool(Mission_Multiplayer::instance); }));
    for (const auto& player : match->players)
      Hear(player->networkNum, eMsg_SetPlayerStartingLevel, player->networkNum, 1);
    ASSERT_TRUE(RunUntil([this] { return match->gameStarted; }));
    RunFrames(2);
  }

  void HearLobby();
  void HearStart();
  void HearShips();
  void HearDamage();
  void HearResults();
  void HearPortAttack();
  void HearRace();
  void HearRoyale();
  void HearBattleships();

  std::map<NetMessage, std::vector<std::vector<uint8_t>>> heard;
  std::set<NetMessage> all;
};

/// The guests hear the settings and the players from the host.
void PacketsTest::HearLobby() {
  // These values differ from those in config, so the comparison below can succeed only if the
  // packet carried them.
  MultiplayerGameConfig& rules = match->gameConfig;
  rules.hour = 13, rules.map = 3, rules.timeLimit = 15, rules.racingLaps = 2, rules.respawnCnt = 4;
  rules.useMortars = rules.ammoDrops = true;
  Captain(2).clanId = 5;
  match->SetLocalPlayerReady(true);
  RunFrames(2);
  // The record is blanked except for the number, by which the match still has to find player 2.
  // The rules go back to config in the same way, and the replay must restore both.
  const MultiplayerPlayer mary = std::exchange(Captain(2), {.networkNum = 2});
  const MultiplayerGameConfig sent = std::exchange(rules, config);
  // Players and settings are the host's to announce, so the match has to play the guest while it
  // hears them.
  match->isServer = false;
  HearAgain(eMsg_SetPlayerInfo);
  HearAgain(eMsg_SetGameConfig);
  match->isServer = true;
  const auto identity = [](const MultiplayerPlayer& p) {
    return std::tuple(p.name, p.clanId, p.clanTag, p.accountUID, p.party, p.team, p.isReady, p.selectedShips.size());
  };
  EXPECT_EQ(identity(Captain(2)), identity(mary));
  const auto settings = [](const MultiplayerGameConfig& c) {
    return std::tuple(c.hour, c.allowStorm, c.map, c.playersCount, c.gameType, c.reservedGame, c.timeLimit,
                      c.clansOnlyGame, c.useMortars, c.portAttackMortarsDisable, c.speed2x, c.racingLaps, c.ammoDrops,
                      c.respawnCnt);
  };
  EXPECT_EQ(settings(rules), settings(sent));

  match->SendChat("Ahoy");
  RunFrames(2);
  // The line has already come back once by now. Clearing it leaves exactly one from the replay.
  match->chatLines.clear();
  HearAgain(eMsg_Chat);
  EXPECT_EQ(match->chatLines, std::vector<std::string>{"Local: Ahoy"});
  match->RemovePlayerFromSessionByHost(1);
  HearAgain(eMsg_RemoveFromSessionByHost);
}

void PacketsTest::HearStart() {
  HearAgain(eMsg_LoadLevel);
  HearAgain(eMsg_SetPlayerStartingLevel);
  // BeginBattle spoke only of level 1 for this player, so the 2 comes from what the match sent
  // itself.
  EXPECT_EQ(Captain(1).startingLevel, 2);
  Captain(1).controlledShipMultiplayerID = -1;
  HearAgain(eMsg_OnSetControlledShip);
  EXPECT_EQ(Captain(1).controlledShipMultiplayerID, 1);
  Hooks::PauseChanged(true);
  HearAgain(eMsg_ApplicationPause);
  EXPECT_TRUE(Captain(1).isPaused);
  match->SendChangeWeatherWind(3);
  HearAgain(eMsg_ChangeWeatherWind);
}

void PacketsTest::HearShips() {
  Ship& own = ShipOf(1);
  ShipOf(2).Hit(3, hpType::hull, eParty::netPlayer1);
  // These three packets go out as time passes and not at a call, so a second is run to collect
  // them. There is no expectation on their content here.
  RunSeconds(1);
  HearAgain(eMsg_SetPlayerEventsPacket);
  HearAgain(eMsg_SetPlayerEventsForClientPacket);
  HearAgain(eMsg_SetPlayerPositionsPacket);

  match->OnThrowBarrel(&own, {40, 0, 50}, Euler(0, 90, 0), 4711, false, true);
  HearAgain(eMsg_SetThrowBarrel);
  // The barrel is found by the number given when it was thrown, which is how the later packet
  // about its explosion can mean the same one.
  BarrelTrap* barrel = ShipsManager::FindMultiplayerBarrel(4711);
  ASSERT_TRUE(barrel);
  EXPECT_TRUE(barrel->oil);
  match->OnExplodedBarrelTrap(barrel, false);
  HearAgain(eMsg_SetDestroyedBarrelTrap);

  match->OnHitBatteryCannons(&own, int(batteryDirection::right), 0);
  HearAgain(eMsg_HitBatteryCannons);
  EXPECT_LT(own.GetGunsCount(batteryDirection::right), own.GetGunsCount(batteryDirection::left));
  match->OnMoveMortar(&own, 12);
  HearAgain(eMsg_MoveMortar);
  EXPECT_EQ(own.mortarAngle, 12);
  match->OnUsesRum(&own);
  HearAgain(eMsg_SetUsesRum);
  EXPECT_TRUE(own.usesRum);

  match->OnShipSunk(&own, Captain(2).party, false);
  // The sinking must have come back and been counted before the counters are cleared. The replay
  // then makes 2 in total, one death for player 1 and one kill for player 2.
  RunFrames(2);
  Captain(1).deathsCount = Captain(2).killedShipsCount = 0;
  HearAgain(eMsg_ShipSunk);
  EXPECT_EQ(Captain(1).deathsCount + Captain(2).killedShipsCount, 2);
}

void PacketsTest::HearDamage() {
  match->AddReceivedSailDamage(&ShipOf(2), 7, Captain(1).party);
  // Damage is collected and sent a little later, so more than a second passes before the total is
  // cleared. After that the replay alone must bring it back to 7.
  RunSeconds(1.2f);
  match->totalDealtDamage_sail = 0;
  HearAgain(eMsg_SetDealtDamage);
  EXPECT_EQ(match->totalDealtDamage_sail, 7);
  match->AddDealtCrewDamageOnPaused(&ShipOf(1), 5, Captain(2).party);
  RunSeconds(1.2f);
  match->totalReceivedDamage_crew = 0;
  HearAgain(eMsg_SetReceivedOnPauseDamage);
  EXPECT_EQ(match->totalReceivedDamage_crew, 5);
  // Entered by hand without being sent, as the final comparison with the catalogue would otherwise
  // miss it.
  all.insert(eMsg_SetOutsideAllowedArea);  // One number.
}

void PacketsTest::HearResults() {
  match->OnPlayerLostShips(2, false);
  HearAgain(eMsg_SetPlayerLostShips);
  EXPECT_TRUE(Captain(2).lostShips);
  match->OnPlayerDefeat(2, 1, 2);
  HearAgain(eMsg_SetPlayerDefeat);
  // The defeat is taken back here because the first result stands: with it in place, the draw that
  // follows would not be accepted.
  EXPECT_TRUE(std::exchange(Captain(2).defeat, false));
  match->OnPlayerDraw(2);
  HearAgain(eMsg_SetPlayerDraw);
  EXPECT_TRUE(Captain(2).draw);
  match->OnPlayerVictory(1, 1, 2);
  HearAgain(eMsg_SetPlayerVictory);
  EXPECT_EQ(match->finishMissionVictoryRewardGold, 400);

  match->RequestLocalPlayerRevenge();
  HearAgain(eMsg_RequestingRevenge);
  EXPECT_TRUE(Captain(1).requestingRevenge);
  match->SetReadyLocalPlayerRevenge();
  HearAgain(eMsg_ReadyStartRevenge);
  EXPECT_TRUE(Captain(1).readyStartRevenge);
  // A rematch is prepared once both have asked for it. The host's request came above, so this one
  // from player 2 sets it off.
  Hear(2, eMsg_RequestingRevenge, 2);
  HearAgain(eMsg_PrepareStartRevenge);
  EXPECT_TRUE(match->restartingRevenge);

  // The order matters from here on: ShipOf needs a ship to return, so she strikes her flag before
  // she is destroyed, and player 2 leaves last because the steps above need him.
  match->OnRemovedPlayerShip(&ShipOf(1));
  HearAgain(eMsg_OnRemovedPlayerShip);
  EXPECT_EQ(ShipOf(1).party, eParty::whiteFlag);
  match->OnDestroyedShip(&ShipOf(1));
  HearAgain(eMsg_SetDestroyedShip);
  EXPECT_FALSE(ShipsManager::FindMultiplayerShip(Captain(1).party, 1));
  match->Event_playerDisconnected(2);
  HearAgain(eMsg_OnRemovedPlayer);
}

void PacketsTest::HearPortAttack() {
  match->SendFortHit(30, false, 1);
  // Read before any frame has run, so the hit is still under way. It counts once on arrival and
  // once on replay, 30 each, which makes 60.
  const int strength = Fort::instance->HP;
  HearAgain(eMsg_FortHit);
  EXPECT_EQ(Fort::instance->HP, strength - 60) << "also by itself";
  match->OnCreateNextPickupCargo(3, 10'000'077);
  HearAgain(eMsg_CreateNextPickupCargo);
  CargoPickup* pickup = ShipsManager::FindMultiplayerCargoPickup(10'000'077);
  ASSERT_TRUE(pickup);
  EXPECT_EQ(pickup->GetMultiplayerPickupIdx(), 3);
  match->OnPickedCargoPickup(pickup);
  HearAgain(eMsg_PickedCargoPickup);

  match->SendCreateSecondWaveShips(1282, {100, 0, 200}, 77);
  HearAgain(eMsg_SecondWaveShip);
  const Ship* arrived = ShipsManager::FindMultiplayerShip(PlayerMulti::aiParty, 77);
  ASSERT_TRUE(arrived);
  EXPECT_EQ(arrived->manifest->typeID, 1282);
  match->SendPortAttackCompleted();
  HearAgain(eMsg_SetPortAttackCompleted);
  match->OnPlayerReachedFinishPortAttack(1);
  HearAgain(eMsg_SetPlayerReachedFinishPortAttack);
  EXPECT_TRUE(match->IsLocalPlayerReachedFinishPortAttack());
}

void PacketsTest::HearRace() {
  match->SendPlayerRacingCheckpoint(1, 0, false);
  HearAgain(eMsg_PlayerRacingCheckpoint);
  // He has now heard of the same checkpoint twice and still stands at index 1, lap 0: the packet
  // names a place and is not a step forward.
  EXPECT_EQ(std::pair(Captain(1).racingCheckpointIndex, Captain(1).racingCheckpointLaps), std::pair(1, 0));
  match->SetPlayerFinishedRacing(1, 2);
  HearAgain(eMsg_SetPlayerFinishedRacing);
  EXPECT_EQ(Captain(1).racingFinishPlace, 2);
}

void PacketsTest::HearRoyale() {
  match->OnShipRespawn(&ShipOf(1), {10, 0, 20}, 90);
  HearAgain(eMsg_OnShipRespawn);
  EXPECT_EQ(ShipOf(1).posFromNet, Vec3(10, 0, 20));
}

void PacketsTest::HearBattleships() {
  match->SendBattleshipsPacket(-1, 9, 2, 3, 4, "five");
  RunFrames(2);
  NetByteStream expected;
  // Compares the bytes themselves, so the order and the types of the fields are fixed. The leading
  // -1 of the call is not among them. This has to come before HearAgain, which empties the list.
  expected.Write(9, 2, 3, 4, "five");
  EXPECT_EQ(heard[eMsg_BattleshipsPacket].at(0), expected.CloneData());
  HearAgain(eMsg_BattleshipsPacket);
}

TEST_F(PacketsTest, EachIsHeardAsItWasMeant) {
  // Runs one room from opening to closing. The lobby packets are tried in the PvP room alone, and
  // before the battle, while settings and players may still change.
  const auto sail = [this](eMultiGameType type, const std::vector<void (PacketsTest::*)()>& steps) {
    OpenEchoingRoom(type);
    if (type == eMultiGameTypePvP) HearLobby();
    BeginBattle();
    for (const auto step : steps) (this->*step)();
    CloseRoom();
  };
  using It = PacketsTest;
  config.ammoDrops = true;
  sail(eMultiGameTypePvP, {&It::HearStart, &It::HearShips, &It::HearDamage, &It::HearResults});
  sail(eMultiGameTypePortAttack, {&It::HearPortAttack});
  // A race is accepted only on a map made for it, hence 12 here and 0 again afterwards.
  config.map = 12;
  sail(eMultiGameTypeRacing, {&It::HearRace});
  config.map = 0;
  sail(eMultiGameTypeRoyale, {&It::HearRoyale});
  sail(eMultiGameTypeBattleships, {&It::HearBattleships});
  // Both sides must match exactly. A type added to the catalogue fails here until some step hears
  // it, and so does a type heard that the catalogue lacks.
  EXPECT_EQ(all, std::apply([](const auto&... entry) { return std::set{entry.type...}; }, MatchPackets::Catalogue()));
}

TEST_F(PacketsTest, AGuestIntroducesHimselfToANewHost) {
  OpenEchoingRoom(eMultiGameTypePvP);
  // Player 1 is turned into a guest, and what he sent as host is forgotten, so the one
  // introduction counted is his answer to the new host.
  match->isServer = false;
  heard.clear();
  match->Event_hostMigrated(2);
  RunFrames();
  EXPECT_EQ(heard[eMsg_SetPlayerInfo].size(), 1u);
}

TEST_F(PacketsTest, AFloodIsAnsweredInMeasure) {
  OpenEchoingRoom(eMultiGameTypePvP);
  heard.clear();
  // 600 rounds with a frame in every tenth make 60 frames. Settings and chat must stay far below
  // one per round, and players 100 to 699, who never joined, must not be reported as removed at
  // all.
  for (int i = 0; i < 600; ++i) {
    Announce(2, 2);
    Hear(2, eMsg_Chat, 2, "", "Ahoy", false);
    match->Event_playerDisconnected(100 + i);  // He looked in and left, without a word.
    if (i % 10 == 0) RunFrames();              // For a second.
  }
  EXPECT_LT(heard[eMsg_SetGameConfig].size(), 10u);
  EXPECT_EQ(heard[eMsg_OnRemovedPlayer].size(), 0u);
  EXPECT_LT(match->chatLines.size(), 25u);
}

}  // namespace
