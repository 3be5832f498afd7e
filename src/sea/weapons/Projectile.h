#pragma once

#include "engine/Engine.h"
#include "ships/ShipEnums.h"
#include "state/factions/eParty.h"

class Ship_Collision;

/// What all shot has in common: it flies as a free body until it strikes something or falls into the sea.
class Projectile : public Component {
public:
  hpType type = hpType::hull;
  float damage = 10;
  Ref<Object> waterExpl;
  Ref<Object> expl;
  Ref<Object> sailExpl;
  Ref<Object> streak;  ///< The blur behind it, which keeps the line of fire.
  eParty party = eParty::num;
  bool exit = false;  ///< It has struck, and can strike nothing else.

  /// Bursts where it is.
  void Bum() { Burst(expl); }

protected:
  /// Sends it off along its forward axis.
  void Launch(float metresPerSecond);
  void FaceCamera();
  void Strike(Ship_Collision& zone);
  void SplashBelow(float height);

private:
  void Burst(const Object* effect);
};
