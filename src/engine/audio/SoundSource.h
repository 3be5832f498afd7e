#pragma once

#include <memory>

#include "engine/audio/Sound.h"
#include "engine/scene/Component.h"

/// Plays one clip at a time, in real time whatever the game's speed. It behaves alike with and without
/// a sound card. Switching it off silences it; if it is destroyed, a clip that does not loop rings out.
class SoundSource : public Component {
public:
  /// Takes effect at the next `Play`; the other fields at once.
  std::shared_ptr<Sound> clip;
  float volume = 1;
  /// A second volume, for whoever lets this source step back for a while.
  float presence = 1;
  float pitch = 1;
  bool loop = false;
  bool playOnEnable = false;
  /// Heard from its object's place; otherwise flat, like music.
  bool positional = true;
  /// Within this distance it is at full volume; at twice the distance, at half.
  float minDistance = 60;

  /// Starts the clip afresh. Does nothing without a clip, or while switched off.
  void Play(float fromSeconds = 0);
  void Stop();
  bool IsPlaying() const { return playing != nullptr; }

private:
  void OnEnabled() override;
  void OnDisabled() override;
  void LateUpdate() override;

  std::shared_ptr<Sound> playing;
  float elapsed = 0;  ///< Seconds into the clip.
  int voice = 0;
};
