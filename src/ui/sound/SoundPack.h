#pragma once

#include "engine/Engine.h"
#include "ui/sound/eSoundFX.h"

/// What must rest between two plays.
class SoundPacing : public Component {
public:
  /// In real seconds, give or take a quarter; 0 is no rest.
  float delay = 0;

  bool IsResting() const { return Time::Real() < nextPlayMinTime; }
  void BeginRest();

private:
  double nextPlayMinTime = 0;
};

/// The parent of the packs that one member of the crew speaks.
class SoundGroup : public SoundPacing {
public:
  bool dontOverlapSounds = true;
};

/// The clips of one sound id.
class SoundPack : public SoundPacing {
public:
  eSoundFX type = eSoundFX::none;
  std::vector<std::shared_ptr<Sound>> clip;
  /// On a quiet day. Over bad weather or a fight every call is shouted.
  float volumeMul = 1;
  /// What else is heard is lowered to this share while it sounds: by 9 dB for a call.
  float hush = 0.35f;
  /// The width of the band that the pitch is drawn from.
  int pitchVariationInPercent = 0;
  Ref<SoundGroup> soundGroup;

  std::shared_ptr<Sound> GetClip() const;
  float DrawPitch() const;
};
