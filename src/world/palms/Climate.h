#pragma once

#include "engine/Engine.h"

class Renderer;

/// Gives the sea scene's land the green of its latitude: palms and jungle as far as the Carolinas, oaks and pines north
/// of them. A match, whose players come from anywhere, is always fought in the tropics.
class Climate : public Component {
public:
  static bool IsNorthern();
  /// How shaders/flora.glsl marks the plants that are never seen in this scene. On the open sea there are none, as the
  /// fleet may sail from one climate into the other.
  static std::optional<float> ForeignPlants();
  /// Has the renderer show the trees that grow here, of pictures laid out as `PalmPictureUv` has it.
  static void ChooseTrees(Renderer& pictures);

private:
  void Start() override { StartTask(FollowTheFleet()); }
  void OnDisabled() override;
  Task FollowTheFleet();
};
