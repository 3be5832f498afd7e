/*
 * Runs the room networking against a real server, with the game's player on one end and the peers
 * of NetTest on the other. The fixture subscribes to the TMGNet events and passes success and
 * failure callbacks, which append short texts to one string. Hear waits for that string, compares
 * it whole and empties it, so the order of events is checked along with their content. Create or
 * Join has to come before Send, which uses the session they return. The chat tests collect their
 * news in the same string.
 */
#include <utility>

#include "NetTest.h"
#include "engine/scene/Hooks.h"
#include "engine/services/Prefs.h"
#include "engine/services/TcpSocket.h"
#include "match/MultiplayerGame.h"
#include "net/rooms/NetSession.h"
#include "net/rooms/NetSessionInfo.h"
#include "net/rooms/TMGNet.h"
#include "net/session/MultiplayerConfig.h"

namespace {

// Also the event code under which a peer records the packet.
constexpr uint8_t kPacket = 9;

class RoomsTest : public NetTest {
protected:
  RoomsTest() {
    TMGNet::CreateInstance(true);
    net = TMGNet::instance;
    net->receivePacket.Add(net, [this](NetSession&, int sender, uint8_t type, NetBytes payload) {
      // Reads the payload as a single int, the form in which Send writes it.
      heard += fmt::format("packet {} from {}: {};", type, sender, NetByteStream(payload).Read<int>());
    });
    net->playerJoined.Add(net, [this](NetSession&, int number) { heard += fmt::format("joined {};", number); });
    net->hostMigrated.Add(net, [this](NetSession&, int number) { heard += fmt::format("host {};", number); });
    net->playerDisconnected.Add(
        net, [this](NetSession&, int number, SessionDestroyCause) { heard += fmt::format("left {};", number); });
    net->destroyedSession.Add(net, [this](NetSession&, SessionDestroyCause why, int) { heard += EnumName(why) + ";"; });
    net->destroyedNetworking.Add(net, [this] { heard += "ended;"; });
  }

  void Create() {
    NetSessionInfo info;
    info.customParams = {"Anne", "304,1,2,0", "1", "17;42"};
    session = net->CreateSession(info, onSuccess, onFailure);
  }

  void Join(const Peer& host) {
    session = net->JoinSession(false, host.client.CurrentRoom()->name, onSuccess, onFailure);
  }

  /// Waits for exactly this news.
  void Hear(const std::string& news) {
    // Waits for the length, not for equality, so a wrong text that is long enough fails in the
    // comparison, with both texts shown, and not by a timeout.
    Settle([&] { return heard.size() >= news.size(); });
    EXPECT_EQ(std::exchange(heard, ""), news);
  }

  void Send(const NetSession::Targets& targets, int value) {
    NetByteStream stream;
    stream.Write(value);
    session->SendR(targets, kPacket, stream);
  }

