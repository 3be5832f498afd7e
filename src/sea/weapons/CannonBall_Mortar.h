#pragma once

#include "sea/weapons/Projectile.h"

/// A mortar shell. Harmless on the way up, it spares nobody on the way down, and is the one thing that hurts a fort.
class CannonBall_Mortar : public Projectile {
public:
  /// Set just before a shell is made.
  static inline float damageMul = 1;
  static inline eParty fireParty = eParty::player;

  Ref<Collider> sc;

private:
  void OnCreated() override;
  void Start() override;
  void Update() override;
  void OnTriggerEnter(Collider& other) override;
  bool CountsHere(const Object& struck) const;

  Ref<Body> rb;
};
