#include "lobby/clans/MultiplayerClanInviteScreen.h"

#include "net/session/MultiplayerSession.h"

COMPONENT(MultiplayerClanInviteScreen);

void MultiplayerClanInviteScreen::OnBack() {
  // TODO
}

void MultiplayerClanInviteScreen::OnEnabled() {
  // TODO
}
