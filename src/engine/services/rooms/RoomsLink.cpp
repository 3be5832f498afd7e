#include "engine/services/rooms/RoomsLink.h"

#include <enet/enet.h>

#include <algorithm>
#include <utility>

namespace {

using Clock = std::chrono::steady_clock;

constexpr uint32_t kServiceMilliseconds = 2;
constexpr auto kLongestGoodbye = std::chrono::milliseconds(250);

}  // namespace

/// All that belongs to the link's thread.
class RoomsLink::Session {
public:
  explicit Session(RoomsLink& link) : link(link) {}

  /// Returns why the connection ended.
  uint32_t Run(const std::vector<RoomsClient::Address>& relays) {
    host.reset(enet_host_create(nullptr, std::max<size_t>(relays.size(), 1), 1, 0, 0));
    if (!host) return 0;
    for (const RoomsClient::Address& relay : relays) candidates.push_back(Call(relay));
    while (IsWanted()) {
      SendQueued();
      ENetEvent event;
      for (int got = enet_host_service(host.get(), &event, kServiceMilliseconds); got > 0;
           got = enet_host_check_events(host.get(), &event)) {
        if (event.type == ENET_EVENT_TYPE_DISCONNECT && event.peer == peer) return event.data;
        Handle(event);
      }
      if (peer) link.roundTrip = int(peer->roundTripTime);
    }
    if (peer) enet_peer_disconnect_now(peer, 0);
    return 0;
  }

private:
  ENetPeer* Call(const RoomsClient::Address& relay) {
    ENetAddress address{.port = uint16_t(relay.port)};
    if (enet_address_set_host(&address, relay.host.c_str()) != 0) return nullptr;
    ENetPeer* called = enet_host_connect(host.get(), &address, 1, RoomsWire::kProtocol);
    if (called) enet_peer_timeout(called, 0, RoomsWire::kTimeoutMilliseconds, RoomsWire::kTimeoutMilliseconds);
    return called;
  }

  bool IsWanted() {
    if (Clock::now() >= link.deadline.load()) return false;
    if (!peer) return !link.closing && std::ranges::any_of(candidates, [](ENetPeer* each) { return each != nullptr; });
    if (link.abandoned && !giveUpAt) giveUpAt = Clock::now() + kLongestGoodbye;
    return !giveUpAt || Clock::now() < *giveUpAt;
  }

  void SendQueued() {
    if (!peer || saidGoodbye) return;
    // Read first: whatever was sent before the link was closed is then in the queue.
    const bool closing = link.closing;
    const std::scoped_lock lock(link.mutex);
    for (const Outgoing& message : std::exchange(link.outgoing, {})) {
      ENetPacket* packet = enet_packet_create(message.bytes.data(), message.bytes.size(),
                                              message.reliable ? ENET_PACKET_FLAG_RELIABLE : 0);
      if (enet_peer_send(peer, 0, packet) != 0) enet_packet_destroy(packet);
    }
    if (closing) enet_peer_disconnect_later(peer, 0);
    saidGoodbye = closing;
  }

  void Handle(const ENetEvent& event) {
    if (event.type == ENET_EVENT_TYPE_RECEIVE) {
      link.Post(
          {News::Kind::message, 0, std::string(event.packet->data, event.packet->data + event.packet->dataLength)});
      enet_packet_destroy(event.packet);
    } else if (event.type == ENET_EVENT_TYPE_DISCONNECT) {
      std::ranges::replace(candidates, event.peer, nullptr);
    } else if (!peer) {
      peer = event.peer;
      for (ENetPeer* slower : candidates) {
        if (slower && slower != peer) enet_peer_disconnect_now(slower, 0);
      }
      link.Post({News::Kind::linked, uint32_t(std::ranges::find(candidates, peer) - candidates.begin())});
    }
  }

  RoomsLink& link;
  std::unique_ptr<ENetHost, void (*)(ENetHost*)> host{nullptr, enet_host_destroy};
  std::vector<ENetPeer*> candidates;
  ENetPeer* peer = nullptr;
  bool saidGoodbye = false;
  std::optional<Clock::time_point> giveUpAt;
};

RoomsLink::RoomsLink(std::vector<RoomsClient::Address> relays) {
  enet_initialize();
  thread = std::thread([this, relays = std::move(relays)] { Post({News::Kind::ended, Session(*this).Run(relays)}); });
}

RoomsLink::~RoomsLink() {
  closing = true;
  abandoned = true;
  thread.join();
}

void RoomsLink::Send(std::string bytes, bool reliable) {
  const std::scoped_lock lock(mutex);
  outgoing.push_back({std::move(bytes), reliable});
}

void RoomsLink::Post(News item) {
  const std::scoped_lock lock(mutex);
  news.push_back(std::move(item));
}

std::optional<RoomsLink::News> RoomsLink::Next() {
  const std::scoped_lock lock(mutex);
  if (news.empty()) return std::nullopt;
  News next = std::move(news.front());
  news.pop_front();
  return next;
}
