#pragma once

#include "engine/core/Enum.h"

/// The ship classes. A ship type id is the class times 100 plus the variant.
ENUM(eShipType, cargo, sloop, cutter, ketch, schooner, brigantine, brig, snow, galeon, frigate, manowar, dbl, triple,
     barque, barquentine, caravel, xebec, flute, carrack, wargalleon, corvette, steamCorvette, sloopOfWar, whaler,
     galley, cliper, junk, bigjunk, num);

inline constexpr int kShipClasses = int(eShipType::num);

/// Variants 0-49 are civil, 50-79 military and 80-99 premium.
ENUM(eShipPurpose, cargo, civil, military, premium);
