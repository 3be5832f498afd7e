#pragma once

#include "engine/Engine.h"

/// On arrival in port, offers the gifts that other players have sent.
Task CheckAddPlayerGiftsFromCloud();
