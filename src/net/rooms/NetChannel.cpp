/*
 * Sends a packet through the relay while there is a connection, and otherwise hands `TMGNet` the
 * copy meant for the local player.
 */
#include "net/rooms/NetChannel.h"

#include "net/rooms/NetSession.h"
#include "net/rooms/TMGNet.h"

void NetChannel::Send(const NetSession& session, const std::vector<int>& playersID, uint8_t packetType,
                      NetBytes data) const {
  const std::shared_ptr<NetPlayer> local = session.GetLocalPlayer();
  // False without a `TMGNet` or a local player, which is what lets both branches below use the
  // instance unchecked.
  const bool comesBack = TMGNet::instance && local && std::ranges::count(playersID, local->GetPlayerID()) > 0;
  if (RoomsClient& rooms = RoomsClient::Shared(); rooms.IsConnected()) {
    // The relay keeps one order for a room, so both unreliable kinds are sequenced.
    const bool reliable = channelType == NetworkChannelType::Reliable;
    const bool sent = rooms.RaiseEvent(packetType, data, playersID, reliable);
    if (!sent) Log::Warning("Net: packet {} of {} bytes was not sent", packetType, data.size());
    // Asked for only after a successful send, as a refused packet has no copy to wait for.
    if (sent && reliable && comesBack) TMGNet::instance->AwaitReturn(packetType, data);
  } else if (comesBack) {
    TMGNet::instance->ReceiveOffline(packetType, data);
  }
}
