#pragma once

#include "engine/render/Renderer.h"

/// A ribbon through some points that always faces the camera: a course on the chart, a bolt of
/// lightning, the arc of a shot. The texture's u runs from 0 to 1 along it.
///
///     <Line points="0 0, 2 1, 4 0" width="0.05" color="ink"/>
class Line : public Renderer {
public:
  std::vector<Vec3> points;
  float width = 0.1f;  ///< In world units.
  std::optional<float> endWidth;
  Color startColor = kWhite;
  Color endColor = kWhite;

  Bounds LocalBounds() const override;
  Bounds WorldBounds() const override;

private:
  const Mesh* Geometry(const Mat4& eye, float distance) override;
  bool IsInWorldSpace() const override { return true; }
  const char* DefaultMaterial() const override { return "ui"; }
  Vec3 WorldPoint(size_t index) const;

  Mesh ribbon;
};
