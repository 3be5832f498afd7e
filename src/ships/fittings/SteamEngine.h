#pragma once

#include "engine/Engine.h"
#include "ships/fittings/OriginJump.h"

class Ship;

/// A steamer's paddle wheels, smoke and thumping, which run while any sail is set.
/// It sits two levels below the ship.
class SteamEngine : public Component {
public:
  Ref<Particles> smoke;
  Ref<Object> wheel;
  float speed = 60;  ///< Of the wheel, in degrees a second.

private:
  void OnCreated() override;
  void Start() override { StartTask(StartYielded()); }
  void LateUpdate() override;
  Task StartYielded();
  void UpdateSmoke();
  void UpdateSound(bool running);

  Ref<Ship> ship;
  Ref<SoundSource> audios;
  Ref<Animation> anim;
  OriginJump jump;
  double time = 0;  ///< When the smoke next turns with the wind.
};
