#pragma once

#include "engine/Engine.h"
#include "engine/audio/SoundSource.h"
#include "ui/sound/SoundChance.h"

/// Plays a clip drawn from the list, once.
inline void PlayOneOf(SoundSource& source, const std::vector<std::shared_ptr<Sound>>& clips, float volume) {
  if (clips.empty()) return;
  source.clip = AnyClipOf(clips);
  source.volume = volume;
  source.loop = false;
  source.Play();
}
