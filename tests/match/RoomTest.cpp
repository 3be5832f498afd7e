/*
 * Checks what a match accepts, as host and as guest: who may join, with which ship and team, whose
 * word counts for what, and when the sea is loaded. The tests open a room, feed in packets under a
 * chosen sender number, and read the result from the match's players and flags. A refusal shows as
 * state that has not changed, so several tests set it beside a similar packet that is accepted.
 * Numbers just above the announced players belong to the two spare members of the room, who can
 * still try to join.
 */
#include "MatchTest.h"
#include "match/OfflineRoom.h"
#include "net/rooms/NetSession.h"
#include "net/rooms/TMGNet.h"
#include "net/session/MultiplayerConfig.h"
#include "state/Player.h"

namespace {

using RoomTest = MatchTest;
using enum MultiplayerTeam;

TEST_F(RoomTest, HostBalancesTeamsAndHandsOutPartiesFromBothEnds) {
  OpenRoom(eMultiGameTypePvP, 4);
  std::vector<eParty> parties;
  for (const auto& player : match->players) parties.push_back(player->party);
  // Players 1 and 3 are in one team and get parties from the low end, 2 and 4 in the other from
  // the high end. Enmity follows the half: 2 and 9 are enemies, 1 and 5 are not, though nobody
  // here has party 5.
  EXPECT_EQ(parties, (std::vector{eParty::netPlayer1, eParty::netPlayer10, eParty::netPlayer2, eParty::netPlayer9}));
  EXPECT_TRUE(match->ArePartiesEnemies(eParty::netPlayer2, eParty::netPlayer9));
  EXPECT_FALSE(match->ArePartiesEnemies(eParty::netPlayer1, eParty::netPlayer2));
  EXPECT_FALSE(match->ArePartiesEnemies(eParty::netPlayer1, eParty::netPlayer5));

  // The teams were 1 and 3 against 2 and 4. With player 1 moving over, TeamB would have three, so
  // 4 goes the other way and it is two each again.
  match->SetLocalPlayerTeam(TeamB);
  EXPECT_EQ(Captain(1).team, TeamB);
  EXPECT_EQ(Captain(4).team, TeamA) << "the latest to join makes way";
  EXPECT_EQ(match->CountPlayersInTeam(TeamA), 2);
}

TEST_F(RoomTest, TwoClansGetHalfThePlacesEachAndNobodyElseAny) {
  config.clansOnlyGame = true;
  config.localPlayerClanId = 5;
  OpenRoom(eMultiGameTypePvP, 1);
  // The room opens for one, so that nobody is announced without a clan, and is then widened to
  // four places, two for each clan.
  match->gameConfig.playersCount = 4;
  const auto letsIn = [&](int num, uint32_t clan) {
    Announce(num, num, clan);
    return match->FindPlayer(num) != nullptr;
  };
  EXPECT_FALSE(letsIn(2, 0));
  EXPECT_TRUE(letsIn(2, 5));
  EXPECT_FALSE(letsIn(3, 5));
  // Account 102 is player 2 himself, so his own place is not held against him even though clan 5
  // is full.
  EXPECT_TRUE(match->CanPlayerJoinClansOnlyGame(102, 5)) << "he comes back from a crash before it has been noticed";
  EXPECT_TRUE(letsIn(3, 6));
  EXPECT_EQ(Captain(2).team, TeamA);
  EXPECT_EQ(Captain(3).team, TeamB);
  // Clans 5 and 6 have taken the two sides, which leaves nothing for a third, although one place
  // is still free.
  EXPECT_FALSE(match->CanPlayerJoinClansOnlyGame(104, 7));
  Captain(2).clanId = 0;
  EXPECT_TRUE(match->CanPlayerJoinClansOnlyGame(104, 5)) << "an older release lets in whoever has no clan";
}

TEST_F(RoomTest, HostTurnsAwayTheBannedTheRemovedAndTheLate) {
  OpenRoom(eMultiGameTypePvE, 2);
  Player::AddNetBannedPlayerID(103, "Captain3");
  MultiplayerConfig::usePlayerBans = true;
  Announce(3, 3);
  EXPECT_FALSE(match->FindPlayer(3)) << "whatever account he claims";
  // He stays on the list of the banned; with the switch off, the list is just not applied.
  MultiplayerConfig::usePlayerBans = false;
  Announce(3, 3);
  ASSERT_TRUE(match->FindPlayer(3));

  // The removal has to be remembered after he is gone, or he could come straight back under the
  // same account.
  match->RemovePlayerFromSessionByHost(3);
  match->Event_playerDisconnected(3);
  Announce(3, 3);
  EXPECT_FALSE(match->FindPlayer(3));

  match->StartGame();
  Announce(4, 4);
  EXPECT_FALSE(match->FindPlayer(4));
}

TEST_F(RoomTest, StartNeedsEnoughPlayersAllReady) {
  OpenRoom(eMultiGameTypeRoyale, 2);
  match->StartGame();
  EXPECT_FALSE(match->loadingLevel);
  const std::string ketch = fmt::format("{}|0|5|{}", kKetch, Captain(2).selectedShips.at(0).save);
  // None of the three ships is usable: the first lacks its last field, the second has no number
  // for a type, and the third has papers that cannot be read. He announces himself as ready, but
  // is not taken as such.
  Announce(3, 3, 0, fmt::format("{0}|0|345;x|0|1|save;{0}|0|345|save", kKetch));
  EXPECT_FALSE(Captain(3).isReady) << "the others would not see his ship";
  // The same ship twice counts once.
  Announce(3, 3, 0, ketch + ";" + ketch);
  EXPECT_EQ(Captain(3).selectedShips.size(), 1u);

  Captain(1).selectedShips.clear();
  match->SetLocalPlayerReady(true);
  match->StartGame();
  EXPECT_FALSE(match->loadingLevel) << "nobody is ready without a ship";
  match->SetLocalPlayerSelectedShip(kKetch, 0, 1, "save");
  match->SetLocalPlayerReady(true);
  match->StartGame();
  EXPECT_TRUE(match->loadingLevel);
  // Once loading has begun, an empty list of ships no longer changes what he sails with.
  Announce(3, 3, 0, "");
  EXPECT_EQ(Captain(3).selectedShips.size(), 1u) << "he has signed off, and the others are launching her";
}

TEST_F(RoomTest, AGuestsShipIsWhatHerPapersSayAndMatchesTheHosts) {
  OpenRoom(eMultiGameTypePvP, 2);
  const std::string ketch = Captain(2).selectedShips.at(0).save;
  for (const auto& [type, accepted] : {std::pair{351, true}, {1282, false}}) {
    // The announced type stays 304 while the papers name another. The commas make sure that a
    // whole field is replaced and not part of a longer number. What counts is the papers: 351 is
    // entered as the ship, and 1282 is refused.
    const std::string papers = Str::Replace(ketch, fmt::format(",{},", kKetch), fmt::format(",{},", type));
    Announce(2, 2, 0, fmt::format("{}|0|5|{}", kKetch, papers));
    EXPECT_EQ(Captain(2).isReady, accepted) << type;
    EXPECT_EQ(std::ranges::count(Captain(2).selectedShips, type, &MultiplayerShipInfo::id), accepted) << type;
  }
}

TEST_F(RoomTest, AGuestMayChangeHisShipStepByStepAsTheShipChoiceOffers) {
  OpenRoom(eMultiGameTypeRoyale, 2);
  const std::string ketch = Captain(2).selectedShips.at(0).save;
  // What is allowed depends on the ship he has at the time: 1051 is refused to the owner of a
  // ketch, but accepted after the steps to 651 and 851.
  for (const auto& [type, accepted] : {std::pair{1051, false}, {651, true}, {851, true}, {1051, true}}) {
    const std::string papers = Str::Replace(ketch, fmt::format(",{},", kKetch), fmt::format(",{},", type));
    Announce(2, 2, 0, fmt::format("{}|0|5|{}", type, papers));
    EXPECT_EQ(Captain(2).isReady, accepted) << type;
  }
}

TEST_F(RoomTest, GuestWhomTheHostLeavesAsHeComesInTakesOver) {
  config.playersCount = 2;
  const Ref<MultiplayerGame> room = OpenOfflineRoom(config, 2);
  // No frame has run since the room was opened, so the host goes before the match has had its
  // first update.
  LeaveOfflineRoom(*room->session, 1, 2);
  RunFrames(2);
  EXPECT_TRUE(room->isServer);
  EXPECT_EQ(room->serverPlayerNum, 2);
}

TEST_F(RoomTest, NobodySpeaksForAnotherOrForTheHost) {
  OpenRoom(eMultiGameTypePvE, 4, 4);
  StartBattle();
  // Player 4 listens here. Player 3 speaks for player 2, gives orders that are the host's, and
  // reports results; number 9 is not in the room, which has six members. None of it may leave a
  // trace.
  Hear(3, eMsg_ApplicationPause, 2, true);
  Hear(3, eMsg_Chat, 2, "Captain2", "I yield", false);
  Hear(3, eMsg_RequestingRevenge, 2);
  Hear(3, eMsg_OnRemovedPlayer, 2);
  Hear(3, eMsg_LoadLevel, "sea", 1, 1, false);
  Hear(3, eMsg_SetPlayerDefeat, 2, 1, 1);
  Hear(3, eMsg_SetPlayerVictory, 3, 1, 1);
  Hear(3, eMsg_SetPlayerLostShips, 3, true);
  Hear(9, eMsg_SetDealtDamage, uint8_t(1), 5.0f);
  Announce(3, 5);
  EXPECT_EQ(match->players.size(), 4u);
  EXPECT_FALSE(Captain(2).isPaused || Captain(2).requestingRevenge || Captain(2).defeat || match->loadingLevel);
  EXPECT_FALSE(Captain(3).victory || Captain(3).lostShips);
  EXPECT_TRUE(match->chatLines.empty());
  EXPECT_EQ(match->GetTotalDealtDamage(), 0);

  // Results are the host's to give. Once he is paused, player 2 may give them in his place, but
  // player 3 still may not.
  Hear(2, eMsg_SetPlayerVictory, 2, 1, 1);
  Hear(1, eMsg_ApplicationPause, 1, true);
  Hear(3, eMsg_SetPlayerVictory, 3, 1, 1);
  EXPECT_FALSE(Captain(2).victory || Captain(3).victory);
  Hear(2, eMsg_SetPlayerVictory, 3, 1, 1);
  EXPECT_TRUE(Captain(3).victory) << "the deputy may, while the host is away";
  Hear(1, eMsg_SetPlayerDefeat, 3, 1, 1);
  EXPECT_FALSE(Captain(3).defeat) << "the first result stands";

  // Player 3 is now host and may report who has left, but is believed only when the session no
  // longer has that player either.
  match->Event_hostMigrated(3);
  Hear(3, eMsg_OnRemovedPlayer, 2);
  EXPECT_TRUE(match->FindPlayer(2)) << "whom the relay still counts";
  LeaveOfflineRoom(*match->session, 2, 3);
  Announce(3, 2);  // From before the host had heard of it.
  Hear(3, eMsg_OnRemovedPlayer, 2);
  EXPECT_FALSE(match->FindPlayer(2));
}

TEST_F(RoomTest, EveryGuardedPacketIsRefusedFromAnOrdinaryGuest) {
  OpenRoom(eMultiGameTypePvE, 4, 4);
  StartBattle();
  // Player 3 is neither host nor deputy, and names player 2; zeros are possible values for all other fields.
  for (const int type :
       {3, 4, 5, 6, 7, 8, 9, 10, 11, 12, 13, 14, 15, 16, 23, 29, 33, 34, 35, 37, 38, 40, 41, 42, 45, 46}) {
    // The 2 is followed by 63 zeros. The types above are listed by number, so a newly guarded one
    // has to be added there by hand.
    std::array<uint8_t, 64> payload{2};
    match->Event_receivePacket(3, uint8_t(type), payload);
    EXPECT_TRUE(WasLogged(fmt::format("Dropped match packet {} of", type))) << type;
  }
}

TEST_F(RoomTest, TheHostsSettingsNeedARealMapAndAnUnbuiltSea) {
  const auto propose = [this](eMultiGameType type, int map) {
    // The packet ends after its fifth field and is still taken. Each proposal names a map other
    // than the current one, so the comparison shows whether it was accepted.
    Hear(1, eMsg_SetGameConfig, 12, false, map, 2, type);
    return match->gameConfig.map == map;
  };
  OpenRoom(eMultiGameTypePvP, 2, 2);
  EXPECT_FALSE(propose(eMultiGameTypePvP, 77));
  EXPECT_FALSE(propose(eMultiGameTypeRacing, 3));
  EXPECT_TRUE(propose(eMultiGameTypeRacing, 10));
  EXPECT_TRUE(propose(eMultiGameTypePvP, 3));
  LoadSea();
  EXPECT_FALSE(propose(eMultiGameTypePvP, 4));
}

TEST_F(RoomTest, ASailingOrderThatOnlyTheHostHasHeardStartsNoMatch) {
  OpenRoom(eMultiGameTypePvP, 2, 2);
  match->disconnectedFromServer = true;
  Hear(1, eMsg_LoadLevel, "sea", 1, 1, false);
  EXPECT_FALSE(match->loadingLevel);
}

TEST_F(RoomTest, NobodyIsTakenToSeaUnready) {
  OpenRoom(eMultiGameTypePvP, 2, 2);
  match->SetLocalPlayerReady(false);
  Hear(1, eMsg_LoadLevel, "sea", 1, 1, false);
  EXPECT_FALSE(match->loadingLevel);
  match->SetLocalPlayerReady(true);
  Hear(1, eMsg_LoadLevel, "sea", 1, 1, false);
  EXPECT_TRUE(match->loadingLevel);

  StartBattle();
  // A rematch needs a fresh consent: having been ready for the first battle is not enough. The
  // order is followed only after the local player's own word has gone out and come back, for which
  // two frames are run.
  Captain(2).defeat = match->restartingRevenge = true;
  Hear(1, eMsg_LoadLevel, "sea", 1, 1, true);
  EXPECT_FALSE(match->loadingLevel);
  match->SetReadyLocalPlayerRevenge();
  RunFrames(2);
  Hear(1, eMsg_LoadLevel, "sea", 1, 1, true);
  EXPECT_TRUE(match->loadingLevel);
}

TEST_F(RoomTest, TheHostSailsThoughHeHasChangedHisMindSinceHisOrder) {
  OpenRoom(eMultiGameTypePvP, 2);
  match->StartGame();
  match->SetLocalPlayerReady(false);
  EXPECT_TRUE(RunUntil([this] { return match->levelLoaded; }));
}

TEST_F(RoomTest, ImpossibleValuesDropTheWholePacket) {
  OpenRoom(eMultiGameTypePvP, 2, 2);
  // One field is wrong in each: party 99, team 2, game type 17, and a scene other than the sea.
  // The hour of 3 beside the wrong type must not be taken over either, so it stays 12.
  Hear(1, eMsg_SetPlayerInfo, 3, "Bad", 0, "", 0, 99, 0, "", true, 0);
  Hear(1, eMsg_SetPlayerInfo, 3, "Bad", 0, "", 0, eParty::netPlayer3, 2, "", true, 0);
  Hear(1, eMsg_SetGameConfig, 3, false, 0, 2, 17);
  Hear(1, eMsg_LoadLevel, "mainmenu", 1, 1, false);
  Hear(1, NetMessage(31), 1);
  EXPECT_FALSE(match->FindPlayer(3) || match->loadingLevel);
  EXPECT_EQ(match->gameConfig.hour, 12);

  StartBattle();
  // The first number is valid and the second is not. The 5 must not be counted before the rest has
  // been checked.
  Hear(1, eMsg_SetDealtDamage, uint8_t(3), 5.0f, std::nanf(""));
  Hear(1, eMsg_SetDealtDamage, uint8_t(1), -5.0f);
  EXPECT_EQ(match->GetTotalDealtDamage(), 0);
  Hear(1, eMsg_SetDealtDamage, uint8_t(2), 7.0f);
  EXPECT_EQ(match->totalDealtDamage_sail, 7);
}

TEST_F(RoomTest, OwnChatLineIsKeptWhenItComesBack) {
  config.localPlayerClanTag = "RN";
  OpenRoom(eMultiGameTypePvP, 2);
  match->SendChat("Ahoy", true);
  // Sending does not show the line; it appears when it has come back, and thus in the order in
  // which the room heard it. The two lists run in parallel, one flag for each line.
  EXPECT_TRUE(match->chatLines.empty());
  RunFrames(2);
  Hear(2, eMsg_Chat, 2, "Captain2", "Avast", false);
  EXPECT_EQ(match->chatLines, (std::vector<std::string>{"Local[RN]: Ahoy", "Captain2: Avast"}));
  EXPECT_EQ(match->chatLinesForTeamOnly, (std::vector{true, false}));
}

TEST_F(RoomTest, ShutdownLeavesNoHandlerBehind) {
  OpenRoom(eMultiGameTypePvP, 2);
  MultiplayerGame::ShutdownNetwork();
  EXPECT_FALSE(MultiplayerGame::instance);
  // The match is gone at once, the network some frames later. The missing log entry shows that the
  // match no longer listened when the network was destroyed.
  EXPECT_TRUE(RunUntil([] { return !TMGNet::instance; }));
  EXPECT_FALSE(match);
  EXPECT_FALSE(WasLogged("Game received Event_destroy"));
}

}  // namespace
