/*
 * Plays a clip through an Audio voice but keeps its own clock, so playback ends on time even when
 * no voice was given. Play enters a hushing source in the shared calls; LateUpdate moves presence
 * towards the share that the leading call leaves, then passes the mix on. Stopping and running out
 * both finish in End.
 */
#include "engine/audio/SoundSource.h"

#include "engine/Engine.h"
#include "engine/audio/Audio.h"
#include "engine/audio/SoundListener.h"

COMPONENT(SoundSource, FIELDS(clip, volume, hush, pitch, loop, positional, minDistance));

namespace {

// Shares of the volume a second. Quick enough for the first word; slow enough that no tune jumps back.
constexpr float kStepBackRate = 8;
constexpr float kReturnRate = 0.6f;

Audio::Mix MixOf(const SoundSource& source) {
  Audio::Mix mix{Clamp01(source.volume) * source.Presence(), source.pitch, source.loop};
  if (!source.positional) return mix;
  const Vec3 offset = SoundListener::Relative(source.object->Position());
  const float distance = Length(offset);
  if (distance > source.minDistance) mix.volume *= source.minDistance / distance;
  mix.direction = Normalize(offset);
  return mix;
}

bool IsBeingDestroyed(const Object* object) {
  return object && (object->IsDoomed() || IsBeingDestroyed(object->Parent()));
}

}  // namespace

void SoundSource::Play(float fromSeconds) {
  Stop();
  if (!clip || !IsEnabled() || !object->IsActive()) return;
  playing = clip;
  // Kept in falling order of hush, so the strongest call is last. With 0.8 and 0.3 playing, a new
  // 0.5 goes between them; an equal one goes after those already there.
  if (hush < 1) calls.insert(std::ranges::upper_bound(calls, hush, std::greater(), &SoundSource::hush), this);
  presence = loop ? 0 : PresenceUnderCalls();
  elapsed = Repeat(fromSeconds, clip->seconds);
  StartVoice();
}

void SoundSource::StartVoice() {
  session = Audio::Session();
  voice = Audio::Start(*playing, elapsed, MixOf(*this));
}

void SoundSource::Stop() {
  if (loop || IsBeingDestroyed(object)) {
    Audio::Release(voice);
  } else {
    Audio::Stop(voice);
  }
  End();
}

void SoundSource::End() {
  voice = 0;
  playing = nullptr;
  std::erase(calls, this);
}

// The leading call does not hush itself.
float SoundSource::PresenceUnderCalls() const { return calls.empty() || calls.back() == this ? 1 : calls.back()->hush; }

void SoundSource::OnDisabled() { Stop(); }

void SoundSource::LateUpdate() {
  if (!playing) return;
  const float wanted = PresenceUnderCalls();
  presence = MoveTowards(presence, wanted, (wanted < presence ? kStepBackRate : kReturnRate) * Time::RealDelta());
  // Another sound card knows nothing of the old voice, so the clip resumes there from elapsed.
  if (session != Audio::Session()) StartVoice();
  if (voice) Audio::Adjust(voice, MixOf(*this));
  elapsed += Time::RealDelta() * pitch;
  if (loop) {
    elapsed = Repeat(elapsed, playing->seconds);
  } else if (elapsed >= playing->seconds) {
    End();
  }
}
