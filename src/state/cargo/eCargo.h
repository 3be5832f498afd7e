#pragma once

#include "engine/core/Enum.h"

/// The goods; the first four are ammunition, and `num` means none. Saves, packets and the server hold their numbers, so
/// a new one goes last, before `num`.
ENUM(eCargo, ball, chainball, crewball, explball, cannon, wood, sailCloth, barrelTrap, oil, rum, cotton, sugar, spices,
     tobacco, num);

inline constexpr int kCargoKinds = int(eCargo::num);
/// All but the ammunition.
inline constexpr int kTradeGoods = kCargoKinds - int(eCargo::cannon);
/// A hold is saved as its size and then this many amounts and flags, with more of the ship behind them. What the hold
/// has of later goods follows at the end of the ship's field.
inline constexpr int kGoodsInSavedHold = 14;
