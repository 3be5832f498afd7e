#pragma once

#include "engine/Engine.h"

/// The mode in which the player sails the whole map without the map screen.
class OpenWorld {
public:
  static inline Ref<Object> instance;

  static void Initialize();
  static bool Active() { return instance != nullptr; }
  /// In chart units from New Orleans.
  static Vec2 PositionFromLocation(int area);
};
