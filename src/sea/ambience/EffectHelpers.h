// Small components for short-lived effects.
#pragma once

#include "engine/Engine.h"

/// Destroys its object after a while.
class DeleteTimed : public Component {
public:
  float time = 1;  ///< Seconds.
  bool hideOnStart = false;

private:
  void Start() override;
};

/// Destroys its object at once when the player has switched smoke off.
class RemoveWhenNoSmoke : public Component {
  void OnCreated() override;
};

/// Keeps its object facing the sea camera.
class LookAtCamera : public Component {
  void Update() override;
};
