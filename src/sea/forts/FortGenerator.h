#pragma once

#include "engine/Engine.h"

/// The islet off a town on which its fort stands. A town always gets the same one, and so do all players of a match.
class FortGenerator : public Component {
public:
  Ref<Object> pivot;
  Ref<Renderer> growth;           ///< What lies and grows on the islet, which is not stretched with it.
  std::vector<Ref<Object>> fort;  ///< The models to choose from.

  /// Places the islet and raises the fort, as an object named "Fort".
  void Init();
};
