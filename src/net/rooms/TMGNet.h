#pragma once

#include "engine/Engine.h"

/// The networking singleton. It exists only while multiplayer runs.
class TMGNet : public Component {
public:
  static inline Ref<TMGNet> instance;

  /// True while actions that arrived during a pause of the application are being replayed.
  bool executingGameActionFromPaused = false;
};
