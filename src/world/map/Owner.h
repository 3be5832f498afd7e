#pragma once

#include "state/factions/Party.h"
#include "world/map/Location.h"

/// Whose flag flies over a place. Where there is no place, the player's.
inline eParty OwnerOf(const Location* place) { return place ? place->party : eParty::player; }
