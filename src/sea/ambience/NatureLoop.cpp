/*
 * Keeps one source playing and sets its volume each frame, so muting silences the loop without
 * stopping it.
 */
#include "sea/ambience/NatureLoop.h"

#include "engine/audio/SoundSource.h"
#include "ui/settings/MUI_data.h"

COMPONENT(NatureLoop, FIELDS(share));

void NatureLoop::OnCreated() { source = &object->Require<SoundSource>(); }

void NatureLoop::Update() {
  source->volume = MUI_data::Get(eCheck::soundNature) ? share * MUI_data::GetFloat(eSlider::volumeNature) : 0;
  if (!source->IsPlaying()) source->Play();
}
