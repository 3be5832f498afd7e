#pragma once

#include "engine/Engine.h"

/// A compass card that turns with the controlled ship, or with the line of sight.
class Compass : public Component {
public:
  bool spyglass = false;

private:
  void Update() override;
};

/// A compass card that turns with any object.
class Compass_Island : public Component {
public:
  Ref<Object> target;

private:
  void Update() override;
};

/// Leaves the wind dial open or closed, as the player last had it.
class CompassDrawer : public Component {
public:
  Ref<Object> dial;
  Ref<Object> openButton;

private:
  void Start() override;
  void Update() override;

  bool open = false;
};
