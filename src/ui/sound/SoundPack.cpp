/*
 * Draws the variation between plays of a sound: its rest, clip and pitch.
 */
#include "ui/sound/SoundPack.h"

#include "engine/audio/Sound.h"
#include "ui/sound/SoundChance.h"

COMPONENT(SoundGroup, FIELDS(delay, dontOverlapSounds));
COMPONENT(SoundPack, FIELDS(type, clip, volumeMul, hush, pitchVariationInPercent, delay));

void SoundPacing::BeginRest() {
  // A delay of 4 seconds gives a rest of 3 to 5.
  if (delay > 0) nextPlayMinTime = Time::Real() + SoundChance().Range(0.75f * delay, 1.25f * delay);
}

std::shared_ptr<Sound> SoundPack::GetClip() const { return AnyClipOf(clip); }

float SoundPack::DrawPitch() const {
  if (pitchVariationInPercent <= 0) return 1;
  // Whole-number division: a width of 15 gives a half of 7, so the pitch lies between 0.93 and
  // 1.07.
  const int half = pitchVariationInPercent / 2;
  return SoundChance().Range(float(100 - half) / 100, float(100 + half) / 100);
}
