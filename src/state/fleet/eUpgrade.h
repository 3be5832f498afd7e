#pragma once

#include "engine/core/Enum.h"

/// A ship's upgrades. The numbers are bits of the save.
ENUM(eUpgrade, none, hp1, hp2, cargo1, cargo2, crew1, crew2, sail1, sail2, yard_Sail = 10, stay_Sail, speed, steer,
     stop, dam1, dam2, reload, ram, weapon1 = 20, weapon2, falconet1, falconet2, mortar1, mortar2, cannonFront,
     cannonBack, deadAngle1, deadAngle2);
