/*
 * Keeps one music source playing across scenes and changes its track list to suit the situation.
 * The wanted type is static and can be set before an instance exists; `UpdateClip` turns it into a
 * list and raises `change` if the list differs. `Update` then fades the old track out, stops it,
 * and lets `FollowSettings` start one from the new list.
 */
#include "ui/sound/MusicManager.h"

#include "engine/audio/SoundSource.h"
#include "frame/dev/DevConsole.h"
#include "ships/ShipsManager.h"
#include "state/Player.h"
#include "store/ads/AdsManager.h"
#include "ui/settings/MUI_data.h"
#include "ui/sound/SoundChance.h"

COMPONENT(MusicManager, FIELDS(clipExploration, clipBattle, clipMenu, enableMusicOnStart));

namespace {

constexpr float kCheckSeconds = 3.75f;
constexpr float kStartVolume = 0.3f;
constexpr float kSilence = 0.001f;

}  // namespace

void MusicManager::SetTypeIfDifferent(MusicType type) {
  if (type != clipType) SetType(type);
}

void MusicManager::SetType(MusicType type) {
  clipType = type;
  if (instance) instance->UpdateClip();
}

void MusicManager::Stop() {
  if (instance) instance->asrc->Stop();
}

void MusicManager::Resume() {
  if (instance) instance->asrc->Play();
}

void MusicManager::OnCreated() {
  if (instance) {
    Enable(false);
    object->Destroy();
    return;
  }
  instance = this;
  asrc = &object->Require<SoundSource>();
  object->KeepAcrossScenes();
}

void MusicManager::Start() {
  if (enableMusicOnStart) {
    MUI_data::SetFloat(eSlider::volumeMusic, kStartVolume);
    MUI_data::Set(eCheck::music, true);
  }
  // The first list counts as a change from null, so the flag is cleared again: there is no old
  // track to fade.
  UpdateClip();
  change = false;
}

void MusicManager::Update() {
  if (startDelay > 0) {
    startDelay -= Time::Delta();
    return;
  }
  if (AdsManager::IsFullScreenAdVisible()) {
    if (asrc->IsPlaying()) DevConsole::Log("ShowingInterstitial -> audio.Stop");
    asrc->Stop();
    // Returning before `FollowSettings` keeps the music silent under the advertisement; once it
    // has closed, that method starts a track again.
    return;
  }
  if (Time::Now() > checkTime) ChooseType();
  // During a fade the setting must not overwrite the falling volume. `FadeOut` gives true in the
  // frame that stops the track, so the volume is restored before `FollowSettings` starts the next
  // one.
  if (!change || FadeOut()) asrc->volume = MUI_data::GetFloat(eSlider::volumeMusic);
  FollowSettings();
}

void MusicManager::UpdateClip() {
  const Tracks* before = clip;
  switch (clipType) {
    case MusicType::menu: clip = &clipMenu; break;
    case MusicType::exploration: clip = &clipExploration; break;
    case MusicType::battle: clip = &clipBattle; break;
    // Has no list of its own, so the current one plays on.
    case MusicType::home: break;
  }
  if (clip != before) change = true;
}

void MusicManager::ChooseType() {
  checkTime = Time::Now() + kCheckSeconds;
  if (ShipsManager::IsEnemyShipInArea() || (Player::attackTown && !Player::attackTownVictory))
    Battle();
  else
    Exploration();
}

bool MusicManager::FadeOut() {
  if (!asrc->IsPlaying()) return false;
  // Falls by 1 per second, so a track at 0.3 is gone in about 0.3 seconds.
  asrc->volume = std::max(0.0f, asrc->volume - Time::Delta());
  if (asrc->volume >= kSilence) return false;
  asrc->Stop();
  change = false;
  return true;
}

void MusicManager::FollowSettings() {
  if (!MUI_data::Get(eCheck::music))
    asrc->Stop();
  else if (!asrc->IsPlaying())
    Play();
}

void MusicManager::Play() {
  const bool isFirst = lastClip < 0;
  if (isFirst) lastClip = 0;
  if (!clip || clip->empty()) return;

  int index = 0;
  // The first track is the list's opening one. Later draws repeat until the index differs from the
  // last, which would never end for a list of one if that index were 0.
  if (!isFirst && clip->size() > 1) {
    do {
      index = SoundChance().Range(0, int(clip->size()));
    } while (index == lastClip);
    lastClip = index;
  }
  asrc->clip = (*clip)[index];
  asrc->Play();
}
