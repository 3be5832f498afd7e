#include "server/rooms/Relay.h"

#include <enet/enet.h>
#include <fmt/core.h>

#include <ctime>
#include <utility>

#include "engine/services/rooms/Resending.h"
#include "server/base/Listening.h"
#include "server/base/RateLimit.h"
#include "server/rooms/Rooms.h"
#include "server/rooms/Tickets.h"

namespace {

using Clock = std::chrono::steady_clock;
using RoomsWire::Farewell;

constexpr uint32_t kIdleMilliseconds = 20;
constexpr auto kChoreInterval = std::chrono::milliseconds(250);
constexpr auto kGreetingTime = std::chrono::seconds(5);
/// Whoever has not yet proved that he is there, or is to go, does not keep his place for long.
constexpr uint32_t kShortTimeoutMilliseconds = 2000;
/// Room for those who have yet to show a ticket, or to be told that the server is full.
constexpr int kSparePeers = 64;
constexpr int kSocketBufferBytes = 4 << 20;
/// A player whose messages pile up this high does not take them in, and would cost everybody else the server. One
/// who hears nothing of a match of ten until he times out gets half as many.
constexpr size_t kMaxBacklogBytes = 1 << 20;

/// With what it takes to keep each message, which for a small one is most of it.
size_t Backlog(ENetList& commands) {
  size_t bytes = 0;
  for (ENetListIterator each = enet_list_begin(&commands); each != enet_list_end(&commands);
       each = enet_list_next(each)) {
    bytes += sizeof(ENetOutgoingCommand) + reinterpret_cast<const ENetOutgoingCommand*>(each)->fragmentLength;
  }
  return bytes;
}

}  // namespace

class Relay::Service {
public:
  Service(const Options& options, Tickets& tickets)
      : rooms({.send = [this](const auto& peers, const auto& bytes, bool reliable) { Send(peers, bytes, reliable); },
               .dismiss = [this](Rooms::PeerId peer, Farewell reason) { Dismiss(peer, reason); },
               .redeem = [&tickets](const std::string& ticket) { return tickets.Redeem(ticket, std::time(nullptr)); }},
              options.maxPlayers) {
    enet_initialize();
    ENetAddress address{.port = uint16_t(options.port)};
    const int peerCount = std::min<int>(options.maxPlayers + kSparePeers, ENET_PROTOCOL_MAXIMUM_PEER_ID);
    if (enet_address_set_host(&address, options.host.c_str()) == 0)
      host.reset(enet_host_create(&address, peerCount, 1, 0, 0));
    if (!host) throw CannotListen("UDP", options.host, options.port);
    // One address cannot take all the places.
    host->duplicatePeers = size_t(peerCount / 2);
    host->maximumPacketSize = RoomsWire::kMaxRequestBytes;
    host->maximumWaitingData = 16 * RoomsWire::kMaxRequestBytes;
    enet_socket_set_option(host->socket, ENET_SOCKOPT_RCVBUF, kSocketBufferBytes);
    enet_socket_set_option(host->socket, ENET_SOCKOPT_SNDBUF, kSocketBufferBytes);
  }

  int Port() const { return host->address.port; }

  void Run(const std::stop_token& stop) {
    for (Clock::time_point choresDue; !stop.stop_requested();) {
      // Servicing visits every peer, so all that has arrived is handled in one go.
      ENetEvent event;
      for (int got = enet_host_service(host.get(), &event, kIdleMilliseconds); got > 0;
           got = enet_host_check_events(host.get(), &event)) {
        Handle(event);
      }
      if (Clock::now() < choresDue) continue;
      choresDue = Clock::now() + kChoreInterval;
      DismissTheSilent();
      DismissTheSlow();
      for (const auto& [id, visitor] : visitors) ResendSoon(*host, host->peers[id]);
      rooms.UpdateLobbies();
    }
    for (const auto& [id, visitor] : visitors)
      enet_peer_disconnect_now(&host->peers[id], uint32_t(Farewell::shuttingDown));
  }

private:
  /// A player in a match sends about 15 messages a second, and after an outage all that it held back. Whatever he may
  /// send at once must leave room in the backlog of a friend whose own line is slow.
  struct Visitor {
    Clock::time_point arrived = Clock::now();
    RateLimit messages{200, 1000};
    RateLimit bytes{64 << 10, 256 << 10};
    /// One byte asks for the whole list of rooms.
    RateLimit roomLists{2, 30};
  };

