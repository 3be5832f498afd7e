#pragma once

#include "engine/Engine.h"

class Ship;

/// The ring on the water around something that the player can stop for.
namespace StopRing {

/// Between two looks for the player.
inline constexpr float kLookSeconds = 5;

/// Frees it from the bobbing of what it surrounds, and hides it.
void Detach(Object& circle);
/// Shows the ring and the hint while the ship is within `sight` metres of `find`, and tells whether she lies almost
/// still within `reach`.
bool Invite(Object& circle, const Object& find, const Ship& ship, float sight, float reach, std::string_view hintKey);

}  // namespace StopRing
