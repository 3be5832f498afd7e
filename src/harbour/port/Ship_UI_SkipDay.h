#pragma once

#include "engine/Engine.h"

/// Lets days go by in port, and then builds the port anew.
class Ship_UI_SkipDay : public Component {
public:
  Ref<Object> closeButton;  ///< Hidden once the wait has begun.

  void Skip(int i);

private:
  Task SkipYielded(int days);
};
