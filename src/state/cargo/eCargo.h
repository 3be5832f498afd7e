#pragma once

#include "engine/core/Enum.h"

/// The goods; the first four are ammunition, and `num` means none.
ENUM(eCargo, ball, chainball, crewball, explball, cannon, wood, sailCloth, barrelTrap, oil, rum, cotton, sugar, spices,
     tobacco, num);

inline constexpr int kCargoKinds = int(eCargo::num);
