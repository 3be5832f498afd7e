/*
 * Holds the steps that trading screens share around a player's hold, from choosing the first one
 * to show to going back to the multiplayer screen. It keeps no state and asks the game's current
 * instances at each call.
 */
#include "harbour/trade/HoldView.h"

#include "match/MultiplayerGame.h"
#include "net/session/MultiplayerSession.h"
#include "sea/command/ShipControl.h"
#include "ships/Ship.h"
#include "state/Player.h"

// The first source that exists decides, so during a match ShipControl is not asked, even if the
// match has no hold to give.
ManifestPtr HoldView::FirstHold() {
  if (MultiplayerGame::instance) return MultiplayerGame::instance->GetSelectedShipManifestForShop();
  if (MultiplayerSession::instance) return MultiplayerSession::instance->GetSelectedShipManifestForShop();
  if (const Ship* ship = ShipControl::GetShip()) return ship->manifest;
  return Player::GetNextManifestInThisBase(nullptr, nullptr);
}

void HoldView::SelectShipOf(const Manifest& item) {
  if (item.ship) ShipControl::SelectShip(item.ship);
}

std::string HoldView::LoadText(const Manifest& item) {
  return fmt::format("{}/{}", item.hold->GetTotalWeight(), item.hold->GetSize());
}

void HoldView::HideGrid(const ManifestPtr& item) {
  if (item) item->hold->Hide();
}

void HoldView::BackToMultiplayerMenu() {
  if (MultiplayerSession::instance) MultiplayerSession::instance->OnBackFromCargoShop();
}
