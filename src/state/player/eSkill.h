#pragma once

#include "engine/core/Enum.h"

/// The captain's skills. The numbers are bits of the save.
ENUM(eSkill, none, barrel1, barrel2, sailor1, sailor2, cannonier1, cannonier2, bombardier1, bombardier2, leader1,
     leader2, merchant1, merchant2, shipSeller, mayor, quickExp, boss, ferryman, dicePoker, woodCraft, sailCraft,
     cannonCraft, upgrader, governor, hooks, burningOil, smuggler, governor2, fleetSize3, fleetSize4);
