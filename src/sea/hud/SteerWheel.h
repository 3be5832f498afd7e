#pragma once

#include "engine/Engine.h"

class Ship;

/// The wheel on a ship's deck, which turns with her rudder.
class SteerWheel : public Component {
public:
  Ref<Ship> ship;

private:
  void Start() override;
  void Update() override;
};

/// A tool for building scenes: gives the stand of every wheel a crew.
class AddSteerWheel : public Component {
public:
  void Work2();
};
