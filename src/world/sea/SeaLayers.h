// The small components that dress the surface of the sea.
#pragma once

#include "engine/Engine.h"

/// Keeps the backdrop of sky and haze around the camera.
class SceneFogMove : public Component {
private:
  void LateUpdate() override;
};

/// The path of glitter that runs from under the camera towards the sun.
class WaterSpecularMove : public Component {
private:
  void OnEnabled() override { StartTask(FaceSun()); }
  void LateUpdate() override;
  Task FaceSun();
};

/// While it is enabled, the sea glitters ahead of its object, as the material beside it says.
class SeaGlitter : public Component {
private:
  void LateUpdate() override;
  void OnDisabled() override;
};

/// Draws the pattern by which the swell comes in sets of higher and lower waves.
class WaveGenerator : public Component {
public:
  std::shared_ptr<Texture> tex;

private:
  void Start() override;
};