  Ref<TMGNet> net;
  std::shared_ptr<NetSession> session;
  std::string heard;
  TMGNet::OnSuccess onSuccess = [this](bool) { heard += "in;"; };
  TMGNet::OnFailure onFailure = [this](bool, NetError error, const std::string& message) {
    heard += EnumName(error) + message + ";";
  };
};

TEST_F(RoomsTest, AGuestFindsTheRoomAndTradesPacketsWithTheHost) {
  // Set before the room is created; the guest later reads it from the master player's ClanTag
  // property.
  CloudSave_UserSession::logged_clan_tag = "TAR";
  Create();
  Hear("in;");
  const TestAccount jack{"jack@example.org"};
  const uint32_t jackId = jack.Register();
  Peer& guest = Connect(jack);
  guest.client.JoinLobby();
  ASSERT_TRUE(Settle([&] { return !guest.listed.empty(); }));
  const RoomInfo room = guest.listed.begin()->second;
  EXPECT_EQ(room.maxPlayers, 2);
  // The session was created with four custom parameters, but the listing shows just the first two,
  // as CFG0 and CFG1.
  EXPECT_EQ(room.properties, (RoomProperties{{"CFG0", "Anne"}, {"CFG1", "304,1,2,0"}}));

  guest.client.JoinRoom(room.name);
  Hear("joined 2;");
  EXPECT_EQ(session->GetPlayersAccountsUIDs(), (std::vector{CloudSave_UserSession::logged_account_id, jackId}));
  EXPECT_EQ(session->GetPlayerByID(2)->GetPlayerClanId(), 7u);
  EXPECT_TRUE(session->RegisterSessionChannel(1, NetworkChannelType::Unreliable, 0));
  EXPECT_FALSE(session->RegisterSessionChannel(1, NetworkChannelType::Unreliable, 0));

  // The host is player 1 and also the server, so it hears the packets for All and Server but not
  // the one for Clients.
  Send(SendTarget::Clients, 5);
  Send(SendTarget::All, 6);
  Send(SendTarget::Server, 7);
  Hear("packet 9 from 1: 6;packet 9 from 1: 7;");
  ASSERT_TRUE(Settle([&] { return guest.events.contains(TMGNet::eMsg_PingRTT); }));
  // The peer keeps the latest payload per code, so the 6 sent to All has replaced the 5 sent to
  // Clients. The 7 went to the server alone. An int travels as four bytes, lowest first.
  EXPECT_EQ(guest.events[kPacket], (std::vector<uint8_t>{6, 0, 0, 0}));
  EXPECT_EQ(guest.client.MasterPlayer()->properties["ClanTag"], "TAR");

  // Lowest byte first, this is 0xE8 + 3 * 256 = 232 + 768 = 1000. The same bytes serve as a ping
  // event, which must raise the round trip of player 2 to at least 1000 without being heard as a
  // packet, and as an ordinary packet.
  const std::vector<uint8_t> thousand{0xE8, 3, 0, 0};
  guest.client.RaiseEvent(TMGNet::eMsg_PingRTT, thousand, {1});
  guest.client.RaiseEvent(kPacket, thousand, {1});
  Hear("packet 9 from 2: 1000;");
  EXPECT_GE(session->GetPlayerRTTByID(2), 1000);
}

TEST_F(RoomsTest, TheGuestTakesOverWhenTheHostLeaves) {
  Peer& host = Host(2);
  Join(host);
  Hear("in;");
  EXPECT_TRUE(session->IsClient());
  host.client.Disconnect();
  // The local player, number 2, becomes host before the loss of player 1 is reported, and that
  // loss is expected twice.
  Hear("host 2;left 1;left 1;");
  EXPECT_TRUE(session->IsServer());
  EXPECT_EQ(session->GetServerPlayer(), session->GetLocalPlayer());
  EXPECT_TRUE(session->IsPlayerRemoved(1));
}

TEST_F(RoomsTest, EachFailureIsToldOnceByItsName) {
  // A room for one is already filled by its host.
  Join(Host(1));
  Hear("FailedJoinRoomFull#32765 The room is full;");
  net->JoinSession(false, "nowhere", onSuccess, onFailure);
  Hear("FailedJoinRoomNotExist#32758 The room does not exist;");
  // Dropping the connection before the server is killed forces the lobby call to connect anew,
  // which then fails.
  net->DisconnectFromServer();
  server.Kill();
  net->JoinToSearchLobby(false, onSuccess, onFailure);
  Hear("FailedJoinSearchLobby#CannotConnect;");
  // A few more frames would bring out a failure reported a second time.
  RunFrames(5);
  EXPECT_EQ(heard, "");
}

TEST_F(RoomsTest, AMatchGoesOnAloneWhenTheConnectionIsLost) {
  Join(Host(2));
  Hear("in;");
  Object* holder = Object::Create("Match");
  holder->SetActive(false);
  MultiplayerGame& match = *(MultiplayerGame::instance = holder->Add<MultiplayerGame>());
  // The numbers agree with the session: the host is player 1 and the local guest is player 2.
  match.gameStarted = true;
  match.localPlayerNum = 2;
  for (const int number : {1, 2})
    match.players.push_back(std::make_shared<MultiplayerPlayer>(MultiplayerPlayer{number}));

  Send(SendTarget::All, 2);
  Hear("packet 9 from 2: 2;");
  server.Kill();
  // Sent after the server is gone but before the session has reported the loss. The packet must
  // still be heard, and only after player 2 has become host.
  Send(SendTarget::All, 3);
  RoomsClient::Shared().LimitKeepAlive(0);
  Hear("host 2;left 1;left 1;packet 9 from 2: 3;");
  // Player 1 has left, so this packet makes no news and only the 5 sent to All is heard.
  Send(1, 4);
  Send(SendTarget::All, 5);
  Hear("packet 9 from 2: 5;");
}

TEST_F(RoomsTest, AGracefulEndLeavesTheRoomAndMakesWayForANewStart) {
  Peer& host = Host(2);
  Join(host);
  Hear("in;");
  // Sent directly before the end: the host must still receive it, while the sender's own copy must
  // not show up among the news.
  Send(SendTarget::All, 3);
  net->GracefulDestroy();
  // A new instance is refused while the old one is still winding down, and granted once "ended"
  // has been heard. After that, net has to be fetched again.
  EXPECT_FALSE(TMGNet::CreateInstance(true));
  Hear("GracefulDestroyCalled;ended;");
  EXPECT_TRUE(Settle([&] { return host.events.contains(kPacket) && host.client.Players().size() == 1; }));

  ASSERT_TRUE(TMGNet::CreateInstance(true));
  net = TMGNet::instance;
  Join(host);
  Hear("in;");
}

TEST_F(RoomsTest, LeavingDeliversTheLastPacketAndThenDisconnects) {
  Peer& host = Host(2);
  Join(host);
  Hear("in;");
  Send(SendTarget::Others, 3);
  net->LeaveRoomAndDisconnect();
  // A player count of 1 means that only the host is left in the room.
  EXPECT_TRUE(Settle([&] { return !RoomsClient::Shared().IsConnected() && host.client.Players().size() == 1; }));
  EXPECT_TRUE(host.events.contains(kPacket));
}

TEST_F(RoomsTest, ADeserterFindsNoFairPlayersRoom) {
  // The room exists and has a free place, yet a player rated this low gets the same answer as for
  // an unknown name.
  Player::netFairnessRatingVal = -10;
  ASSERT_TRUE(Player::IsLowLevelMultiplayerFairnessRating());
  Join(Host(2));
  Hear("FailedJoinRoomNotExist#32758 The room does not exist;");
}

TEST_F(RoomsTest, ARegionThatIsNoLongerOfferedIsForgotten) {
  Prefs::SetString("MultiFixedServer", "atlantis");
  net->JoinToSearchLobby(true, onSuccess, onFailure);
  Hear("in;");
  // The join succeeds despite the unknown region; the stored choice is deleted and the primary
  // server is the main one.
  EXPECT_FALSE(Prefs::HasKey("MultiFixedServer"));
  EXPECT_EQ(TMGNet::GetPrimaryServer(), "main");
  EXPECT_TRUE(net->IsConnectingSecondaryServer());
}

TEST_F(RoomsTest, SessionsAreFoundByIndex) {
  Create();
  Hear("in;");
  EXPECT_TRUE(net->GetSessionAtIndex(0));
  // Set before the bad lookups, because the test expects their error in the log.
  NetConfig::debugLevel = DebugLevel::Errors;
  EXPECT_FALSE(net->GetSessionAtIndex(1) || net->GetSessionAtIndex(-1));
  EXPECT_TRUE(TakeError("TMGNet.GetSessionAtIndex: invalid index"));
}

TEST(NetSessionInfoTest, ACopyKeepsItsOwnNumber) {
  NetSessionInfo room, copy;
  room.maxPlayersCount = 7;
  room.playersCount = 3;
  room.customParams = {"Anne"};
  copy.Copy(room);
  EXPECT_EQ(copy.maxPlayersCount, 7);
  EXPECT_EQ(copy.playersCount, 3);
  EXPECT_EQ(copy.customParams, room.customParams);
  // Copy takes over the counts and parameters but must leave the target's own localUID alone.
  EXPECT_NE(copy.localUID, room.localUID);
}

TEST_F(RoomsTest, AnActionFromAPauseMarksOnlyItself) {
  Hooks::PauseChanged(true);
  // The flag is read from inside the action, since it is up only for the action that comes from a
  // pause and must be down again afterwards.
  net->RunOnGameThread([&] { heard = net->executingGameActionFromPaused ? "paused" : "running"; });
  Hooks::PauseChanged(false);
  RunFrames(2);
  EXPECT_EQ(heard, "paused");
  EXPECT_FALSE(net->executingGameActionFromPaused);
}

class ChatTest : public RoomsTest {
protected:
  ChatTest() {
    // Comes first, as the chat port is read from the configuration next and at(0) throws on an
    // empty list.
    MultiplayerConfig::SetupTidemarConfig();
    net->ConnectToChatRoom(
        NetConfig::chatRoomPorts.at(0), 42, "Ann", [this](int, int count) { heard += fmt::format("{} here;", count); },
        [this](int, uint32_t id, const std::string& name, const std::string& chat) {
          heard += fmt::format("{} {}: {};", id, name, chat);
        });
  }
};

TEST_F(ChatTest, LinesComeBackWithTheirSpeakerUntilTheServerGoes) {
  net->SendTextToChatRoom("hi");
  // The text contains the same colon and space that the expected news puts after the name, so a
  // line cut at that mark would show.
  net->SendTextToChatRoom("yo: ho");
  Hear("1 here;42 Ann: hi;42 Ann: yo: ho;");

  NetConfig::debugLevel = DebugLevel::Errors;
  server.Kill();
  EXPECT_TRUE(Await([&] { return TakeError("NetChatRoomTask: TcpClient Read exception"); }));
}

TEST_F(ChatTest, DestroyingTheNetworkingEndsTheChat) {
  Hear("1 here;");
  TcpSocket listener;
  ASSERT_TRUE(listener.Connect("127.0.0.1", server.ChatPort()));
  std::string received;
  // Gathers whatever has arrived, as TCP may split or join messages, and tests only the end, so an
  // older count further back does not match.
  const auto counted = [&](const char* count) { return (received += listener.Read().value_or("")).ends_with(count); };
  ASSERT_TRUE(Await([&] { return counted(":CNT=2"); }));
  net->Destroy();
  // Drops the news made up to and including the destruction; nothing may be added while the
  // listener waits to see the count fall from 2 to 1.
  heard.clear();
  EXPECT_TRUE(Await([&] { return counted(":CNT=1"); }));
  EXPECT_EQ(heard, "");
}

}  // namespace
