#pragma once

#include "engine/Engine.h"

struct Ambient;

/// Hangs sun or moon, stars and clouds in the dome, and has them painted into the sky's cube map. That happens
/// once in a scene: the props are struck afterwards, so that a sky of hundreds of clouds costs one texture look-up.
class SkyBuilder : public Component {
public:
  Ref<Object> cubemap;  ///< The middle of the sky; it carries the `RenderCubemap`.
  Ref<Object> skyDome;
  Ref<Renderer> sunHalo;
  Ref<Light> sunLight;
  Ref<Object> starField;
  Ref<Object> cloudTemplate;
  Ref<Object> cirrusTemplate;

  Vec2 cloudsGroups{10, 20};        ///< The fewest and the most groups.
  Vec2 cloudsNum{10, 20};           ///< The same for the puffs of a group.
  Vec3 cloudsGroupPos{50, 10, 50};  ///< How far the groups spread in x and z, and their height.
  Vec3 cloudsGroupSize{33, 5, 22};  ///< How far the puffs stray from their group.
  Vec2 cloudsSize{5, 22};

  /// Also aims the sun's light. Call `Ambient::LightScene` first: the sky is painted in those colours.
  void Build(const Ambient& amb, float sunYaw);
  void RemoveDome();

private:
  void PlaceSun(const Ambient& amb, float yaw);
  Task GenerateStars(bool shown);
  void GenerateClouds(const Ambient& amb);
  void AddCloud(Object& group, Color tint);
  void AddCirrus(Object& parent);
};
