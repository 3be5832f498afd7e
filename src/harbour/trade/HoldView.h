// What the shop and the exchange both do with the player's holds.
#pragma once

#include "state/fleet/Manifest.h"

namespace HoldView {

/// The hold that a trading screen opens with: the match ship, the selected ship, or whatever lies here. May be null.
ManifestPtr FirstHold();
/// Makes the item's ship, if it has one afloat, the selected one.
void SelectShipOf(const Manifest& item);
/// "120/500"
std::string LoadText(const Manifest& item);
void HideGrid(const ManifestPtr& item);
/// Returns to the multiplayer screen from which the trading screen was opened.
void BackToMultiplayerMenu();

}  // namespace HoldView
