#pragma once

#include "engine/Engine.h"

/// A muzzle flash: a tongue of flame that shoots out along its forward axis, slows and fades.
class GunFire : public Component {
public:
  float breakTime = 0.15f;  ///< Seconds until it slows.
  Vec3 startScale{0.9f, 0.9f, 0.2f};
  Vec3 grow1{2, 2, 7};  ///< A second, before and after it slows.
  Vec3 grow2{0.3f, 0.3f, 1.3f};
  float fade = 2;

private:
  void OnEnabled() override;
  void Update() override;
  void Show();

  Vec3 scale;
  float time = 0;
  Color color;
  Ref<Renderer> tr;
};
