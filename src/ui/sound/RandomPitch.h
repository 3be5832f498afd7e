#pragma once

#include "engine/Engine.h"

/// Sounds its object's source once, when the object is made, at the battle volume and a slightly
/// different pitch each time: a shot, a splash, a scream.
class RandomPitch : public Component {
public:
  float min = 0.9f;
  float max = 1.1f;
  /// It stays silent when any other has sounded within this many seconds, so a broadside is no din.
  float delay = 0.05f;
  /// One of them is played if there are several, or if the source has no clip of its own.
  std::vector<std::shared_ptr<Sound>> screams;
  /// If there are any, one of these is heard instead from beyond 200 m, where thunder is left of a bang.
  std::vector<std::shared_ptr<Sound>> distant;
  bool debug = false;

private:
  void OnCreated() override;

  static inline double lastTime = -100;
};
