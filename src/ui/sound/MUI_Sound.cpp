/*
 * Plays interface sounds from a numbered table through one source that outlives scene changes,
 * reading the on/off switch and volume from the settings at each call.
 */
#include "ui/sound/MUI_Sound.h"

#include "engine/audio/SoundSource.h"
#include "ui/settings/MUI_data.h"

RECORD(SoundParameters, FIELDS(clip, volume, pitch));
COMPONENT(MUI_Sound, FIELDS(soundParam));

void MUI_Sound::Play(int num) {
  if (!MUI_data::Get(eCheck::soundInterface)) return;
  const MUI_Sound* player = FindInstance();
  if (!player || !player->asrc || num < 0 || num >= int(player->soundParam.size())) return;

  const SoundParameters& sound = player->soundParam[num];
  player->asrc->clip = sound.clip;
  player->asrc->volume = sound.volume * MUI_data::GetFloat(eSlider::volumeInterface);
  player->asrc->pitch = sound.pitch;
  player->asrc->Play();
}

MUI_Sound* MUI_Sound::FindInstance() { return instance ? instance.get() : Scene::FindComponent<MUI_Sound>(); }

void MUI_Sound::OnCreated() {
  // A later copy removes its whole object and leaves its own `asrc` unset, so the first instance
  // keeps playing undisturbed.
  if (instance) return object->Destroy();
  instance = this;
  asrc = &object->Require<SoundSource>();
  object->KeepAcrossScenes();
}
