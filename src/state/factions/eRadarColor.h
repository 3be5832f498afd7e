#pragma once

#include "engine/core/Enum.h"

/// The kinds of dot on the radar.
ENUM(eRadarColor, white, green, red, blue, fort, yellow, double_target);
