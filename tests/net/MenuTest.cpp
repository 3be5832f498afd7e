/*
 * Plays through the multiplayer menu by calling the handlers behind its buttons and reading the
 * state, the screen and the message that follow. OpenMenu comes first, as it loads the scene and
 * sets `menu`; a test then hosts with StartGame or chooses a room with Pick. Connecting takes
 * time, so results are awaited before they are checked. Peers take the part of the other players,
 * and the banned list and logged-in account are static state that the menu reads.
 */
#include "NetTest.h"
#include "engine/render/Text.h"
#include "harbour/fleet/Ship_UI_Ships.h"
#include "lobby/menu/MultiplayerInfoScreen.h"
#include "match/MultiplayerGame.h"
#include "net/rooms/NetSession.h"
#include "net/rooms/NetSessionInfo.h"
#include "net/rooms/TMGNet.h"
#include "net/session/MultiplayerSession.h"
#include "state/fleet/Manifest.h"
#include "ui/text/Trl.h"

namespace {

using State = MultiSessionState;

class MenuTest : public NetTest {
protected:
  void OpenMenu() {
    Scene::Load("MultiStart");
    // The menu's instance is picked up only after a few frames, when the scene has had time to set
    // itself up.
    RunFrames(3);
    menu = MultiplayerSession::instance;
  }

  // Room settings built on this ship suit the player's own fleet, so a refusal must come from one
  // of the other fields. With no ship available, at() throws.
  static int OwnShip() { return Player::GetShipsManifestsAvailableForMultiplayer().at(0)->typeID; }

  // Stands in for a click on a row of the list. Nothing requires the room to exist, which lets a
  // test choose one that is gone or has impossible settings.
  void Pick(const std::string& roomName, const std::string& config) {
    NetSessionInfo info;
    info.customParams = {"Jack", config};
    menu->OnSelectedManualHost(roomName, info);
  }

  /// Compares without the line breaks that wrapping has added.
  static bool Says(const Text& label, const std::string& text) {
    // A hidden label says nothing, whatever text it still holds. Comparing word by word makes
    // "lost the\nroom" equal to "lost the room".
    return label.object->IsActive() && Str::Words(label.text) == Str::Words(text);
  }

  bool AwaitMessage(const std::string& text) {
    return Await([&] { return Says(*menu->messageBoxText, text); });
  }

