#pragma once

#include "engine/Engine.h"

/// On arrival in port, hands over the items that the account server has granted.
Task CheckAddItemsFromCloud();
