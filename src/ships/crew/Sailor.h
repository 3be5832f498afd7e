// The small components of sailor figures, on deck and ashore.
#pragma once

#include "engine/Engine.h"

class Ship;

/// Marks a figure that the ship's model places on deck; the `CrewManager` counts it among the crew.
class Sailor : public Component {
public:
  Ref<Ship> ship;

private:
  void Start() override;
};

/// Dresses a figure of a scene at random, or removes it when the graphics quality is low.
class RandomSailorMaterial : public Component {
public:
  /// A body on a gallows is there three times out of four, at any quality.
  bool gallowsBody = false;

private:
  void OnCreated() override;
};

/// The figure that walks the treasure island.
class AnimatedSailor : public Component {
public:
  void Walk();
  void Stop();

private:
  void OnCreated() override;
  void Start() override;

  Ref<Animation> anim;
};
