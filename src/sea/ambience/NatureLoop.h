#pragma once

#include "engine/Engine.h"

/// Surf or wind that goes on for as long as its scene, at the player's volume for nature: behind a menu, or ashore.
class NatureLoop : public Component {
public:
  float share = 0.5f;  ///< Of that volume.

private:
  void OnCreated() override;
  void Update() override;

  Ref<SoundSource> source;
};
