// For both ends of the rooms service.
#pragma once

#include <enet/enet.h>
#include <enet/time.h>

#include <algorithm>

/// ENet waits twice as long before each new try, so after an outage a peer would stay silent for as long again. This
/// has it try every second, and is to be called several times a second.
inline void ResendSoon(const ENetHost& host, ENetPeer& peer) {
  constexpr enet_uint32 kLongestWait = 1000;  // milliseconds
  if (enet_list_empty(&peer.sentReliableCommands)) return;
  const enet_uint32 longest = std::max(kLongestWait, 2 * peer.roundTripTime + 4 * peer.roundTripTimeVariance);
  for (ENetListIterator each = enet_list_begin(&peer.sentReliableCommands);
       each != enet_list_end(&peer.sentReliableCommands); each = enet_list_next(each)) {
    auto& command = *reinterpret_cast<ENetOutgoingCommand*>(each);
    command.roundTripTimeout = std::min(command.roundTripTimeout, longest);
  }
  const enet_uint32 latest = host.serviceTime + longest;
  if (ENET_TIME_GREATER(peer.nextTimeout, latest)) peer.nextTimeout = latest;
}
