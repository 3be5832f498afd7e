#pragma once

#include "engine/Engine.h"

/// Marks the one thing to do next in a form. Enter does it.
class MUI_sendButton : public Component {
public:
  /// Clicks the one in this form. False when it has none that can be clicked.
  static bool PressIn(const Object& form);
};
