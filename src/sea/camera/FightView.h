#pragma once

#include "engine/Engine.h"

class Ship;
enum class batteryDirection;

/// Where the sea camera looks in a fight. The player can turn it further, and gets it back by choosing his guns again.
namespace FightView {

/// Turns the pivot of the view so that the own ship and whoever lies before these guns are both in the picture;
/// without a side, ahead.
void Face(Object& pivot, std::optional<batteryDirection> guns);
/// Gives up the player's own turn: the view eases round to where its pivot faces.
void Recentre();

/// The player's own choice of distance and height.
struct Stance {
  float zoom = 1, pitch = 0;
  bool atMasthead = false;
};
/// Comes close to two ships that lie rail to rail, to look down on their decks. Gives what to return to afterwards.
Stance BeginBoarding(const Ship& own, const Ship& enemy);
void EndBoarding(Stance before);

}  // namespace FightView
