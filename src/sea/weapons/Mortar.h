#pragma once

#include "engine/Engine.h"

class Ship;

/// A deck mortar, which lobs shells about 170 metres along the bearing it is trained on. Every ship that could carry
/// one has it in her model; it takes itself away unless she has the upgrade.
class Mortar : public Component {
public:
  Ref<Object> pos;       ///< Marks the muzzle.
  float shootDelay = 2;  ///< Seconds between shots.
  float damageMul = 1;
  Ref<Ship> ship;

  /// False while it reloads.
  bool Fire();
  /// Replays a shot of a ship that another device owns, loaded or not.
  void NetFire() { Shoot(); }
  /// From 0 to 1, when it is loaded.
  float GetFireProgress() const;

private:
  void OnCreated() override;
  void Start() override;
  void ApplyUpgrades();
  void Shoot();

  double timeShot = 0;  ///< 0 before the first.
  /// Shots of all mortars. It scatters them in a pattern that needs no random numbers.
  static inline int fired = 0;
};
