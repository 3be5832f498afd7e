#pragma once

#include "engine/Engine.h"

/// The cottages and gardens that straggle along the shore and up the hill around a town; the larger the town, the
/// farther. It needs a `MergeMesh`.
class Outskirts : public Component {
public:
  std::vector<Ref<Object>> cottage;

private:
  void Start() override { StartTask(Settle()); }
  Task Settle();
};
