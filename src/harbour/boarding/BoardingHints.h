#pragma once

#include "engine/Engine.h"

class Ship;

/// Tells a player who sees no board button why it is missing.
namespace BoardingHints {

/// When he lies alongside an enemy who has not struck, or could throw his grapnels from there.
void ExplainDefiance(const Ship& ship);
/// When he is `distance` from a ship that he could board, and would have to lie still within `reach`.
void ExplainApproach(const Ship& ship, bool isStill, float distance, float reach);
/// An enemy alongside him has struck.
void CallAboard(Ship& prize);

}  // namespace BoardingHints
