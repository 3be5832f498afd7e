#include "lobby/clans/MultiplayerClanMembersScreen.h"

#include "net/session/MultiplayerSession.h"

COMPONENT(MultiplayerClanMembersScreen);

void MultiplayerClanMembersScreen::Init(const ClanInfo&, UIState) {
  // TODO
}

void MultiplayerClanMembersScreen::OnBack() {
  // TODO
}

void MultiplayerClanMembersScreen::OnCreated() {
  // TODO
}

void MultiplayerClanMembersScreen::OnEnabled() {
  // TODO
}
