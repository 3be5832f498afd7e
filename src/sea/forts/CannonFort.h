#pragma once

#include "engine/Engine.h"

class Ship;

/// A fort's cannon. It fires at the player, or at the player's enemies where the fort is on the player's side.
class CannonFort : public Component {
public:
  Ref<Object> pos;           ///< The muzzle.
  Ref<Object> shootDistant;  ///< The template of the muzzle's flash and smoke.
  bool fireAtPlayer = true;
  Ref<Ship> target;

  /// Knocks the cannon out.
  void Hit();
  void DestroyNow() { object->Destroy(); }

private:
  void OnCreated() override;
  void Start() override { StartTask(Idle()); }
  Task Idle();
  Ship* FindTarget(float range) const;
  void FireAt(const Ship& ship);
};
