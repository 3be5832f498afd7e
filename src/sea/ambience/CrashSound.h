#pragma once

#include "engine/Engine.h"

/// The one voice for all collisions, so that a grinding hull does not pile crash upon crash.
class CrashSound : public Component {
public:
  enum Kind { ship, rock, sand };

  static inline Ref<CrashSound> instance;

  std::vector<std::shared_ptr<Sound>> crashShip, crashRock, crashSand;

  /// `type` is a `Kind`.
  static void Play(int type, Vec3 pos);

private:
  void OnCreated() override;

  Ref<SoundSource> asrc;
};
