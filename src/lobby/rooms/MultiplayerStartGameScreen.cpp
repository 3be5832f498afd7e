#include "lobby/rooms/MultiplayerStartGameScreen.h"

#include "net/session/MultiplayerSession.h"

COMPONENT(MultiplayerStartGameScreen);

void MultiplayerStartGameScreen::OnBack() {
  // TODO
}

bool MultiplayerStartGameScreen::IsShipSelected(int, int) const {
  // TODO
  return {};
}

void MultiplayerStartGameScreen::SetSelectedShip(bool, const std::shared_ptr<Manifest>&, int) {
  // TODO
}

std::shared_ptr<Manifest> MultiplayerStartGameScreen::GetSelectedShipManifestForShop() const {
  // TODO
  return {};
}

void MultiplayerStartGameScreen::OnChangedSelectedShipInSession(const std::optional<MultiplayerShipInfo>&) {
  // TODO
}

void MultiplayerStartGameScreen::OnCreated() {
  // TODO
}

void MultiplayerStartGameScreen::OnEnabled() {
  // TODO
}
