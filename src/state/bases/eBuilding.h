#pragma once

#include "engine/core/Enum.h"

/// What can be built in a base; `num` means none.
ENUM(eBuilding, Warehouse, Shipyard, Lumbermill, Farm, Sailmaker, Rummaker, Tavern, Shop, Church, Brothel, Casino,
     Forge, Fort, Lighthouse, MerchantGuild, ConstructionOffice, num);

inline constexpr int kBuildingKinds = int(eBuilding::num);
