/*
 * Serves one ENet connection from a thread of its own. Two queues under one mutex join it to the
 * caller: `Send` fills `outgoing`, which the `Session` hands to ENet, and `Post` fills `news`,
 * which `Next` empties; the flags, the deadline and the round trip are atomics. The ENet host and
 * its peers belong to the session's thread alone, since ENet does no locking of its own. A session
 * calls the relays side by side, keeps the first that answers, and its end is the last news.
 */
#include "engine/services/rooms/RoomsLink.h"

#include <enet/enet.h>

#include <algorithm>
#include <future>
#include <utility>

#include "engine/services/rooms/Resending.h"

namespace {

using Clock = std::chrono::steady_clock;

// Also about the longest that a queued message or a closing goes unnoticed while the network is
// quiet.
constexpr uint32_t kServiceMilliseconds = 2;
constexpr auto kLongestGoodbye = std::chrono::milliseconds(250);

using Lookup = std::future<std::optional<ENetAddress>>;

/// On a thread that nobody waits for, since finding out that a name server is silent takes many seconds.
Lookup LookUp(const RoomsClient::Address& relay) {
  std::promise<std::optional<ENetAddress>> answer;
  Lookup lookup = answer.get_future();
  // The thread may outlive the link, so it owns its promise and a copy of the relay and touches
  // nothing else. An answer that comes too late is simply dropped.
  std::thread([answer = std::move(answer), relay]() mutable {
    ENetAddress address{.port = uint16_t(relay.port)};
    const bool found = enet_address_set_host(&address, relay.host.c_str()) == 0;
    answer.set_value(found ? std::optional(address) : std::nullopt);
  }).detach();
  return lookup;
}

}  // namespace

/// All that belongs to the link's thread.
class RoomsLink::Session {
public:
  explicit Session(RoomsLink& link) : link(link) {}

  /// Returns why the connection ended.
  uint32_t Run(const std::vector<RoomsClient::Address>& relays) {
    // One peer slot for each relay, as all of them may be called at the same time.
    host.reset(enet_host_create(nullptr, std::max<size_t>(relays.size(), 1), 1, 0, 0));
    if (!host) return 0;
    for (const RoomsClient::Address& relay : relays) lookups.push_back(LookUp(relay));
    candidates.resize(relays.size());
    while (IsWanted()) {
      CallThoseFound();
      SendQueued();
      ENetEvent event;
      // Only the first call waits; `enet_host_check_events` then takes what else has already
      // arrived.
      for (int got = enet_host_service(host.get(), &event, kServiceMilliseconds); got > 0;
           got = enet_host_check_events(host.get(), &event)) {
        if (event.type == ENET_EVENT_TYPE_DISCONNECT && event.peer == peer) return event.data;
        Handle(event);
      }
      if (!peer) continue;
      link.roundTrip = int(peer->roundTripTime);
      ResendSoon(*host, *peer);
    }
    if (peer) enet_peer_disconnect_now(peer, 0);
    return 0;
  }

private:
  void CallThoseFound() {
    for (size_t i = 0; i < lookups.size() && !peer; ++i) {
      // `get` leaves a future invalid, so an answer is handled once, and `valid` means that it is
      // still awaited. The zero wait keeps a slow name server from holding up the other relays.
      if (!lookups[i].valid() || lookups[i].wait_for(std::chrono::seconds(0)) != std::future_status::ready) continue;
      const std::optional<ENetAddress> address = lookups[i].get();
      if (!address) continue;
      candidates[i] = enet_host_connect(host.get(), &*address, 1, RoomsWire::kProtocol);
      if (!candidates[i]) continue;
      // With the minimum equal to the maximum, only the time without an answer decides; otherwise
      // ENet could give up earlier because of its retries.
      enet_peer_timeout(candidates[i], 0, RoomsWire::kCallMilliseconds, RoomsWire::kCallMilliseconds);
    }
  }

  bool IsWanted() {
    if (Clock::now() >= link.deadline.load()) return false;
    if (!peer) {
      // Before a relay has answered, a closing ends the session at once. So does running out of
      // hope: no lookup is pending and no call is left.
      return !link.closing && (std::ranges::any_of(lookups, &Lookup::valid) ||
                               std::ranges::any_of(candidates, [](ENetPeer* each) { return each != nullptr; }));
    }
    // Set once, so the limit does not move. After a mere `Close` there is none, and the goodbye
    // takes as long as ENet needs.
    if (link.abandoned && !giveUpAt) giveUpAt = Clock::now() + kLongestGoodbye;
    return !giveUpAt || Clock::now() < *giveUpAt;
  }

  void SendQueued() {
    // Messages sent before a relay has answered wait in `outgoing`.
    if (!peer || saidGoodbye) return;
    // Read first: whatever was sent before the link was closed is then in the queue.
    const bool closing = link.closing;
    const std::scoped_lock lock(link.mutex);
    for (const Outgoing& message : std::exchange(link.outgoing, {})) {
      ENetPacket* packet = enet_packet_create(message.bytes.data(), message.bytes.size(),
                                              message.reliable ? ENET_PACKET_FLAG_RELIABLE : 0);
      // ENet takes over the packet only when the sending succeeds.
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
      // Clears the failed call, so that `IsWanted` can tell when none is left.
      std::ranges::replace(candidates, event.peer, nullptr);
    } else if (!peer) {
      peer = event.peer;
      enet_peer_timeout(peer, 0, RoomsWire::kTimeoutMilliseconds, RoomsWire::kTimeoutMilliseconds);
      for (ENetPeer* slower : candidates) {
        if (slower && slower != peer) enet_peer_disconnect_now(slower, 0);
      }
      // If the second of three relays answers first, the number is 1.
      link.Post({News::Kind::linked, uint32_t(std::ranges::find(candidates, peer) - candidates.begin())});
    }
  }

  RoomsLink& link;
  std::unique_ptr<ENetHost, void (*)(ENetHost*)> host{nullptr, enet_host_destroy};
  /// By relay: an address not yet known, and then the call to it.
  std::vector<Lookup> lookups;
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
  // Set before `abandoned`, so a thread that sees itself abandoned also sees that it should say
  // goodbye. The join is needed because the thread uses this object.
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
