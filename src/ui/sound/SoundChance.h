#pragma once

#include "engine/Engine.h"

/// Sounds draw from a stream of their own, so that a player's sound settings never change the game's luck.
inline RandomStream& SoundChance() {
  static RandomStream stream = Random::State();
  return stream;
}

/// Each of them as often as the others, but never the same twice running. Empty for an empty list.
inline std::shared_ptr<Sound> AnyClipOf(const std::vector<std::shared_ptr<Sound>>& clips) {
  const int count = int(clips.size());
  if (count < 2) return clips.empty() ? nullptr : clips.front();
  // Each shot and scream brings a copy of its list, which is known by its first clip.
  static std::map<std::shared_ptr<Sound>, int> drawn;
  int& last = drawn.try_emplace(clips.front(), SoundChance().Range(0, count)).first->second;
  last = (last + SoundChance().Range(1, count)) % count;
  return clips[last];
}
