#pragma once

#include "engine/Engine.h"

class CargoPickup;
enum class eParty;

/// The ships and pickups of a match.
class PlayerMulti {
public:
  static inline eParty aiParty{2};
  static inline Vec3 finishPortAttackPos{};

  static void OnPickedCargoPickup(CargoPickup* pickup);
};
