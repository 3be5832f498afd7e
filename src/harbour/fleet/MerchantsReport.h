#pragma once

#include "engine/Engine.h"

/// On arrival in one of the player's bases, reports what the automated merchants have traded.
Task CheckInfoAboutMerchantsAuto();
