#pragma once

#include "engine/Engine.h"

enum class MusicType { menu, exploration, battle, home };

/// The band that plays through the whole game: sailing tunes, and battle tunes while an enemy is about.
/// It looks for itself which is called for, and follows the music settings.
class MusicManager : public Component {
public:
  using Tracks = std::vector<std::shared_ptr<Sound>>;

  static inline Ref<MusicManager> instance;
  /// The wanted kind of music.
  static inline MusicType clipType = MusicType::exploration;

  Tracks clipExploration;
  Tracks clipBattle;
  Tracks clipMenu;
  /// Overrides the player's music settings at every start.
  bool enableMusicOnStart = false;

  static void Battle() { SetTypeIfDifferent(MusicType::battle); }
  static void Exploration() { SetTypeIfDifferent(MusicType::exploration); }
  static void SetTypeIfDifferent(MusicType type);
  static void SetType(MusicType type);
  static void Stop();
  static void Resume();

private:
  void OnCreated() override;
  void Start() override;
  void Update() override;

  void UpdateClip();
  void ChooseType();
  /// Tells whether the old track has gone quiet.
  bool FadeOut();
  void FollowSettings();
  void Play();

  Ref<SoundSource> asrc;
  /// The current one of the three lists.
  const Tracks* clip = nullptr;
  /// The list has changed, and the playing track is to fade out.
  bool change = false;
  int lastClip = -1;
  float startDelay = 0.5f;  ///< Seconds.
  double checkTime = 0;
};
