// For the controller's own source files.
#pragma once

#include "match/MultiplayerGame.h"
#include "match/NetMessage.h"
#include "net/packets/NetByteStream.h"
#include "net/rooms/NetSession.h"

template <class Target, class... Values>
void MultiplayerGame::Send(Target target, NetMessage type, const Values&... values) {
  if (!session) return;
  NetByteStream sendStream;
  sendStream.Write(values...);
  session->SendR(target, uint8_t(type), sendStream);
}
