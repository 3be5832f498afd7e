#pragma once

#include "engine/Engine.h"

/// A gull that circles the controlled ship, flying along its own -x. Gunfire and darkness drive the gulls away.
class Seagull : public Component {
public:
  static inline double fireTimer = 0;  ///< They keep away until this time.
  static inline bool dark = false;

  static void Fire();
  static bool CantFly();

  Ref<Animation> anim;
  Vec3 tPos;  ///< Where it is heading.

private:
  void Start() override;
  void Update() override;
  void Fly();
  void ChooseTarget();

  Vec3 lastPos;
  bool gliding = true;
  double time = 0;  ///< Real time of the next change of target.
  float speed = 15;
};
