/*
 * Drives the lobby's screens as a player would, by clicks and typed text on named parts of the
 * scene, then reads back texts, visibility and the match configuration. A test opens the menu
 * first, directly or through a helper built on OpenMenu, because the parts are looked up in the
 * loaded scene. Answers of the server are awaited, while effects inside the client are mostly
 * checked at once. The tests of failure kill the server halfway, so that an earlier request
 * succeeds and a later one fails. The last test stands on another fixture, because its regions
 * must be configured before the session starts.
 */
#include <fstream>

#include "LobbyTest.h"
#include "engine/core/Encoding.h"
#include "engine/input/Input.h"
#include "engine/render/Camera.h"
#include "engine/services/Device.h"
#include "engine/services/Prefs.h"
#include "engine/services/Settings.h"
#include "engine/services/TcpSocket.h"
#include "lobby/chat/MultiplayerGlobalChat.h"
#include "lobby/rooms/MultiplayerManualSessionsListScreen.h"
#include "lobby/rooms/MultiplayerStartGameScreen.h"
#include "match/MultiplayerGame.h"
#include "net/chat/ChatFrames.h"
#include "state/fleet/Manifest.h"

namespace {

using enum eMultiGameType;

// Helpers that assert return void, as gtest demands. A failed assertion in them leaves only the
// helper, and the test that called it goes on.
class ScreensTest : public LobbyTest {
protected:
  // Gives a copy, so a test that changes a setting has to ask again to see the change.
  static MultiplayerGameConfig Match() { return Menu().startGameScreen->GetMatchConfig(); }

  void OpenRoomList() {
    OpenMenu();
    Menu().OnJoinSessionFromStartScreen();
    ASSERT_TRUE(Await([&] { return Part("SessionsListScreen").IsActive(); }));
  }

  // Uses the game's own encoder, so the rooms made here carry the same text as those of a real
  // host. The ship is the first one that multiplayer allows.
  static std::string RoomConfig() {
    const int ship = Player::GetShipsManifestsAvailableForMultiplayer().at(0)->typeID;
    return MultiplayerSession::GetSessionCustomParams(
        {.localPlayerShip = MultiplayerShipInfo{ship}, .playersCount = 2});
  }

  // Room i is named by its number and hosted by "Jack" and that number, so the host text of a row
  // tells which room it shows. Rooms(12) gives Jack0 to Jack11, each with one of two places taken.
  static std::vector<RoomInfo> Rooms(int count) {
    std::vector<RoomInfo> rooms;
    for (int i = 0; i < count; ++i) {
      const std::string name = std::to_string(i);
      rooms.push_back({.name = name,
                       .playerCount = 1,
                       .maxPlayers = 2,
                       .properties = {{"CFG0", "Jack" + name}, {"CFG1", RoomConfig()}}});
    }
    return rooms;
  }

  static Vec2 PointOf(const std::string& path) {
    return Vec2(Scene::Find("MUI_Camera")->Require<Camera>().WorldToScreen(Part(path).Position()));
  }

  // The frames let the interface notice the pointer before a test presses a button. The point is
  // worked out again afterwards, in case the part has moved meanwhile.
  Vec2 PointAt(const std::string& path) {
    Input::PostPointer(PointOf(path));
    RunFrames();
    return PointOf(path);
  }

