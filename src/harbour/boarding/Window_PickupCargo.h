#pragma once

#include "engine/Engine.h"

enum class eCargo;

/// A brief notice of goods fished out of the sea: their picture and how many.
class Window_PickupCargo : public Component {
public:
  static inline Ref<Window_PickupCargo> instance;

  Ref<Renderer> icon;
  Ref<Text> text;
  Ref<SoundSource> sound;

  static void Show(eCargo type, int count);

private:
  void OnCreated() override;
  void Update() override;

  int time = 0;  ///< The whole second at which it goes.
  float fullVolume = 1;
};
