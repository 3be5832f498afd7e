#pragma once

#include "engine/Engine.h"

struct SoundParameters {
  std::shared_ptr<Sound> clip;
  float volume = 1;
  float pitch = 1;
};

/// The sounds of the screens, by their number in the template "MUI_Sound": 0 is a button's press,
/// 1 going back, 2 a turned page and 3 coins, heard whenever the player's gold changes hands. The first one made lasts
/// as long as the process.
class MUI_Sound : public Component {
public:
  static constexpr int kCoins = 3;

  static inline Ref<MUI_Sound> instance;
  std::vector<SoundParameters> soundParam;

  /// Cuts off the one that is playing. A number outside the table plays nothing.
  static void Play(int num);

private:
  static MUI_Sound* FindInstance();
  void OnCreated() override;

  Ref<SoundSource> asrc;
};
