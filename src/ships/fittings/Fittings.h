// The small moving parts of a ship's model. They read the ship's state and never change it.
#pragma once

#include "engine/Engine.h"

class Ship;

/// A stern lantern, lit when the scene is dark.
class Latern : public Component {
public:
  Ref<Light> myLight;

private:
  void Start() override { StartTask(StartYielded()); }
  Task StartYielded();
};

/// The rudder. It follows the helm and wears the hull's paint.
class Steer : public Component {
  void Start() override { StartTask(StartYielded()); }
  void Update() override;
  Task StartYielded();

  Ref<Ship> ship;
};

/// An anchor that hangs at the bow at sea and is let go in port.
class Anchor : public Component {
public:
  std::shared_ptr<Mesh> anchoredMesh;

private:
  void OnCreated() override;
};

/// The ram, shown while the ship has that upgrade.
class Ram : public Component {
  void Start() override { StartTask(StartYielded()); }
  Task StartYielded();
};

/// The hull's shadow: a flat patch on the water, a little away from the sun.
class ShipShadow : public Component {
  void Start() override { object->SetLocalEuler({90, 0, 0}); }
  void Update() override;
};

/// Marks the object that heels and pitches.
class Hull : public Component {};
