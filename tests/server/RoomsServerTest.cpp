/*
 * Tests the relay for multiplayer rooms and the chat beside it over real local connections. Each
 * Sailor owns a client and writes its callbacks into one string, and Hears drives all clients
 * until an expected piece of news turns up there, then cuts the string behind it, so the order of
 * events can be checked. Where a proper client would not misbehave enough, tests speak to the
 * relay through a bare ENet host or to the chat through plain sockets.
 */
#include <enet/enet.h>

#include "engine/services/Settings.h"
#include "engine/services/TcpSocket.h"
#include "engine/services/rooms/RoomsClient.h"
#include "support/ServerTest.h"

namespace {

/// A client that writes down what it hears.
struct Sailor final : RoomsListener {
  Sailor() { client.AddListener(this); }

  void OnConnectedToMaster() override { Note("connected"); }
  void OnDisconnected(DisconnectCause cause) override { Note(EnumName(cause)); }
  void OnJoinedRoom() override { Note(fmt::format("joined as {}", client.LocalPlayer()->number)); }
  void OnCreateRoomFailed(RoomRefusal, const std::string& message) override { Note(message); }
  void OnJoinRoomFailed(RoomRefusal, const std::string& message) override { Note(message); }
  void OnPlayerLeftRoom(const std::shared_ptr<RoomPlayer>& player) override {
    Note(fmt::format("{} left", player->number));
  }
  void OnMasterClientSwitched(const std::shared_ptr<RoomPlayer>& player) override {
    Note(fmt::format("master {}", player->number));
  }

  void OnEvent(uint8_t code, int sender, std::span<const uint8_t> payload) override {
    Note(fmt::format("event {} from {} of {}", code, sender, payload.size()));
  }

  void OnRoomListUpdate(const std::vector<RoomInfo>& changed) override {
    for (const RoomInfo& room : changed) listed[room.name] = room;
    Note("list");
  }

  // The semicolon parts the news, so a test can ask for several items in a row and thereby for
  // nothing in between.
  void Note(const std::string& news) { heard += news + ";"; }

  RoomsClient client;
  std::string heard;
  std::map<std::string, RoomInfo> listed;
};

class RoomsServerTest : public ServerTest {
protected:
  // Being static lets it serve as the default argument of Connect, which an ordinary member could
  // not. Several sailors may be connected with this one account.
  static inline const TestAccount hand{"hand@example.org"};

  RoomsServerTest() { hand.Register(); }

  // Waits until the attempt has ended as expected, be it in success or refusal. The reference
  // stays good while more sailors are added, because the vector holds pointers and not the sailors
  // themselves.
  Sailor& Connect(const TestAccount& account = hand, const std::string& version = "1",
                  const std::string& outcome = "connected") {
    Sailor& sailor = *sailors.emplace_back(std::make_unique<Sailor>());
    sailor.client.SetLocalProperties({{"ClanTag", "RUM"}});
    sailor.client.Connect({.applicationId = "game",
                           .version = version,
                           .nickname = "Anne",
                           .ticketUrl = server.Url() + "/Game/Server.php",
                           .ticketForm = account.Form("Rooms_GetTicket")});
    Hears(sailor, outcome);
    return sailor;
  }

  // Updates all the sailors before each look at the condition, since one client often waits for
  // what another has yet to send or receive.
  bool Settle(const std::function<bool()>& condition) {
    return Await([&] {
      for (const auto& sailor : sailors) sailor->client.Update();
      return condition();
    });
  }

  /// Waits for the news, and forgets it and all before it.
  void Hears(Sailor& sailor, const std::string& news) {
    // The assertion leaves only this function, so after a miss the test goes on and the news heard
    // so far is kept.
    ASSERT_TRUE(Settle([&] { return Str::Contains(sailor.heard, news); })) << news << " not in " << sailor.heard;
    sailor.heard.erase(0, sailor.heard.find(news) + news.size());
  }

