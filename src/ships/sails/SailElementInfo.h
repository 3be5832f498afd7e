#pragma once

#include "engine/Engine.h"

class RigElement;

/// A sail that can carry an emblem.
struct SailElementInfo {
  Ref<RigElement> rig;  ///< Empty when the sail belongs to an upgrade that the ship lacks.
  int uid = -1;         ///< Its place among the ship's paintable sails, by path. Saves refer to it.
  bool canAutoPaint = false;
  std::string path;
  int prior = 0;  ///< The order of painting: front masts first, lower sails first.
};
