#pragma once

#include "engine/Engine.h"

/// Gives a town of the open world one of several lighthouses, the same on every visit.
class Lighthouse_OpenWorld : public Component {
public:
  std::vector<Ref<Object>> lighthouse;

private:
  void OnEnabled() override;
};