  // Turns null when the menu is destroyed, which is how a test sees that the player has left it.
  Ref<MultiplayerSession> menu;
};

TEST_F(MenuTest, APlayerWithoutAUsableNameIsSentToTheSettingsAndOnToHisShip) {
  CloudSave_UserSession::logged_player_name = "";
  OpenMenu();
  EXPECT_TRUE(Says(*menu->infoScreen->infoText, Trl::Get("tNetInfoDefinePlayerName")));
  menu->OnBackFromInfoScreen();
  EXPECT_EQ(menu->currUIState, UIState::settingsScreen);
  // A name with brackets is no more usable than an empty one, so coming back from the settings
  // closes the menu instead of starting the round again.
  CloudSave_UserSession::logged_player_name = "Anne[X]";
  menu->OnBackFromSettingsNoPlayerName();
  EXPECT_TRUE(Await([&] { return !menu; })) << "there must be a way back to his ship";
}

TEST_F(MenuTest, AHostReachesTheLobbyAndHearsOfALostConnection) {
  OpenMenu();
  menu->StartGame({.localPlayerShip = MultiplayerShipInfo{OwnShip()}, .localPlayerName = "Anne", .playersCount = 2});
  ASSERT_TRUE(Await([&] { return menu->currSessionState == State::createdSession; }));
  EXPECT_EQ(menu->currUIState, UIState::manualLaunchSessionScreen);
  EXPECT_TRUE(Scene::FindComponent<MultiplayerGame>());

  // With no keep-alive left the connection lapses by itself, without a word from the player or the
  // server.
  RoomsClient::Shared().LimitKeepAlive(0);
  ASSERT_TRUE(Await([&] { return menu->currUIState == UIState::failedInfo; }));
  EXPECT_TRUE(Says(*menu->infoScreen->infoText, Trl::Get("tNetError_FailedJoinServer")));
}

TEST_F(MenuTest, RoomsOfAnotherTierOrAnUnknownModeAreRefusedBeforeConnecting) {
  OpenMenu();
  // This refusal appears in a different label from the ones below, so the two texts cannot be
  // swapped in the checks.
  Pick("room", "1251,0,2,0");
  EXPECT_TRUE(Says(*menu->messageBoxTextL, Trl::Get("tNetInfoNoShipForSelectedSession")));
  // His own ship is filled in so that the tier fits, and then first the mode and next the map is
  // out of range. The pattern is chosen at run time, hence fmt::runtime.
  for (const char* config : {"{},0,2,77", "{},77,2,0"}) {
    // Closes the message of the refusal before, which would otherwise still be showing.
    menu->OnMessageBoxOK();
    Pick("room", fmt::format(fmt::runtime(config), OwnShip()));
    EXPECT_TRUE(Says(*menu->messageBoxText, Trl::Get("tNetErrorFailedConnectToHost"))) << config;
  }
  // No networking object was ever made, so the refusals came from the room's settings alone.
  EXPECT_FALSE(TMGNet::instance);
}

TEST_F(MenuTest, AGuestWhoseFirstJoinFailsJoinsAnotherRoomAndInheritsIt) {
  Peer& host = Host(2);
  OpenMenu();
  menu->OnJoinSessionFromStartScreen();
  ASSERT_TRUE(Settle([&] { return menu->currUIState == UIState::manualSessionsListScreen; }));
  const std::string config = fmt::format("{},0,2,0", OwnShip());
  Pick("gone", config);
  // A failed join has to bring the state back to nothing, or the next choice would find the menu
  // still busy.
  ASSERT_TRUE(Settle([&] { return menu->currSessionState == State::nothing; }));
  EXPECT_EQ(menu->currUIState, UIState::manualSessionsListScreen);

  Pick(host.client.CurrentRoom()->name, config);
  // The second click comes before the first has led anywhere. It must not start another join, so
  // one session is expected below.
  Pick(host.client.CurrentRoom()->name, config);
  ASSERT_TRUE(Settle([&] { return menu->currSessionState == State::joinedSession; }));
  EXPECT_EQ(TMGNet::instance->GetSessionsCount(), 1);
  EXPECT_TRUE(menu->selectShipsScreen->object->IsActive());

  host.client.Disconnect();
  // When the host goes, the guest takes over the room, and its listed name must change to his.
  ASSERT_TRUE(Settle([&] { return menu->session->IsServer(); }));
  EXPECT_EQ(RoomsClient::Shared().CurrentRoom()->properties.at("CFG0"), "Anne");
}

TEST_F(MenuTest, TheRoomOfABannedHostIsLeftAtOnceAndNotOfferedUntilTheBanIsLifted) {
  const std::string config = fmt::format("{},0,2,0", OwnShip());
  Peer& host = Connect();
  host.client.CreateRoom(2, {{"CFG0", "Bess"}, {"CFG1", config}}, {"CFG0", "CFG1"});
  ASSERT_TRUE(Settle([&] { return host.client.CurrentRoom(); }));
  OpenMenu();
  const auto isOffered = [&] {
    menu->OnJoinSessionFromStartScreen();
    Settle([&] { return menu->currUIState == UIState::manualSessionsListScreen; });
    // Ends as soon as the room shows, otherwise gives up after a short wait; a false result
    // therefore means that it did not appear in that time.
    return Settle([&] { return Shows("Room1"); }, 1);
  };
  Player::AddNetBannedPlayerID(bessId, "Bess");
  EXPECT_TRUE(isOffered()) << "the list does not tell whose account it is";
  Pick(host.client.CurrentRoom()->name, config);
  // The account behind the room is learnt only by going in, so the ban takes effect there: he is
  // led out before a game object exists.
  ASSERT_TRUE(Settle([&] { return menu->currUIState == UIState::failedInfo; }));
  EXPECT_TRUE(Says(*menu->infoScreen->infoText, Trl::Get("tNetErrorHostIsBanned")));
  EXPECT_FALSE(MultiplayerGame::instance);

  // The first pass still has the ban, and the menu now remembers whose room it was, so it stays
  // hidden. The second lifts the ban and expects it back.
  for (const bool lifted : {false, true}) {
    if (lifted) Player::ClearNetBannedPlayersIDs(false);
    menu->OnBackFromInfoScreen();
    // The old networking must be gone before the list is opened again.
    ASSERT_TRUE(Settle([] { return !TMGNet::instance; }));
    EXPECT_EQ(isOffered(), lifted);
  }
}

TEST_F(MenuTest, WhoeverIsDismissedFromHisClanOnTheWayIntoARoomComesIn) {
  Peer& host = Host(2);
  OpenMenu();
  CloudSave_UserSession::logged_clan_id = 5;
  Pick(host.client.CurrentRoom()->name, fmt::format("{},0,2,0", OwnShip()));
  // No frame runs between the choice and this line, so the clan changes while he is still on his
  // way in.
  CloudSave_UserSession::logged_clan_id = 0;
  EXPECT_TRUE(Settle([&] { return menu->currSessionState == State::joinedSession; }));
}

TEST_F(MenuTest, ADelayedActionIsDroppedWithTheNetworking) {
  OpenMenu();
  menu->CreateNetworking();
  int runs = 0;
  menu->ExecuteDelayedActionAfterDisconnected(0.1f, [&] { ++runs; });
  RunSeconds(0.3f);
  // The first action had 0.3 seconds for its delay of 0.1 and ran. This one loses the networking
  // before its time comes, so the count stays at 1.
  menu->ExecuteDelayedActionAfterDisconnected(0.1f, [&] { ++runs; });
  TMGNet::instance->Destroy();
  RunSeconds(0.3f);
  EXPECT_EQ(runs, 1);
}

TEST_F(MenuTest, InvitationsAreAskedOneAtATime) {
  for (const std::string tag : {"RUM", "TAR"}) {
    const TestAccount leader{tag + "@example.org"};
    leader.Register();
    leader.Post("Multi_ChangePlayerName", {{"PlayerName", "Jack" + tag}});
    leader.Post("Multi_CreateClan", {{"Tag", tag}, {"Name", "The " + tag}, {"PublicWWW", ""}, {"PrivateWWW", ""}});
    leader.Post("Multi_SendInviteToClan", {{"InviteAccount", anne.email}});
  }
  OpenMenu();
  const std::string first = Trl::GetFormat("tNetInviteToClanReceivedMessage", "[RUM]", "JackRUM");
  ASSERT_TRUE(AwaitMessage(first));
  // A few frames give the second invitation the chance to replace the first, which it must not do.
  RunFrames(5);
  EXPECT_TRUE(Says(*menu->messageBoxText, first));
  menu->OnMessageBoxCancel();
  // The box shows while the refusal is on its way and has to be gone when the next question
  // appears.
  EXPECT_TRUE(menu->infoBoxScreen->IsActive());

  ASSERT_TRUE(AwaitMessage(Trl::GetFormat("tNetInviteToClanReceivedMessage", "[TAR]", "JackTAR")));
  EXPECT_FALSE(menu->infoBoxScreen->IsActive());
  menu->OnMessageBoxOK();
  ASSERT_TRUE(AwaitMessage(Trl::Get("tNetWWWRequestResultGenericOK")));
  // Accepting the second invitation must also update the session, not just the message on the
  // screen.
  EXPECT_EQ(CloudSave_UserSession::logged_clan_tag, "TAR");
}

}  // namespace
