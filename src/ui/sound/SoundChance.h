#pragma once

#include "engine/Engine.h"

/// Sounds draw from a stream of their own, so that a player's sound settings never change the game's luck.
inline RandomStream& SoundChance() {
  static RandomStream stream = Random::State();
  return stream;
}

/// Empty for an empty list.
inline std::shared_ptr<Sound> AnyClipOf(const std::vector<std::shared_ptr<Sound>>& clips) {
  return clips.empty() ? nullptr : clips[SoundChance().Range(0, int(clips.size()))];
}
