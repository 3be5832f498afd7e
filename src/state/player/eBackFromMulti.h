#pragma once

#include "engine/core/Enum.h"

/// How the player left a match or the multiplayer menu.
ENUM(eBackFromMulti, Victory, Defeat, Draw, Disconnected, Exit, BackFromSessionMenu);
