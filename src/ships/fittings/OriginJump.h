#pragma once

#include "engine/Engine.h"

/// Notices when the world is recentred under an object, so that the particles it has left behind can follow.
class OriginJump {
public:
  /// How far the object has jumped since the last call; nothing when it merely moved.
  std::optional<Vec3> Track(Vec3 position) {
    const Vec3 moved = position - lastPos.value_or(position);
    lastPos = position;
    return LengthSquared(moved) > Square(kJumpMetres) ? std::optional(moved) : std::nullopt;
  }

private:
  static constexpr float kJumpMetres = 100;

  std::optional<Vec3> lastPos;
};
