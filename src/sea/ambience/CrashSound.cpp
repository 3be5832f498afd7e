/*
 * Plays a collision sound at a given position through one shared source, and drops the request
 * while that source is still sounding.
 */
#include "sea/ambience/CrashSound.h"

#include "engine/audio/Sound.h"
#include "sea/ambience/PlayOneOf.h"
#include "ui/settings/MUI_data.h"

COMPONENT(CrashSound, FIELDS(crashShip, crashRock, crashSand));

void CrashSound::OnCreated() {
  instance = this;
  asrc = &object->Require<SoundSource>();
}

void CrashSound::Play(int type, Vec3 pos) {
  // The spawned object's OnCreated must set `instance` before the next line uses it.
  if (!instance) Templates::Spawn("CrashSound");
  CrashSound& voice = *instance;
  if (!MUI_data::Get(eCheck::soundBattle) || voice.asrc->IsPlaying()) return;
  voice.object->SetPosition(pos);
  const auto& clips = type == ship ? voice.crashShip : type == rock ? voice.crashRock : voice.crashSand;
  PlayOneOf(*voice.asrc, clips, MUI_data::GetFloat(eSlider::volumeBattle));
}
