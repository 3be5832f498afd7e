#pragma once

#include "engine/core/Time.h"

// For the few who decide how fast the game runs, and whether it runs at all.

namespace Time {

/// The game stands still while one of these lives, whatever its speed.
class Hold {
public:
  Hold();
  ~Hold();
  Hold(const Hold&) = delete;
  Hold& operator=(const Hold&) = delete;
};
bool IsHeld();

/// The speed that the game has whenever nobody holds it.
float ChosenScale();
/// A scene starts at normal speed.
void BeginScene();

}  // namespace Time
