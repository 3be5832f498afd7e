#pragma once

#include "server/rooms/Relay.h"
#include "server/rooms/Tickets.h"

struct Server;

/// This server's region: its relay, and the web action that gives a player a ticket for it and names all regions.
class RoomsService {
public:
  /// Make it before the web server takes requests.
  explicit RoomsService(Server& server);

private:
  Tickets tickets;
  Relay relay;
};
