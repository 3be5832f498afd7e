#pragma once

#include "sea/weapons/Projectile.h"

/// A ship's shot. It passes through her own side's ships and, unless it is chain, loses force as it flies.
class CannonBall : public Projectile {
public:
  /// Where the hit that is being dealt landed: see `Ship::Hit`.
  static inline Vec3 hitPos;
  /// Set just before a ball is made.
  static inline float damageMul = 1;
  static inline eParty fireParty = eParty::player;

private:
  void OnCreated() override;
  void Start() override;
  void Update() override;
  void OnTriggerEnter(Collider& other) override;

  float rot = 0;  ///< Chain shot's spin, in degrees a second.
};
