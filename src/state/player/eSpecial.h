#pragma once

#include "engine/core/Enum.h"

/// The values of Special in the order of the save; `num` means none.
ENUM(eSpecial, repairKit, premiumTowns, premiumHouses, removedAds, gameRulesVersion, baseUnderSiege, treasureMap, flag,
     baseFort, premiumCustomization, premiumGiftGiver, premiumClanLeader, sailSymbolsFree, sailSymbolsSpecialPromotion1,
     sailSymbolsSpecialPromotion2, boughtSkillPoints, boughtSkills, num);
