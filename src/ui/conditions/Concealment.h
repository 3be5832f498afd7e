#pragma once

#include "engine/Engine.h"

/// Makes an object invisible and unclickable while its components go on running, and brings back
/// exactly what it took away. Descendants with a `ShowGameCondition` of their own are left to it.
class Concealment {
public:
  void SetShown(Object& root, bool show);
  bool IsShown() const { return currEnabled; }

private:
  bool currEnabled = true;
  std::vector<Ref<Component>> switchedOff;
};
