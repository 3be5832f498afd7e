#pragma once

#include "engine/core/Enum.h"

/// What the crew attends to: speed, the guns, or a merchant's slow passage.
ENUM(eShipMode, sail, guns, cargo);

/// Which sails are set.
ENUM(eSailState, none, front, full, back);

/// The kind of a hit, and the kind of the zone that it strikes.
ENUM(hpType, hull, sail, crew, bow, expl, doubleHull);
