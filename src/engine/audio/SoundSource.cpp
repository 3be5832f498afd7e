#include "engine/audio/SoundSource.h"

#include "engine/Engine.h"
#include "engine/audio/Audio.h"
#include "engine/audio/SoundListener.h"

COMPONENT(SoundSource, FIELDS(clip, volume, pitch, loop, playOnEnable, positional, minDistance));

namespace {

Audio::Mix MixOf(const SoundSource& source) {
  Audio::Mix mix{Clamp01(source.volume) * source.presence, source.pitch, source.loop};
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
  elapsed = Repeat(fromSeconds, clip->seconds);
  voice = Audio::Start(*clip, elapsed, MixOf(*this));
}

void SoundSource::Stop() {
  Audio::Stop(voice);
  voice = 0;
  playing = nullptr;
}

void SoundSource::OnEnabled() {
  if (playOnEnable) Play();
}

void SoundSource::OnDisabled() {
  if (!loop && IsBeingDestroyed(object)) voice = 0;
  Stop();
}

void SoundSource::LateUpdate() {
  if (!playing) return;
  if (voice) Audio::Adjust(voice, MixOf(*this));
  elapsed += Time::RealDelta() * pitch;
  if (loop) {
    elapsed = Repeat(elapsed, playing->seconds);
  } else if (elapsed >= playing->seconds) {
    playing = nullptr;
    voice = 0;
  }
}
