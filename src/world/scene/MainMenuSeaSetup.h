#pragma once

#include "engine/Engine.h"
#include "world/sky/Ambient.h"

class SkyBuilder;

/// Lights the sea and paints the sky of a scene that has no weather, such as a menu.
class MainMenuSeaSetup : public Component {
public:
  Ambient ambient;
  /// Takes the light from the career's clock instead, and only the sun's bearing from `ambient`.
  bool ofTheHour = false;
  int cloudSeed = 0;  ///< The picture is composed: its clouds stand in the same places every time.
  Ref<SkyBuilder> sky;
  Ref<Renderer> sea, seaBottom, specular;
  std::shared_ptr<Material> matSea_MaliFix, matBottom_MaliFix;

private:
  void Start() override;
  void PaintSky();
};
