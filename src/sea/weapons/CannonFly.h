#pragma once

#include "engine/Engine.h"

/// A gun blown from its carriage, tumbling into the sea.
class CannonFly : public Component {
private:
  void Start() override { StartTask(Fly()); }
  Task Fly();
};
