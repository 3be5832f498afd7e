#pragma once

#include "state/Player.h"
#include "state/fleet/Manifest.h"

/// Puts the player and his ships in another area, as if they had come there today.
inline void MoveFleetTo(int area) {
  for (const ManifestPtr& ship : Player::GetShipsManifestsInArea(Player::area)) ship->area = area;
  Player::area = area;
  Player::BeginVisit();
}
