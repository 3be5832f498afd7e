#pragma once

#include "engine/core/Enum.h"

/// The values of Special in the order of the save; `num` means none. `ownGuns` are those that he has taken off his own
/// ships to sell.
ENUM(eSpecial, repairKit, premiumTowns, premiumHouses, removedAds, gameRulesVersion, baseUnderSiege, treasureMap, flag,
     baseFort, premiumCustomization, premiumGiftGiver, premiumClanLeader, sailSymbolsFree, sailSymbolsSpecialPromotion1,
     sailSymbolsSpecialPromotion2, boughtSkillPoints, boughtSkills, ownGuns, num);
