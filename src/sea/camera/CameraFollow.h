#pragma once

#include "engine/Engine.h"

/// The pivot of the treasure island's camera. It trails the sailor, and tells him which way is forward on screen.
class CameraFollow : public Component {
public:
  Ref<Object> target;
  Vec3 offset{0, 4, 0};
  float zoom = 1;
  Vec3 dir;  ///< The world axis nearest to the line of sight.

private:
  void Start() override;
  void Update() override;
  void SendDirection();
};
