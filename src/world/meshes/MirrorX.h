#pragma once

#include "engine/Engine.h"

/// Doubles its object with a mirror image across its own x axis, so that only half of a model need be written.
class MirrorX : public Component {
  void OnCreated() override;

  /// Clear while the image is being made, which must not make one of its own.
  static inline bool clone = true;
};
