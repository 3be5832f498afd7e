#pragma once

#include "engine/Engine.h"
#include "ui/sound/eSoundFX.h"

class SoundGroup;
class SoundPack;

/// The voice of the crew: plays calls and alerts by id, in the chosen voice-over language, and keeps
/// them from nagging or talking over each other. The first `Play` makes it from the template
/// "SoundManager", and it lasts as long as the process.
class SoundManager : public Component {
public:
  static inline Ref<SoundManager> instance;
  /// What each channel is a copy of.
  Ref<Object> source;

  // Each gives the channel that plays, or null when the request was dropped.

  /// Without `useGroup` the sound neither waits for its group nor minds overlapping it.
  static SoundSource* Play(eSoundFX type, bool useGroup = true);
  static SoundSource* Play(eSoundFX type, Object* go);
  static SoundSource* PlayLooped(eSoundFX type, Object* go);
  static void FadeOut(SoundSource* sound, float time);

  /// "EN", "RU", "UA"...
  static std::string GetVoiceoversLanguage();
  /// Heard from the next scene load on.
  static void SetVoiceoversLanguage(const std::string& code);

private:
  static constexpr int kChannels = 16;

  static SoundManager& Init();
  void InitLocal();
  void OnSceneLoaded(const std::string& scene) override;

  SoundSource* Play(eSoundFX type, Object* go, bool looped, bool useGroup);
  SoundPack* FindSoundPack(eSoundFX type) const;
  int FindSourceIdx() const;
  bool IsGroupBusy(const SoundGroup& group) const;
  std::shared_ptr<Sound> InVoiceoversLanguage(std::shared_ptr<Sound> clip, const SoundPack& pack) const;
  static Task FadeOutStart(Ref<SoundSource> sound, float time);

  std::vector<Ref<SoundPack>> soundPack;
  std::array<Ref<SoundSource>, kChannels> sources;
  /// The pack last started on each channel.
  std::array<Ref<SoundPack>, kChannels> spInSource;
  std::string voiceoversLanguage;
};
