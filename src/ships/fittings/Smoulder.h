#pragma once

#include "engine/Engine.h"
#include "ships/fittings/OriginJump.h"

class Ship;

/// The smoke that rises from a battered hull, thicker the nearer she is to sinking. It drives its object's emitter.
class Smoulder : public Component {
  void Start() override;
  void LateUpdate() override;

  Ref<Ship> ship;
  Ref<Particles> smoke;
  OriginJump jump;
};
