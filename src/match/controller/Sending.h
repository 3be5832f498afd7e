// For the controller's own source files.
#pragma once

#include "match/controller/MatchPackets.h"
#include "net/rooms/NetSession.h"

// Without a session nothing is sent. The type picks both the message byte and the packet's layout.
template <NetMessage type, class Target, class... Values>
void MultiplayerGame::Send(Target target, const Values&... values) {
  if (session) session->SendR(target, uint8_t(type), MatchPackets::Write<type>(values...));
}
