#pragma once

#include "net/packets/NetByteStream.h"

class NetSession;

ENUM(NetworkChannelType, Unreliable = 1, OrderedUnreliable = 2, Reliable = 3);

/// A way out of a room session, which fixes how a packet is delivered. Its id does not travel.
struct NetChannel {
  int8_t channelID;
  NetworkChannelType channelType;
  /// Orders the session's list, and nothing else.
  int channelPriority;

  /// Without a connection only the local player's own copy arrives, so that a match can go on alone.
  void Send(const NetSession& session, const std::vector<int>& playersID, uint8_t packetType, NetBytes data) const;
};
