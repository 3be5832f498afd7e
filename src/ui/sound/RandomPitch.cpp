/*
 * Gives a newly made object its one battle sound, unless the setting is off or another instance
 * sounded too recently. `lastTime` is shared by all instances.
 */
#include "ui/sound/RandomPitch.h"

#include "engine/audio/SoundListener.h"
#include "engine/audio/SoundSource.h"
#include "ui/settings/MUI_data.h"
#include "ui/sound/SoundChance.h"

COMPONENT(RandomPitch, FIELDS(min, max, delay, screams, distant, debug));

namespace {
constexpr float kDistantBeyond = 200;  // metres
}

void RandomPitch::OnCreated() {
  if (debug) Log::Info("RandomPitch: created on {}", object->name);
  if (!MUI_data::Get(eCheck::soundBattle)) return;
  if (debug) Log::Info("try play");
  if (Time::Now() - lastTime < delay) return;
  lastTime = Time::Now();

  SoundSource& source = object->Require<SoundSource>();
  if (screams.size() > 1 || !source.clip) source.clip = AnyClipOf(screams);
  // A distant clip replaces the one just chosen, even the source's own.
  if (!distant.empty() && Length(SoundListener::Relative(object->Position())) > kDistantBeyond)
    source.clip = AnyClipOf(distant);
  source.pitch = SoundChance().Range(min, max);
  // The source's own volume stays a factor: 0.8 with the setting at 0.5 plays at 0.4.
  source.volume *= MUI_data::GetFloat(eSlider::volumeBattle);
  source.Play();
  if (debug) Log::Info("Play {}", source.volume);
}
