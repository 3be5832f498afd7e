#pragma once

#include "engine/Engine.h"

class Ship;
enum class batteryDirection;

/// Where the sea camera looks in a fight, unless the player has turned it himself.
namespace FightView {

/// Turns the view to an enemy who lies before these guns, and without a side ahead again. Tells whether there is one.
bool Face(const Ship& own, std::optional<batteryDirection> guns);

/// The player's own choice of distance and direction.
struct Stance {
  float zoom = 1, pitch = 0, yaw = 0;
  bool isTurned = false, atMasthead = false;
};
/// Comes close to two ships that lie rail to rail, to look down on their decks. Gives what to return to afterwards.
Stance BeginBoarding(const Ship& own, const Ship& enemy);
void EndBoarding(Stance before);

}  // namespace FightView
