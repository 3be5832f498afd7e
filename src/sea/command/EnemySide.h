#pragma once

#include "engine/Engine.h"

class Ship;
enum class batteryDirection;

/// The broadside that faces the nearest enemy; none while that one is far off, or more ahead or astern.
std::optional<batteryDirection> SideOfNearestEnemy(const Ship& ship);
