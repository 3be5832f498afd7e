#include "net/session/MultiplayerSession.h"

COMPONENT(MultiplayerSession);

int MultiplayerSession::GetSessionTier(int) {
  // TODO
  return {};
}

bool MultiplayerSession::IsCivilTier(int) {
  // TODO
  return {};
}

bool MultiplayerSession::IsShipSelected(int, int) const {
  // TODO
  return {};
}

void MultiplayerSession::SetSelectedShip(bool, const std::shared_ptr<Manifest>&, int) {
  // TODO
}

std::shared_ptr<Manifest> MultiplayerSession::GetSelectedShipManifestForShop() const {
  // TODO
  return {};
}

void MultiplayerSession::OnBackFromSelectShipsScreen() {
  // TODO
}

void MultiplayerSession::OnBackFromCargoShop() {
  // TODO
}
