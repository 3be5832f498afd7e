#pragma once

#include "engine/Engine.h"

/// On arrival in port, tells a seasoned player once that there is a multiplayer mode.
Task CheckMultiplayerModeInfo();

/// Tells the player of a tournament that is under way.
Task CheckActiveTournamentInfo();
