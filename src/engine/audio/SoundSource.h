#pragma once

#include <memory>

#include "engine/audio/Sound.h"
#include "engine/scene/Component.h"

/// Plays one clip at a time, in real time whatever the game's speed. It behaves alike with and without
/// a sound card. Switching it off silences it; what is destroyed dies away. A loop swells and dies away too, so that
/// wind and water never start or end with a jolt.
class SoundSource : public Component {
public:
  /// The last words of a scene may start a source that is already being destroyed.
  ~SoundSource() override { std::erase(calls, this); }

  /// Takes effect at the next `Play`; the other fields at once.
  std::shared_ptr<Sound> clip;
  float volume = 1;
  /// What else is heard is lowered to this share while it plays, so that a call is understood.
  float hush = 1;
  float pitch = 1;
  bool loop = false;
  /// Heard from its object's place; otherwise flat, like music.
  bool positional = true;
  /// Within this distance it is at full volume; at twice the distance, at half.
  float minDistance = 60;

  /// Starts the clip afresh. Does nothing without a clip, or while switched off.
  void Play(float fromSeconds = 0);
  void Stop();
  bool IsPlaying() const { return playing != nullptr; }
  /// The share of its volume that is heard: the latest call leaves the others less, and a loop begins at none.
  float Presence() const { return presence; }

private:
  void OnDisabled() override;
  void LateUpdate() override;
  void StartVoice();
  void End();
  float PresenceUnderCalls() const;

  /// Those playing that hush the rest. The last one leads: it hushes them most, or is the latest to do so.
  static inline std::vector<const SoundSource*> calls;

  std::shared_ptr<Sound> playing;
  float elapsed = 0;  ///< Seconds into the clip.
  float presence = 1;
  int voice = 0, session = 0;  ///< At `Audio`.
};
