#pragma once

#include "engine/Engine.h"

/// The pulse with which a marker lands on the board: large, then small, then its own size. It removes itself.
class BattleshipsScaleAnim : public Component {
public:
  float startScale = 2;
  float midScale = 0.7f;
  float endScale = 1;
  // Real seconds from the start.
  float midTime = 0.5f;
  float endTime = 0.7f;

  void EndAnim() { ended = true; }

private:
  void Start() override;
  void Update() override;

  double startTime = 0;
  Vec3 initScale;
  bool ended = false;
};
