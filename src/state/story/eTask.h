#pragma once

#include "engine/core/Enum.h"

/// The steps of the tutorial and the story, in order. The number is saved and names the step's text.
ENUM(eTask, welcome, unused, sailBackToMaracaibo, sellAllCargo, repairYourShip, sailToCargo2, recoverCargo2,
     sailToTown2, equipYourShip, sailToPirateBase, destroyPirateShip, sailToYourBase, unused_activateFirstSkill,
     unused_smugglers, moveFromWarehouse, unused_newShip, towns, gold300, nextMap, level2, skill, abordage,
     unused_ferryman, unused_abordageFight, base1, base2, map2, attackTown, base3, map3, base4, map4, base5, base6,
     map5, base7, map6, base8, base9, map7, base10, base11, endTutorial, attackRandomTown, map8, base12, map9, base13,
     map10, base14, endWIC, unavailable, technicalRequiredBrasilMap);
