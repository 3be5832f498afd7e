#pragma once

#include "engine/Engine.h"

/// The course of a racing map. A gate runs from its object, on the starboard hand, to that object's first child.
class MultiplayerRacingData : public Component {
public:
  /// In the order in which they are sailed. A circuit ends with the gate at which it began.
  std::vector<Ref<Object>> checkpoints;
};
