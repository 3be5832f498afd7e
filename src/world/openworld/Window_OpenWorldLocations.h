#pragma once

#include "engine/Engine.h"

class Location;

/// The offer to dock at the place that the fleet has come close to in the open world.
class Window_OpenWorldLocations : public Component {
public:
  static inline Ref<Location> location;

  static void AllowDockingAfterTownBattle();
};
