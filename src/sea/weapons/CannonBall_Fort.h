#pragma once

#include "sea/weapons/Projectile.h"

/// A fort's shot, which flies dead straight. In a match it harms only the ships that the player here owns.
class CannonBall_Fort : public Projectile {
public:
  /// Set just before a ball is made.
  static inline float damageMul = 1;
  static inline eParty fireParty = eParty::player;

private:
  void OnCreated() override;
  void Start() override;
  void Update() override;
  void OnTriggerEnter(Collider& other) override;

  Ref<Collider> sc;
};