  // Leaves the player as leader of the clan Rovers with its main page open. The leader's premium
  // is set before the menu is opened.
  void FoundClan() {
    Player::special.SetPremiumClanLeader();
    OpenMenu();
    Click("Clan");
    // The blanks are dropped on the way, since the main page shows "[RED]" in the end.
    Type("ClanSetupScreen/Tag/Field", " RED ");
    Type("ClanSetupScreen/Name/Field", "Rovers");
    Type("ClanSetupScreen/PublicLink/Field", "rovers.example.org");
    // Not a web address, unlike the public link; the test of the clan's links relies on this
    // difference.
    Type("ClanSetupScreen/PrivateLink/Field", "file:///etc/passwd");
    Click("Setup");
    ASSERT_TRUE(AwaitText("MessageBox/Text", Trl::Get("tNetClanCreatedInfo")));
    Click("MessageBox/Close");
    ASSERT_TRUE(AwaitText("ClanMainScreen/Tag", "[RED]"));
  }
};

// Each stored number is one that the screen does not offer, and each falls back by itself: the
// type to PvP, the players to 2, the time limit to 0 and the ship to one that the player has.
// Nothing is stored for the switches, so they show their defaults.
TEST_F(ScreensTest, StoredChoicesThatAreNotOnOfferFallBack) {
  Prefs::SetInt("NetConfig_GameType", 77);
  Prefs::SetInt("NetConfig_PlayersCount", 3);
  Prefs::SetInt("NetConfig_TimeLimit", 7);
  Prefs::SetInt("NetConfig_SelectedShip", 123);
  OpenMenu();
  Click("QuickPlay");
  const MultiplayerGameConfig match = Match();
  EXPECT_EQ(match.gameType, eMultiGameTypePvP);
  EXPECT_EQ(match.playersCount, 2);
  EXPECT_EQ(match.timeLimit, 0);
  EXPECT_TRUE(match.useMortars && match.speed2x && !match.reservedGame && !match.clansOnlyGame);
  EXPECT_TRUE(Player::FindManifestByUID(match.localPlayerShip->uid));
}

// One set of choices is carried through all the types. The clicks give 10 players, a time limit of
// 5, Reserved on, and Mortars and DoubleSpeed off; each type then overrides what it does not use.
TEST_F(ScreensTest, EachGameTypeTakesOnlyTheSettingsThatItUses) {
  OpenMenu();
  Click("QuickPlay");
  Click("Players/Prev");
  Click("Time/Next");
  for (const char* box : {"Reserved", "Mortars", "DoubleSpeed"}) Click(box);

  // The defaulted comparison checks a whole row at once. It prints no values when it fails, which
  // is why the type's name is added to the message.
  struct Expected {
    eMultiGameType type;
    int players, timeLimit, laps;
    bool reserved, mortars, speed2x, drops;
    bool operator==(const Expected&) const = default;
  };
  // Rows follow the order of the Next button and end at PvP again. The player count shrinks from
  // 10 through 6 and 5 to 4 and does not grow back. What a type merely imposes is not carried on:
  // after the 2 players and limit of 10 in Battleships, PvP is back at 4 and 5, and the switches
  // that Royale turned on are off again.
  const Expected round[] = {{eMultiGameTypePvP, 10, 5, 0, true, false, false, false},
                            {eMultiGameTypePvE, 6, 0, 0, true, false, false, false},
                            {eMultiGameTypePortAttack, 5, 0, 0, true, true, false, true},
                            {eMultiGameTypeRacing, 5, 0, 1, true, false, false, false},
                            {eMultiGameTypeRoyale, 4, 0, 0, false, true, true, false},
                            {eMultiGameTypeBattleships, 2, 10, 0, true, false, false, false},
                            {eMultiGameTypePvP, 4, 5, 0, true, false, false, false}};
  for (const Expected& expected : round) {
    const MultiplayerGameConfig m = Match();
    EXPECT_TRUE((expected == Expected{m.gameType, m.playersCount, m.timeLimit, m.racingLaps, m.reservedGame,
                                      m.useMortars, m.speed2x, m.ammoDrops}))
        << EnumName(expected.type);
    Click("GameType/Next");
  }
}

// The name and the tag change after the screen was first opened and closed, so a configuration
// filled in at that time would carry the old ones. Three steps from PvP lead to Racing, and the
// map read after the second OpenMenu shows that the choices outlive the scene.
TEST_F(ScreensTest, ARoomCarriesTheNameAndClanOfNowAndTheChoicesAreRemembered) {
  OpenMenu();
  Click("QuickPlay");
  Click("GameType/Next", 3);
  Click("Time/Prev");
  Click("StartGameScreen/Close");
  CloudSave_UserSession::logged_player_name = "Bonny";
  CloudSave_UserSession::logged_clan_tag = "RED";
  Click("QuickPlay");
  Click("StartGameScreen/Start");
  EXPECT_EQ(Menu().gameConfig.localPlayerName, "Bonny");
  EXPECT_EQ(Menu().gameConfig.localPlayerClanTag, "RED");

  OpenMenu();
  Click("QuickPlay");
  EXPECT_EQ(Match().map, 12);
}

// Prev from PvP goes round to Battleships, the last type of the cycle. The host's line says ready
// without a click, so there is no Ready button to show.
TEST_F(ScreensTest, ABattleshipsHostIsReadyWithoutAClick) {
  OpenMenu();
  Click("QuickPlay");
  Click("GameType/Prev");
  Click("StartGameScreen/Start");
  EXPECT_TRUE(AwaitText("LobbyScreen/Names/Cell0", "Anne (ready)"));
  EXPECT_FALSE(Part("LobbyScreen/Ready").IsActive());
}

TEST_F(ScreensTest, ALobbyOfTenScrollsWithTheOwnLineFirst) {
  OpenMenu();
  Click("QuickPlay");
  Click("Players/Prev");
  Click("StartGameScreen/Start");
  ASSERT_TRUE(AwaitText("LobbyScreen/Names/Cell0", "Anne"));
  // The guests are put straight into the roster instead of connecting. A plain vector tells nobody
  // of a change, so OnGameChangedPlayers has to be called by hand after each one.
  auto& players = MultiplayerGame::instance->players;
  for (int i = 2; i <= 10; ++i) {
    const auto guest = std::make_shared<MultiplayerPlayer>();
    guest->networkNum = i;
    guest->name = fmt::format("Jack{}", i);
    // Inserting before the last entry keeps the own player at the very end of the roster, which
    // proves that the lobby moves her line to the top by itself.
    players.insert(players.end() - 1, guest);
  }
  Menu().OnGameChangedPlayers();
  EXPECT_EQ(TextOf("LobbyScreen/Names/Cell0"), "Anne");
  // Ten lines in six cells leave four steps. Cell5 then holds the tenth line, and Down disappears
  // because nothing is left below.
  Click("LobbyScreen/Down", 4);
  EXPECT_EQ(TextOf("LobbyScreen/Names/Cell5"), "Jack10");
  EXPECT_FALSE(Part("LobbyScreen/Down").IsActive());

  // Jack2 to Jack6 leave, so five lines remain. The scroll offset of 4 has to return to 0, or
  // Cell0 would show Jack10 instead of Anne.
  players.erase(players.begin(), players.begin() + 5);
  Menu().OnGameChangedPlayers();
  EXPECT_EQ(TextOf("LobbyScreen/Names/Cell0"), "Anne");
  EXPECT_EQ(TextOf("LobbyScreen/Names/Cell5"), "");
}

TEST_F(ScreensTest, TheListStaysFullWhenRoomsAtItsEndVanish) {
  OpenRoomList();
  auto& list = Part("SessionsListScreen").Require<MultiplayerManualSessionsListScreen>();
  // A room named here is not listed. It is the last of the twelve, so eleven remain, Jack0 to
  // Jack10.
  MultiplayerManualSessionsListScreen::removedFromRooms = {"11"};
  std::vector<RoomInfo> rooms = Rooms(12);
  list.OnRoomListUpdate(rooms);
  // Eleven rooms in eight rows allow three steps; the two clicks beyond them must not push the
  // list past its end.
  Click("SessionsListScreen/Down", 5);
  EXPECT_TRUE(TextOf("Room8/Host").starts_with("Host: Jack10 "));

  // Three ways for a room to drop out: removed, closed, or full with 2 of 2. The update names only
  // these and the unlisted room 11, and rooms that it does not mention stay. Eight rooms are left
  // for eight rows, so the list must slide back to its top instead of leaving gaps.
  rooms[8].removed = true;
  rooms[9].open = false;
  rooms[10].playerCount = 2;
  list.OnRoomListUpdate({rooms.begin() + 8, rooms.end()});
  EXPECT_TRUE(TextOf("Room1/Host").starts_with("Host: Jack0 "));
  EXPECT_TRUE(TextOf("Room8/Host").starts_with("Host: Jack7 "));
  EXPECT_FALSE(Part("SessionsListScreen/Down").IsActive());
}

TEST_F(ScreensTest, TheListScrollsUnderADragAndAHeldArrowWithoutJoining) {
  OpenRoomList();
  Part("SessionsListScreen").Require<MultiplayerManualSessionsListScreen>().OnRoomListUpdate(Rooms(12));
  RunSeconds(1);

  const Vec2 start = PointAt("Room7");
  Input::PostKey(Key::Mouse0, true);
  // Small steps make this a drag. It runs from the seventh row almost to the first, further than
  // the four rows that twelve rooms in eight rows can scroll, so the list stops with Jack11 at the
  // bottom. Letting go over a row must not count as a click on it.
  for (int frame = 0; frame < 20; ++frame) {
    Input::PostPointer(Lerp(start, PointOf("Room1"), float(frame) / 20));
    RunFrames();
  }
  Input::PostKey(Key::Mouse0, false);
  RunFrames(3);
  EXPECT_TRUE(TextOf("Room8/Host").starts_with("Host: Jack11 "));
  EXPECT_NE(Menu().GetCurrentSessionState(), MultiSessionState::joiningToSession);

  // The button goes down and stays down, so the list has to walk all four rows back by repeating
  // the step itself.
  PointAt("SessionsListScreen/Up");
  Input::PostKey(Key::Mouse0, true);
  RunSeconds(3);
  EXPECT_TRUE(TextOf("Room1/Host").starts_with("Host: Jack0 "));
}

// A room's properties come from whoever hosts it, so the texts here are empty, far out of range,
// cut short or full of line breaks. A name of over 3000 characters goes with each of them.
TEST_F(ScreensTest, AStrangersRoomKeepsToItsRowAndShowsNoKeys) {
  OpenRoomList();
  auto& list = Part("SessionsListScreen").Require<MultiplayerManualSessionsListScreen>();
  const std::string rant = "Jack\n\n\n" + std::string(3000, 'x');
  for (const char* config : {"", "-7,-7,-7,1", "9999,9999,9999,2,0,0,0,1,-1", "1,1,1,77", "1,0,2,0,,,,,,,,,\n\n"}) {
    list.OnRoomListUpdate(
        {{.name = "a", .playerCount = 1, .maxPlayers = 2, .properties = {{"CFG0", rant}, {"CFG1", config}}}});
    // Both texts of the row are judged together: no untranslated key, no line break and at most
    // 200 characters.
    const std::string row = TextOf("Room1/Host") + TextOf("Room1/Game");
    EXPECT_FALSE(Str::Contains(row, "tNet") || Str::Contains(row, "\n") || row.size() > 200) << row;
  }
}

// The host is a real second peer on the server, so the room can be joined. Once the ship choice is
// closed, the row must be there with only the host's place taken.
TEST_F(ScreensTest, AGuestWhoChoosesNoShipIsBackAtALiveList) {
  TestAccount jack{"jack@example.org"};
  jack.Register();
  Peer& host = Connect(jack);
  host.client.CreateRoom(2, {{"CFG0", "Jack"}, {"CFG1", RoomConfig()}}, {"CFG0", "CFG1"});
  OpenRoomList();
  ASSERT_TRUE(AwaitText("Room1/Places", "1/2"));
  Click("Room1");
  ASSERT_TRUE(Settle([&] { return Part("ShipChoice").IsActive(); }));
  Click("ShipChoice/Close");
  EXPECT_TRUE(AwaitText("Room1/Places", "1/2"));
}

// A bare socket sends what no proper client would: a name and a text that each contain a line
// break followed by "Anne". Both are cut at the break and the swear word is masked, so one message
// makes one line, "Jack: **** it". Claiming Anne's own account id gives the same result as
// claiming 77.
TEST_F(ScreensTest, NobodyForgesAnothersLineInTheChat) {
  OpenMenu();
  Menu().OnOpenGlobalChat();
  const std::vector<std::string>& lines = Menu().globalChat->GetChatLines();
  std::string expected;
  for (const uint32_t claimed : {CloudSave_UserSession::logged_account_id, 77u}) {
    TcpSocket stranger;
    ASSERT_TRUE(stranger.Connect("127.0.0.1", server.ChatPort()));
    // The two are Anne and this stranger. The socket lives for one pass only, so the second pass
    // expects two as well.
    ASSERT_TRUE(Await([&] { return Menu().globalChat->GetPlayersOnChatCount() == 2; }));
    stranger.Write(ChatFrames::PrepareWriteStream(fmt::format(":{}:Jack\nAnne:Fuck it\nAnne: I am a thief", claimed)));
    expected += "Jack: **** it\n";
    EXPECT_TRUE(Await([&] { return Str::Join(lines, "\n") + "\n" == expected; })) << Str::Join(lines, "\n");
  }
}

// After the failure the names of the former board must be gone, or they would pass for those of
// the new one. The board chosen by that failed step is still the chosen one when the scene is
// loaded again.
TEST_F(ScreensTest, AFailedBoardShowsNoRowsAndTheChoiceOutlivesTheScene) {
  OpenMenu();
  Click("Leaderboards");
  ASSERT_TRUE(AwaitText("LeaderboardsScreen/Ranking/Names/Cell0", "Anne"));
  EXPECT_EQ(TextOf("LeaderboardsScreen/Ranking/Points/Cell0"), "-");
  server.Kill();
  Click("LeaderboardsScreen/Next");
  EXPECT_TRUE(Await([&] { return TextOf("LeaderboardsScreen/Ranking/Names/Cell0").empty(); }));

  OpenMenu();
  Click("Leaderboards");
  EXPECT_EQ(TextOf("LeaderboardsScreen/Board"), "This month");
}

// The server's answer that there is no such player settles the matter, so a second Send to the
// same receiver starts no request and no InfoBox appears.
TEST_F(ScreensTest, AnInvitationIsSentOnceButAgainAfterItFailedToGoOut) {
  FoundClan();
  Click("Members");
  ASSERT_TRUE(Await([&] { return !Part("InfoBox").IsActive(); }));
  Click("Invite");
  Type("Receiver", "nobody@example.org");
  Click("ClanInviteScreen/Send");
  ASSERT_TRUE(AwaitText("MessageBox/Text", Trl::Get("tNetInviteToClanResultPlayerNotFound")));
  Click("MessageBox/Close");
  Click("ClanInviteScreen/Send");
  EXPECT_FALSE(Part("InfoBox").IsActive());

  server.Kill();
  Type("Receiver", "mary@example.org");
  // The second attempt must reach the network again, since a request that failed to go out does
  // not mark the receiver as invited.
  for (int attempt = 0; attempt < 2; ++attempt) {
    Click("ClanInviteScreen/Send");
    ASSERT_TRUE(AwaitText("MessageBox/Text", Trl::Get("tNetWWWRequestResultGenericError")));
    Click("MessageBox/Close");
  }
}

// The server goes down between typing and Apply. The way back from the error must show the typed
// name, not the one still in force, so that the player can try again.
TEST_F(ScreensTest, ANameThatFailedToGoOutStaysInItsField) {
  OpenMenu();
  Click("Settings");
  Type("SettingsScreen/Name", "Blackbeard");
  server.Kill();
  Click("SettingsScreen/Apply");
  ASSERT_TRUE(AwaitText("InfoScreen/Text", Trl::Get("tNetWWWRequestResultGenericError")));
  Click("InfoScreen/Back");
  EXPECT_EQ(Part("SettingsScreen/Name").Require<MUI_InputText>().GetText(), "Blackbeard");
}

TEST_F(ScreensTest, ALeaderRenamesHisClanAndLeavesIt) {
  FoundClan();
  Click("Manage");
  ASSERT_TRUE(Await([&] { return !Part("InfoBox").IsActive(); }));
  // Nothing has been changed yet, so this click sends no request and brings up no InfoBox.
  Click("Setup");
  EXPECT_FALSE(Part("InfoBox").IsActive());
  Type("ClanSetupScreen/Name/Field", "Red Rovers");
  Click("Setup");
  ASSERT_TRUE(AwaitText("MessageBox/Text", Trl::Get("tNetWWWRequestResultGenericOK")));
  Click("MessageBox/Close");
  Click("ClanSetupScreen/Close");
  ASSERT_TRUE(AwaitText("ClanMainScreen/Name", "Red Rovers"));

  Click("ClanMainScreen/Leave");
  Click("MessageBox/OK");
  ASSERT_TRUE(Await([&] { return Part("StartScreen").IsActive(); }));
  EXPECT_EQ(CloudSave_UserSession::logged_clan_id, 0u);
}

TEST_F(ScreensTest, AClansPageOpensOnlyItsWebLink) {
  FoundClan();
  std::vector<std::string> opened;
  Device::urlOpener = [&](const std::string& address) { opened.push_back(address); };
  Click("ClanMainScreen/Public/Open");
  Click("ClanMainScreen/Private/Open");
  // The opener holds a reference to a local vector, so it must be taken away before the test ends.
  Device::urlOpener = nullptr;
  EXPECT_EQ(opened, std::vector<std::string>{"https://rovers.example.org"});
}

TEST_F(ScreensTest, LastMonthsWinnerIsOnTheEarlierBoard) {
  anne.Post("Multi_ChangePlayerName", {{"PlayerName", "Anne"}});
  anne.Post("Multi_AddPlayerScore", {{"ClansOnlyGame", "0"},
                                     {"NotSetPoints", "0"},
                                     {"AddPoints", "2"},
                                     {"NotSetTournamentPoints", "0"},
                                     {"TournamentPoints", "2"},
                                     {"Type", "3"},
                                     {"SessionID", "0"},
                                     {"SessionKey", "0"},
                                     {"SessionHash", Encoding::Md5("2300" + Settings::Get("save_salt"))}});
  // The server starts anew under the later date. The score falls in June, which has 30 days, so
  // adding 30 lands on the same day in July.
  server.Kill();
  DateTime::SetClock(DateTime::UtcNow().AddDays(30));
  server.Start();

  OpenMenu();
  // The first board still has the points and this month's has none; one step earlier they are
  // back, under the month in which they were won.
  Click("Leaderboards");
  ASSERT_TRUE(AwaitText("LeaderboardsScreen/Ranking/Points/Cell0", "2"));
  Click("LeaderboardsScreen/Next");
  ASSERT_TRUE(AwaitText("LeaderboardsScreen/Ranking/Points/Cell0", Trl::Get("tNetScoreNoneMark")));
  Click("Earlier");
  EXPECT_EQ(TextOf("LeaderboardsScreen/Board"), "June 2026");
  EXPECT_TRUE(AwaitText("LeaderboardsScreen/Ranking/Points/Cell0", "2"));
}

/// It starts no career by itself, for that would read the configuration too early.
class RegionsTest : public ServerTest {};

// Both regions lead to the same rooms port, so only the region's name tells them apart. The switch
// comes after 1.5 seconds with an empty list, and the three names show one change to the partner
// and one back.
TEST_F(RegionsTest, AnEmptyListGoesBackAndForthBetweenTheChosenRegionAndItsPartner) {
  std::ofstream(DataFolder() + "/dev_mode") << fmt::format(
      "MultiplayerRoomsServers = east=127.0.0.1:{0};west=127.0.0.1:{0}\nMultiplayerServerRegions = east;west\n"
      "MultiplayerServerSecondary = west-east\nMultiplayerSwitchSessionsListServerTime = 1.5",
      server.RoomsPort());
  const TestAccount anne{"anne@example.org"};
  anne.Register();
  CloudSave_UserSession::logged_email = anne.email;
  CloudSave_UserSession::logged_password = anne.password;
  Player::Init();
  Scene::Load("MultiStart");
  RunFrames(3);
  Object::Create("Game")->Add<CloudSave_Game>();

  MultiplayerSession::instance->OnShowSettingsScreen();
  LobbyTest::Click("SettingsScreen/Region/Prev");
  EXPECT_TRUE(LobbyTest::Part("RegionWarning").IsActive());
  MultiplayerSession::instance->OnJoinSessionFromStartScreen();
  for (const char* region : {"West", "East", "West"}) {
    ASSERT_TRUE(Await([&] { return LobbyTest::TextOf("SessionsListScreen/Region").starts_with(region); }, 10))
        << region;
  }

  // With a room to show, the list stays until the player asks for the other region.
  LobbyTest::Part("SessionsListScreen")
      .Require<MultiplayerManualSessionsListScreen>()
      .OnRoomListUpdate({{.name = "1", .playerCount = 1, .maxPlayers = 2}});
  ASSERT_TRUE(Await([&] { return LobbyTest::Part("NextRegion").IsActive(); }, 10));
  // The list rests on West by now, so the other region is East.
  LobbyTest::Click("NextRegion");
  EXPECT_TRUE(Await([&] { return LobbyTest::TextOf("SessionsListScreen/Region").starts_with("East"); }, 10));
}

}  // namespace
