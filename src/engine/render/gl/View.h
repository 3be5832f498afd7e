#pragma once

#include <array>
#include <optional>
#include <vector>

#include "engine/render/Properties.h"
#include "engine/scene/Layers.h"

class Material;
class ShadowMap;

/// Everything that one pass over the scene has in common: the eye, the lens and the light.
struct View {
  static constexpr int kMaxPointLights = 4;

  void Aim(const Mat4& eyeToWorld, const Mat4& projection) {
    eye = eyeToWorld;
    worldToEye = glm::inverse(eye);
    viewProjection = projection * worldToEye;
  }

  Mat4 eye;
  Mat4 worldToEye;
  Mat4 viewProjection;
  /// The area drawn into, in whole pixels.
  Rect pixels;
  bool orthographic = false;
  /// The projection turns the picture over, and with it the winding.
  bool upsideDown = false;
  LayerMask layers;
  /// If set, only materials in which this is not 0 are drawn, and only on renderers whose first is one.
  std::optional<PropertyName> only;
  /// If set, it takes the place of every opaque material.
  const Material* standIn = nullptr;
  /// Multiplies distances when a level of detail is chosen.
  float remoteness = 1;
  /// Nearer things are drawn in the detail that they have at this distance.
  float leastDistance = 0;
  /// What measures less than this share of its distance is left out.
  float leastSize = 0;

  /// These go before the globals, but after a material's own.
  Properties properties;
  std::array<Vec4, kMaxPointLights> lightPositions;
  std::array<Vec4, kMaxPointLights> lightColors;
  std::vector<const ShadowMap*> shadowMaps;
};
