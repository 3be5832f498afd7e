/*
 * Turns a request for a sound id into a clip playing on one of a fixed set of channels, or drops
 * it. The static calls go through `Init`, which builds the instance on first use, and end in the
 * private `Play`. There the settings, the pack's rest, its group and the free channels are checked
 * in turn before anything is changed. `spInSource` remembers which pack each channel was given, so
 * that a group can tell whether one of its own is still speaking.
 */
#include "ui/sound/SoundManager.h"

#include "engine/audio/SoundSource.h"
#include "engine/services/Prefs.h"
#include "ships/ShipsManager.h"
#include "ui/settings/MUI_data.h"
#include "ui/sound/SoundChance.h"
#include "ui/sound/SoundPack.h"
#include "ui/text/Trl.h"
#include "world/weather/Weather.h"

COMPONENT(SoundManager, FIELDS(source));

namespace {

constexpr const char* kLanguagePreference = "VoiceoversLanague";
constexpr float kQuietestVolume = 0.1f;
constexpr float kShortestFadeSeconds = 0.05f;

/// Over rain, a gale or a fight nobody speaks softly. The chart stays shut while an enemy is near.
bool MustShout() { return Weather::rain || Weather::storm || !ShipsManager::CanOpenMap(); }

}  // namespace

SoundSource* SoundManager::Play(eSoundFX type, bool useGroup) { return Init().Play(type, nullptr, false, useGroup); }
SoundSource* SoundManager::Play(eSoundFX type, Object* go) { return Init().Play(type, go, false, true); }
SoundSource* SoundManager::PlayLooped(eSoundFX type, Object* go) { return Init().Play(type, go, true, true); }

void SoundManager::FadeOut(SoundSource* sound, float time) {
  // Null is accepted, so the result of a dropped `Play` can be handed straight in.
  if (sound) Init().StartTask(FadeOutStart(sound, time));
}

std::string SoundManager::GetVoiceoversLanguage() {
  if (Prefs::HasKey(kLanguagePreference)) return Prefs::GetString(kLanguagePreference);
  const std::string textLanguage = Trl::GetLanguage();
  // Without a stored choice the voices follow the text language where it is RU or UA, and are
  // English otherwise. Nothing is stored here, so a later change of text language still counts.
  return textLanguage == "RU" || textLanguage == "UA" ? textLanguage : "EN";
}

void SoundManager::SetVoiceoversLanguage(const std::string& code) {
  Prefs::SetString(kLanguagePreference, code);
  Prefs::Save();
}

SoundManager& SoundManager::Init() {
  if (!instance) {
    Object* made = Templates::Spawn("SoundManager");
    made->KeepAcrossScenes();
    instance = &made->Require<SoundManager>();
    instance->InitLocal();
  }
  return *instance;
}

void SoundManager::InitLocal() {
  for (SoundPack* pack : object->GetAllInChildren<SoundPack>()) {
    // The group sits on the pack's parent object. A pack without one is held back by its own rest
    // alone.
    pack->soundGroup = pack->object->Parent()->Get<SoundGroup>();
    soundPack.push_back(pack);
  }
  if (soundPack.empty()) Log::Error("Missing SoundPack  children in SoundManager object");
  for (Ref<SoundSource>& channel : sources) channel = &source->Clone(object)->Require<SoundSource>();
  voiceoversLanguage = GetVoiceoversLanguage();
}

void SoundManager::OnSceneLoaded(const std::string&) { voiceoversLanguage = GetVoiceoversLanguage(); }

SoundSource* SoundManager::Play(eSoundFX type, Object* go, bool looped, bool useGroup) {
  const float volume = MUI_data::GetFloat(eSlider::volumeVoice);
  // A volume setting below 0.1 counts as switched off.
  if (!MUI_data::Get(eCheck::soundVoice) || volume < kQuietestVolume) return nullptr;
  SoundPack* pack = FindSoundPack(type);
  if (!pack || pack->IsResting()) return nullptr;
  if (useGroup && pack->soundGroup && IsGroupBusy(*pack->soundGroup)) return nullptr;
  const int index = FindSourceIdx();
  if (index < 0) return nullptr;

  // Rests begin after the checks above, so a call dropped by them does not delay the next one.
  pack->BeginRest();
  if (pack->soundGroup) pack->soundGroup->BeginRest();
  spInSource[index] = pack;
  const std::shared_ptr<Sound> clip = InVoiceoversLanguage(pack->GetClip(), *pack);
  if (!clip) return nullptr;

  SoundSource* channel = sources[index];
  channel->clip = clip;
  channel->positional = go != nullptr;
  if (go) channel->object->SetPosition(go->Position());
  // Shouting leaves out the pack's own factor: with the setting at 0.8 and `volumeMul` at 0.5, a
  // call plays at 0.4 on a quiet day and at 0.8 in the rain.
  channel->volume = MustShout() ? volume : volume * pack->volumeMul;
  channel->hush = pack->hush;
  channel->pitch = pack->DrawPitch();
  channel->loop = looped;
  // Two loops that start together would otherwise sound as one.
  channel->Play(looped ? SoundChance().Value() : 0);
  return channel;
}

SoundPack* SoundManager::FindSoundPack(eSoundFX type) const {
  // If two packs share a type, the first one in the list answers.
  for (SoundPack* pack : soundPack)
    if (pack->type == type) return pack;
  return nullptr;
}

int SoundManager::FindSourceIdx() const {
  for (int i = 0; i < kChannels; ++i)
    if (!sources[i]->IsPlaying()) return i;
  return -1;
}

bool SoundManager::IsGroupBusy(const SoundGroup& group) const {
  // The group's rest counts even where its sounds may overlap.
  if (group.IsResting()) return true;
  if (!group.dontOverlapSounds) return false;
  for (int i = 0; i < kChannels; ++i)
    if (sources[i]->IsPlaying() && spInSource[i] && spInSource[i]->soundGroup == &group) return true;
  return false;
}

// English clips are used as they are. For RU, a clip named "calls/fire_1" in a pack whose parent
// is "Captain" is loaded from "VO_RU/Captain/fire_1". If that is not found the result is null, and
// `Play` stays silent instead of falling back to English.
std::shared_ptr<Sound> SoundManager::InVoiceoversLanguage(std::shared_ptr<Sound> clip, const SoundPack& pack) const {
  if (!clip || voiceoversLanguage.empty() || voiceoversLanguage == "EN") return clip;
  const std::string clipName = Str::Split(clip->name, '/').back();
  const std::string path = "VO_" + voiceoversLanguage + "/" + pack.object->Parent()->name + "/" + clipName;
  std::shared_ptr<Sound> translated = Sound::Load(path);
  if (!translated) Log::Info("clip not found {}", path);
  return translated;
}

Task SoundManager::FadeOutStart(Ref<SoundSource> sound, float time) {
  // Shorter fades skip the loop and stop at once, which also keeps a time of zero out of the
  // division.
  if (time >= kShortestFadeSeconds) {
    float volume = sound->volume;
    // The rate is fixed at the start: a volume of 0.6 over 2 seconds loses 0.3 per second,
    // whatever the frame rate.
    const float perSecond = volume / time;
    while (volume > 0) {
      volume = std::max(0.0f, volume - perSecond * Time::Delta());
      sound->volume = volume;
      co_await NextFrame();
      // A channel that has ended may be given to another sound, which is not to fade.
      if (!sound || !sound->IsPlaying()) co_return;
    }
  }
  sound->Stop();
}
