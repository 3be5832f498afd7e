#pragma once

#include "engine/Engine.h"

/// Traders that lie in a town's harbour while the player is there, more of them the larger the town. They are scenery:
/// they have no captain and no body, and nobody counts them as ships.
class MooredShips : public Component {
public:
  std::vector<Ref<Object>> berth;  ///< Markers, in the order in which they fill.

private:
  void Start() override;
};
