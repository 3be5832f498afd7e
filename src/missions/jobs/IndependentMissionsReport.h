#pragma once

#include "engine/Engine.h"

/// On arrival in port, reads out what the ships away on their own missions have reported.
Task CheckInfoAboutIndependentMissions();
