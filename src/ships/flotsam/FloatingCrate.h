#pragma once

#include "engine/Engine.h"

class Ship;

/// A crate, or castaways, adrift in the open world. The player heaves to nearby to take it aboard; running it down
/// loses it.
class FloatingCrate : public Component {
public:
  int sailors = 0;  ///< 0 for a crate.
  Ref<Object> fx;
  Ref<Object> circle;  ///< Shows on the water how close to stop.

  void Loot(Ship& ship);
  void Hit() { End(); }
  void End() { object->Destroy(); }

private:
  void Start() override;
  void Update() override;
  void OnTriggerEnter(Collider& other) override;
  void OnDestroyed() override;
  void Bob();
  void LookForPlayer();
  std::string TakeCargo(Ship& ship);
  std::string RescueSurvivors(Ship& ship);

  double time = 0;   ///< Of the next look.
  float offset = 5;  ///< Its phase in the swell.
};
