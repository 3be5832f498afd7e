#include "lobby/chat/MultiplayerGlobalChat.h"

#include "net/session/MultiplayerSession.h"

COMPONENT(MultiplayerGlobalChat);

void MultiplayerGlobalChat::OpenChat() {
  // TODO
}
