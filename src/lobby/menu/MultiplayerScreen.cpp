#include "lobby/menu/MultiplayerScreen.h"

#include "net/session/MultiplayerSession.h"

COMPONENT(MultiplayerScreen, FIELDS(session), MESSAGES(OnBack));

void MultiplayerScreen::OnBack() {
  // TODO
}

void MultiplayerScreen::OnDisabled() {
  // TODO
}
