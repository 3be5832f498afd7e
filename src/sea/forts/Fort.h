#pragma once

#include "engine/Engine.h"

class CannonFort;

/// A town's coastal fort. Only mortar shells hurt it, and each that does not bring it down may silence a cannon.
class Fort : public Component {
public:
  static inline Ref<Fort> instance;

  int MaxHP = 200;
  int HP = 0;
  bool exist = true;
  std::vector<Ref<CannonFort>> cannons;
  std::vector<Ref<Object>> removeGO;  ///< Destroyed a second after the start.
  Ref<Object> explPivot;
  Ref<Object> expl, smoke;  ///< Templates.
  Ref<Object> flag, ruin;   ///< The one goes and the other takes the place of the walls when it falls.

  /// Whether there is one.
  static bool Stands() { return instance && instance->exist; }
  bool IsAlive() const { return exist; }
  float GetHPp() const { return float(HP) / float(MaxHP); }
  void Hit(float damage);
  /// A hit by another player of the match, whose machine has decided what it did.
  void ReceiveHit(float damage, bool die, int hitCannonIdx);
  Task Die();

private:
  void OnCreated() override;
  void Start() override { StartTask(ManCannons()); }
  Task ManCannons();
  void Crumble();
  void HitCannon(int index);
};
