#include "lobby/clans/MultiplayerClanMainScreen.h"

#include "net/session/MultiplayerSession.h"

COMPONENT(MultiplayerClanMainScreen);

void MultiplayerClanMainScreen::Init(uint32_t, const std::optional<ClanInfo>&, UIState) {
  // TODO
}

void MultiplayerClanMainScreen::OnBack() {
  // TODO
}

void MultiplayerClanMainScreen::OnEnabled() {
  // TODO
}
