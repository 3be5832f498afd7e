#pragma once

#include "engine/Engine.h"
#include "ships/fittings/OriginJump.h"

class Ship;

/// The wake astern and the waves at the bow, which grow with the ship's speed. A child of the ship.
class Killwater : public Component {
public:
  Ref<Particles> bowRight, bowLeft, center, right;
  Ref<Particles> left;  ///< The mirror image of `right`, made at the start.
  Ref<Renderer> wash;   ///< The white water along her sides.

private:
  void Start() override { StartTask(StartYielded()); }
  void LateUpdate() override;
  Task StartYielded();
  void UpdateWash();

  Ref<Ship> ship;
  OriginJump jump;
  float run = 0;  ///< Metres sailed.
};
