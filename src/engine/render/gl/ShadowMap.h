#pragma once

#include <string>

#include "engine/render/gl/GlName.h"
#include "engine/render/gl/View.h"

/// How deep the sun sees into a patch of the world. To shaders it is a `sampler2DShadow` of its name, with the vectors
/// <name>X, <name>Y and <name>Z, which turn a place in the world into a place in the map.
class ShadowMap {
public:
  ShadowMap(std::string name, int size);

  /// Covers the level ground within `reach` of `middle`, and what stands up to `height` on it.
  void Aim(Vec3 sunDirection, Vec3 middle, float reach, float height);
  /// Binds the map for drawing, and returns `camera` with the sun's lens.
  View Begin(const View& camera) const;
  void ShowIn(View& view) const;

  /// Binds the view's map of that name, or a blank one.
  static void Bind(const View& view, PropertyName name);
  bool IsAlive() const { return texture.IsAlive(); }

private:
  std::string name;
  int size;
  Vec3 right = kRight;
  Mat4 viewProjection{1};
  GlName texture{GlName::texture};
  GlName framebuffer{GlName::framebuffer};
};
