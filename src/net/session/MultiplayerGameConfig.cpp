/*
 * Looks up the chosen ship's fleet item; no ship or uid 0 gives null.
 */
#include "net/session/MultiplayerGameConfig.h"

#include "state/Player.h"

ManifestPtr MultiplayerGameConfig::LocalShipManifest() const {
  return localPlayerShip && localPlayerShip->uid != 0 ? Player::FindManifestByUID(localPlayerShip->uid) : nullptr;
}
