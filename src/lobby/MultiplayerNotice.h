#pragma once

#include "engine/Engine.h"

/// On arrival in port, tells a seasoned player once that there is a multiplayer mode.
Task CheckMultiplayerModeInfo();
