// Requests to the rooms relay from a few peers, in the notation of Notation.h. One that cannot be read ends its
// connection.
#include "server/rooms/Rooms.h"

#include <enet/enet.h>

#include <utility>

#include "fuzz/Notation.h"
#include "fuzz/ServerTarget.h"
#include "server/rooms/Relay.h"
#include "server/rooms/Tickets.h"

namespace {

using namespace RoomsWire;

constexpr int kMaxPlayers = 4;
constexpr uint32_t kPatienceMilliseconds = 10'000;

// Take drives the rules directly and keeps no state between inputs except the tickets, while Play
// sends requests to the relay over loopback.
class RoomsTarget : public ServerTarget {
public:
  /// The rules, without the network.
  bool Take(std::string_view input) override {
    bool anyAdmitted = false;
    // The rules may dismiss a peer in the midst of Receive, so leavers are only noted here and
    // told to Disconnected afterwards.
    std::vector<Rooms::PeerId> leaving;
    Rooms rooms({.send = [&](const auto& peers, const auto& bytes, bool) { CheckNotice(rooms, peers, bytes); },
                 .dismiss = [&](Rooms::PeerId peer, Farewell) { leaving.push_back(peer); },
                 .redeem = [&](const auto& ticket) { return ticket == "good" ? "7" : tickets.Redeem(ticket, 0); }},
                kMaxPlayers);
    for (const NotedMessage& message : NotedMessage::ParseAll(input)) {
      const std::optional<Request> request = DecodeRequest(Bytes(message));
      if (request) {
        Require(DecodeRequest(EncodeRequest(*request)).has_value(), "a request cannot be written again");
        rooms.Receive(message.sender, *request);
      } else {
        leaving.push_back(message.sender);
      }
      // Asked before the leavers go, so a peer who is admitted and dismissed by later steps still
      // counts.
      anyAdmitted = anyAdmitted || rooms.Knows(message.sender);
      // The exchange empties the list first. Whoever is dismissed while others leave joins a fresh
      // list and goes after the next message.
      for (const Rooms::PeerId peer : std::exchange(leaving, {})) rooms.Disconnected(peer);
      rooms.UpdateLobbies();
    }
    return anyAdmitted;
  }

  /// The first sender's requests over UDP, with a real ticket in place of his greeting.
  void Play(std::string_view input) override {
    const std::unique_ptr<ENetHost, void (*)(ENetHost*)> host(enet_host_create(nullptr, 1, 1, 0, 0), enet_host_destroy);
    const ENetAddress address{ENET_HOST_TO_NET_32(INADDR_LOOPBACK), uint16_t(relay.Port())};
    ENetPeer* peer = enet_host_connect(host.get(), &address, 1, kProtocol);
    Await(*host, ENET_EVENT_TYPE_CONNECT);

    const auto send = [peer](const std::string& bytes) {
      enet_peer_send(peer, 0, enet_packet_create(bytes.data(), bytes.size(), ENET_PACKET_FLAG_RELIABLE));
    };
    send(EncodeRequest(Hello{.ticket = tickets.Issue("7", std::time(nullptr))}));
    const std::vector<NotedMessage> messages = NotedMessage::ParseAll(input);
    // Message 0 gives way to the greeting above. With no messages the loop never runs, so
    // messages[0] is not touched.
    for (size_t i = 1; i < messages.size(); ++i) {
      if (messages[i].sender == messages[0].sender) send(Bytes(messages[i]));
    }
    // A second greeting gets him dismissed, if nothing else has.
    send(EncodeRequest(Hello()));
    Await(*host, ENET_EVENT_TYPE_DISCONNECT);
  }

private:
  static std::string Bytes(const NotedMessage& message) { return char(message.type) + message.payload; }

  static void CheckNotice(const Rooms& rooms, const std::vector<Rooms::PeerId>& peers, const std::string& bytes) {
    for (const Rooms::PeerId peer : peers) Require(rooms.Knows(peer), "a notice goes to a peer that has left");
    const std::optional<Notice> notice = DecodeNotice(bytes);
    // Reading and writing a notice again must give the same bytes, which is stricter than the
    // check on requests.
    Require(notice && EncodeNotice(*notice) == bytes, "a client cannot read a notice");
  }

  // Also does the sending, as ENet only queues packets until the host is serviced. The patience
  // applies to each event, not to the whole wait.
  static void Await(ENetHost& host, ENetEventType type) {
    ENetEvent event{};
    while (event.type != type) {
      Require(enet_host_service(&host, &event, kPatienceMilliseconds) > 0, "the relay does not answer");
      if (event.type == ENET_EVENT_TYPE_RECEIVE) enet_packet_destroy(event.packet);
    }
  }

  // Declared before the relay, which is handed it on construction.
  Tickets tickets{server.options.data / "rooms.key"};
  const Relay relay{{}, tickets};
};

const bool kRegistered = FuzzTarget::Add<RoomsTarget>("rooms");

}  // namespace