  /// Sends raw messages to the relay, and returns the first answer: a notice, or the reason for a dismissal.
  std::variant<RoomsWire::Notice, RoomsWire::Farewell> RawAnswer(const std::string& bytes) {
    const std::unique_ptr<ENetHost, void (*)(ENetHost*)> host(enet_host_create(nullptr, 1, 1, 0, 0), enet_host_destroy);
    ENetAddress address{.port = uint16_t(server.RoomsPort())};
    enet_address_set_host_ip(&address, "127.0.0.1");
    ENetPeer* peer = enet_host_connect(host.get(), &address, 1, RoomsWire::kProtocol);
    for (ENetEvent event; enet_host_service(host.get(), &event, 10'000) > 0;) {
      if (event.type == ENET_EVENT_TYPE_DISCONNECT) return RoomsWire::Farewell(event.data);
      if (event.type == ENET_EVENT_TYPE_CONNECT) {
        enet_peer_send(peer, 0, enet_packet_create(bytes.data(), bytes.size(), ENET_PACKET_FLAG_RELIABLE));
        continue;
      }
      // The answer is copied before the packet that holds it is destroyed.
      const std::string answer(event.packet->data, event.packet->data + event.packet->dataLength);
      enet_packet_destroy(event.packet);
      return RoomsWire::DecodeNotice(answer).value();
    }
    return RoomsWire::Farewell::silence;
  }

  std::vector<std::unique_ptr<Sailor>> sailors;
};

TEST_F(RoomsServerTest, TheLobbyListsRoomsOfItsOwnVersion) {
  // The outcast differs only in its version, and that is enough to keep it apart: it is not
  // counted among the two players, and the cove does not exist for it.
  Sailor &host = Connect(), &guest = Connect(), &outcast = Connect(hand, "1_LOW");
  EXPECT_TRUE(RoomsClient::BestRegionSummary().starts_with("main;"));
  guest.client.JoinLobby();
  host.client.CreateRoom(2, {{"CFG0", "Anne"}, {"CFG3", "secret"}}, {"CFG0"}, "cove");
  ASSERT_TRUE(Settle([&] { return guest.listed.contains("cove"); }));
  // The room has two properties, but only CFG0 was named for the lobby, so the secret in CFG3 must
  // not be in the list.
  EXPECT_EQ(guest.listed["cove"].properties, (RoomProperties{{"CFG0", "Anne"}}));
  EXPECT_EQ(guest.client.CountOfPlayers(), 2);
  EXPECT_EQ(guest.client.CountOfRooms(), 1);

  outcast.client.JoinRoom("cove");
  Hears(outcast, "does not exist");
  guest.client.CreateRoom(2, {}, {}, "cove");
  Hears(guest, "name exists");
  // A room that is shut leaves the list, yet someone who still knows its name is told that it is
  // closed and not that it is missing.
  host.client.SetRoomAccess(false, false);
  ASSERT_TRUE(Settle([&] { return guest.listed["cove"].removed; }));
  guest.client.JoinRoom("cove");
  Hears(guest, "closed");
}

TEST_F(RoomsServerTest, EventsKeepTheirOrderThroughAChangeOfMaster) {
  const TestAccount anne{"anne@example.org"};
  const int id = anne.Register();
  Sailor &first = Connect(anne), &second = Connect(), &third = Connect();
  first.client.CreateRoom(2, {}, {}, "cove");
  Hears(first, "joined as 1");
  second.client.JoinRoom("cove");
  Hears(second, "joined as 2");
  EXPECT_EQ(second.client.MasterPlayer()->userId, std::to_string(id));
  EXPECT_EQ(second.client.MasterPlayer()->properties.at("ClanTag"), "RUM");
  // Only the master may change the room, and player 2 is not the master yet.
  EXPECT_FALSE(second.client.SetRoomProperties({{"CFG0", "mutiny"}}));
  third.client.JoinRoom("cove");
  Hears(third, "full");

  // The sender is among the receivers and so hears its own event. At 5000 bytes it is too big for
  // one ENet packet on the wire, and the small event sent right after it must not overtake it.
  first.client.RaiseEvent(7, std::vector<uint8_t>(5000), {1, 2});
  Hears(first, "event 7 from 1 of 5000");
  first.client.RaiseEvent(8, {}, {2});
  first.client.Disconnect();
  // One unbroken piece of news: both events arrive although the sender left at once, and the new
  // master is named before the old one's departure.
  Hears(second, "event 7 from 1 of 5000;event 8 from 1 of 0;master 2;1 left");
  Hears(first, "ByClient");
  third.client.JoinRoom("cove");
  // The seat is free again, but the number 1 is not given out a second time.
  Hears(third, "joined as 3");
}

TEST_F(RoomsServerTest, AnExpelledPlayerIsToldWhyAndDoesNotComeBack) {
  const TestAccount jack{"jack@example.org"};
  jack.Register();
  Sailor &host = Connect(), &pest = Connect(jack), &friendly = Connect();
  host.client.CreateRoom(3, {}, {}, "cove");
  Hears(host, "joined as 1");
  for (Sailor* guest : {&pest, &friendly}) {
    guest->client.JoinRoom("cove");
    Hears(*guest, "joined as");
  }
  // An ordinary player cannot expel anyone; Jack is number 2 and the friendly one number 3.
  EXPECT_FALSE(pest.client.ExpelPlayer(3));
  // Sent right before the expulsion, the event must still reach the pest ahead of the
  // disconnection, or he would not learn the reason.
  host.client.RaiseEvent(38, {}, {2});
  host.client.ExpelPlayer(2);
  Hears(pest, "event 38 from 1 of 0;ByServer");
  Hears(friendly, "2 left");

  Sailor& again = Connect(jack);
  // There is a free seat, as two of three are taken, so he is turned away for who he is. A new
  // connection does not help him.
  again.client.JoinRoom("cove");
  Hears(again, "closed");
}

TEST_F(RoomsServerTest, RefusesStrangersWrongPasswordsBansAndTooManyPlayers) {
  const TestAccount anne{"anne@example.org"};
  Connect({}, "1", "InvalidAuthentication");
  anne.Register();
  // The account exists by now, so it is the password alone that fails.
  Connect({anne.email, "guess"}, "1", "InvalidAuthentication");
  server.Run({"ban", anne.email, "cheating"});
  Connect(anne, "1", "InvalidAuthentication");
  server.Kill();
  Connect(hand, "1", "CannotConnect");
  // Accounts outlast the restart, so the same hand fills the single place and is then refused a
  // second one.
  server.Start({"--max-players", "1"});
  Connect();
  Connect(hand, "1", "MaxCcuReached");
}

TEST_F(RoomsServerTest, GarbageAndStolenTicketsCloseOnlyTheirOwnConnection) {
  using RoomsWire::Farewell;
  Sailor& honest = Connect();
  const std::string ticket = Str::Words(hand.Post("Rooms_GetTicket"), "<>").at(1);
  const auto hello = [](const std::string& shown) {
    return RoomsWire::EncodeRequest(RoomsWire::Hello{.ticket = shown});
  };
  // Hand is the first account. Changing a number inside the ticket must spoil it, and this comes
  // before the ticket's one proper use.
  EXPECT_EQ(std::get<Farewell>(RawAnswer(hello(Str::Replace(ticket, ".1.", ".2.")))), Farewell::badTicket);
  // Index 0 is a notice, so the ticket was accepted. Shown again, it is worth nothing.
  EXPECT_EQ(RawAnswer(hello(ticket)).index(), 0u);
  EXPECT_EQ(std::get<Farewell>(RawAnswer(hello(ticket))), Farewell::badTicket);
  // The second string needs its length, for it begins with a zero byte. The third is a proper
  // greeting with one byte too many; its ticket is used up, so the expected answer shows that the
  // form is judged before the ticket. The last asks for the lobby without a greeting.
  for (const std::string& garbage : {std::string("\xFF"), std::string("\0\xFF\xFF\xFF\x7F", 5), hello(ticket) + "x",
                                     RoomsWire::EncodeRequest(RoomsWire::JoinLobby())}) {
    EXPECT_EQ(std::get<Farewell>(RawAnswer(garbage)), Farewell::brokeTheRules);
  }
  honest.client.JoinLobby();
  Hears(honest, "list");
}

TEST_F(RoomsServerTest, ALongListArrivesButMayNotBeAskedForOverAndOver) {
  const std::string essay(4000, 'x');
  // Enough rooms that their properties together exceed what a single request may hold: with a
  // limit of 10000 bytes it would be 10000 / 4000 + 1 = 3 rooms and 12000 bytes. The limit must
  // not apply to the list the server sends.
  const size_t roomCount = RoomsWire::kMaxRequestBytes / essay.size() + 1;
  for (size_t i = 0; i < roomCount; ++i) {
    Sailor& host = Connect();
    host.client.CreateRoom(2, {{"CFG0", essay}}, {"CFG0"});
    Hears(host, "joined");
  }
  Sailor& pest = Connect();
  pest.client.JoinLobby();
  Hears(pest, "list");
  EXPECT_EQ(pest.listed.size(), roomCount);
  // A thousand names for the lobby are refused, but the connection survives; a hundred requests
  // for the list end it.
  pest.client.CreateRoom(2, {}, std::vector<std::string>(1000));
  Hears(pest, "not allowed");
  for (int i = 0; i < 100; ++i) pest.client.JoinLobby();
  Hears(pest, "ByServer");
}

TEST_F(RoomsServerTest, OneWhoTakesNothingInIsDismissedBeforeItCostsMuchThoughNotForWhatOnePestSends) {
  Sailor& host = Connect();
  host.client.CreateRoom(6, {}, {}, "cove");
  Hears(host, "joined as 1");
  for (int i = 0; i < 4; ++i) {
    Sailor& guest = Connect();
    guest.client.JoinRoom("cove");
    Hears(guest, "joined as");
  }

  // A bare host is used because the test decides when it reads. Once it is no longer served, it
  // takes nothing in and acknowledges nothing.
  const std::unique_ptr<ENetHost, void (*)(ENetHost*)> sleeper(enet_host_create(nullptr, 1, 1, 0, 0),
                                                               enet_host_destroy);
  ENetAddress address{.port = uint16_t(server.RoomsPort())};
  enet_address_set_host_ip(&address, "127.0.0.1");
  ENetPeer* peer = enet_host_connect(sleeper.get(), &address, 1, RoomsWire::kProtocol);
  const auto serve = [&](int milliseconds) {
    ENetEvent event;
    const bool got = enet_host_service(sleeper.get(), &event, milliseconds) > 0;
    if (got && event.type == ENET_EVENT_TYPE_RECEIVE) enet_packet_destroy(event.packet);
    return got;
  };
  const std::string ticket = Str::Words(hand.Post("Rooms_GetTicket"), "<>").at(1);
  for (const RoomsWire::Request& request :
       {RoomsWire::Request(RoomsWire::Hello{"game", "1", ticket, "Mary", {}}), {RoomsWire::Join{"cove"}}}) {
    const std::string bytes = RoomsWire::EncodeRequest(request);
    // The first wait is for the connection, before the greeting; the second for the answer to the
    // greeting, before the request to join.
    ASSERT_TRUE(serve(10'000));
    enet_peer_send(peer, 0, enet_packet_create(bytes.data(), bytes.size(), ENET_PACKET_FLAG_RELIABLE));
  }
  ASSERT_TRUE(Settle([&] {
    serve(1);
    return host.client.Players().size() == 6;
  }));

  // Sends 450 * 500 = 225000 bytes to number 6, which is the sleeper, as it joined last.
  const auto shout = [](Sailor& pest) {
    for (int i = 0; i < 450; ++i) pest.client.RaiseEvent(7, std::vector<uint8_t>(500), {6});
  };
  shout(host);
  const auto start = std::chrono::steady_clock::now();
  // The condition only lets two seconds pass while the clients keep running. One player's flood
  // must not get the sleeper dismissed in that time.
  Settle([&] { return std::chrono::steady_clock::now() - start > std::chrono::seconds(2); });
  EXPECT_EQ(host.client.Players().size(), 6u);
  // The four guests join in, which brings it to 5 * 225000 = 1125000 bytes.
  for (size_t i = 1; i < sailors.size(); ++i) shout(*sailors[i]);
  Hears(host, "6 left");
  // Half the timeout is the bound, so the dismissal must come from the backlog and not from the
  // connection's ordinary expiry.
  EXPECT_LT(std::chrono::steady_clock::now() - start, std::chrono::milliseconds(RoomsWire::kTimeoutMilliseconds / 2));
}

TEST_F(RoomsServerTest, ChatSignsLinesCountsListenersAndDropsGarbage) {
  TcpSocket anne, lurker, vandal;
  std::string heard;
  // Adds what has come in to all that was heard before and compares only the end, so earlier
  // counts do not disturb.
  const auto hears = [&](const std::string& frames) {
    return Await([&] { return (heard += lurker.Read().value()).ends_with(frames); });
  };
  ASSERT_TRUE(lurker.Connect("127.0.0.1", server.ChatPort()) && anne.Connect("127.0.0.1", server.ChatPort()));
  EXPECT_TRUE(hears("   6:CNT=2"));
  // A frame is a length in four characters and then that many characters: ":7:Anne:a:b" has 11.
  // The second frame announces 2 but brings only the "h", so nothing may be passed on until the
  // "i" arrives.
  anne.Write("  11:7:Anne:a:b   2h");
  EXPECT_TRUE(hears("  11:7:Anne:a:b"));
  anne.Write("i");
  // The line came without a head, and the chat puts Anne's in front: ":7:Anne:" and "hi" make 10.
  EXPECT_TRUE(hears("  10:7:Anne:hi"));

  vandal.Connect("127.0.0.1", server.ChatPort());
  // The first four characters are no length, so the vandal is dropped and the count goes from 3
  // back to 2.
  vandal.Write("GET / HTTP/1.1");
  EXPECT_TRUE(hears("   6:CNT=3   6:CNT=2"));
  anne.Write(" 512" + std::string(512, 'x'));
  // The signed line may not exceed 512 either: the head takes 8 characters, so 504 of the 512
  // remain.
  EXPECT_TRUE(hears(" 512:7:Anne:" + std::string(504, 'x')));
}

}  // namespace
