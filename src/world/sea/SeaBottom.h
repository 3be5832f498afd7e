#pragma once

#include "engine/Engine.h"

/// The sandy floor that shows through shallow water.
class SeaBottom : public Component {
public:
  static void UpdateY(float y);
};