  void Handle(const ENetEvent& event) {
    const auto id = Rooms::PeerId(event.peer - host->peers);
    if (event.type == ENET_EVENT_TYPE_RECEIVE) {
      Receive(id, {reinterpret_cast<const char*>(event.packet->data), event.packet->dataLength});
      enet_packet_destroy(event.packet);
    } else if (event.type == ENET_EVENT_TYPE_CONNECT) {
      visitors[id] = {};
      enet_peer_timeout(event.peer, 0, RoomsWire::kTimeoutMilliseconds, RoomsWire::kTimeoutMilliseconds);
      if (event.data != RoomsWire::kProtocol) Dismiss(id, Farewell::wrongProtocol);
    } else {
      visitors.erase(id);
    }
    if (!visitors.contains(id)) rooms.Disconnected(id);
  }

  void Receive(Rooms::PeerId id, std::string_view bytes) {
    const auto visitor = visitors.find(id);
    if (visitor == visitors.end()) return;
    Visitor& sender = visitor->second;
    const bool affordable = sender.messages.Spend() && sender.bytes.Spend(double(bytes.size()));
    const std::optional<RoomsWire::Request> request = affordable ? RoomsWire::DecodeRequest(bytes) : std::nullopt;
    if (!request || (std::holds_alternative<RoomsWire::JoinLobby>(*request) && !sender.roomLists.Spend())) {
      return Dismiss(id, Farewell::brokeTheRules);
    }
    rooms.Receive(id, *request);
  }

  void Send(const std::vector<Rooms::PeerId>& peers, const std::string& bytes, bool reliable) {
    ENetPacket* packet = enet_packet_create(bytes.data(), bytes.size(), reliable ? ENET_PACKET_FLAG_RELIABLE : 0);
    // ENet has one size limit for both directions. It keeps a stranger from reserving memory with a first fragment,
    // but a list of rooms may be longer than any request.
    const size_t incomingLimit = std::exchange(host->maximumPacketSize, bytes.size());
    for (Rooms::PeerId id : peers) enet_peer_send(&host->peers[id], 0, packet);
    host->maximumPacketSize = incomingLimit;
    if (packet->referenceCount == 0) enet_packet_destroy(packet);
  }

  void Dismiss(Rooms::PeerId id, Farewell reason) {
    Hurry(host->peers[id]);
    // The host's last word to an expelled player tells him why.
    const auto disconnect = reason == Farewell::expelled ? enet_peer_disconnect_later : enet_peer_disconnect;
    disconnect(&host->peers[id], uint32_t(reason));
    visitors.erase(id);
  }

  static void Hurry(ENetPeer& peer) {
    enet_peer_timeout(&peer, 0, kShortTimeoutMilliseconds, kShortTimeoutMilliseconds);
  }

  void DismissTheSilent() {
    for (size_t id = 0; id < host->peerCount; ++id) {
      if (host->peers[id].state == ENET_PEER_STATE_ACKNOWLEDGING_CONNECT) Hurry(host->peers[id]);
    }
    std::vector<Rooms::PeerId> silent;
    for (const auto& [id, visitor] : visitors) {
      if (!rooms.Knows(id) && Clock::now() - visitor.arrived > kGreetingTime) silent.push_back(id);
    }
    for (Rooms::PeerId id : silent) Dismiss(id, Farewell::badTicket);
  }

  void DismissTheSlow() {
    std::vector<Rooms::PeerId> slow;
    for (const auto& [id, visitor] : visitors) {
      ENetPeer& peer = host->peers[id];
      if (Backlog(peer.outgoingCommands) + Backlog(peer.sentReliableCommands) > kMaxBacklogBytes) slow.push_back(id);
    }
    for (Rooms::PeerId id : slow) {
      Dismiss(id, Farewell::silence);
      rooms.Disconnected(id);
    }
  }

  std::unique_ptr<ENetHost, void (*)(ENetHost*)> host{nullptr, enet_host_destroy};
  std::unordered_map<Rooms::PeerId, Visitor> visitors;
  Rooms rooms;
};

Relay::Relay(const Options& options, Tickets& tickets)
    : service(std::make_unique<Service>(options, tickets)),
      thread([this](std::stop_token stop) { service->Run(stop); }) {}

Relay::~Relay() = default;

int Relay::Port() const { return service->Port(); }
