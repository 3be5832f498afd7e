#pragma once

#include "engine/Engine.h"

/// One emblem painted on one of a ship's sails.
struct SaveSailSymbol {
  int sailUID = -1;
  int symbolUID = -1;  ///< The pack times 65536 plus the index within the pack.
  Color color1{0, 0, 0, 0};
  Color color2{0, 0, 0, 0};
};
