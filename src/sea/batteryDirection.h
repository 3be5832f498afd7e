#pragma once

#include "engine/core/Enum.h"

/// The side of a ship that a battery fires to, and the index of everything that is kept by side.
ENUM(batteryDirection, right, left, front, back);

inline constexpr batteryDirection kBatteryDirections[] = {batteryDirection::right, batteryDirection::left,
                                                          batteryDirection::front, batteryDirection::back};
