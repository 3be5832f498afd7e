#pragma once

#include "engine/Engine.h"

class Ship;

/// A stranded hulk in the open world. Stopping near it once yields gold, a survivor and perhaps plans or a map.
class Wreck : public Component {
public:
  bool looted = false;
  Ref<Object> circle;  ///< Shows on the water how close to stop.

  void Loot(Ship& ship);

private:
  void Start() override;
  void OnDestroyed() override;
  void Update() override;

  double time = 0;  ///< Of the next look for the player.
};
