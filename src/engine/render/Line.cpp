/*
 * Builds a ribbon that faces the given eye from a list of points, and works out its bounds in
 * world space, where its vertices already lie.
 */
#include "engine/render/Line.h"

#include "engine/scene/Reflection.h"

COMPONENT(Line, BASE(Renderer), FIELDS(points, width, endWidth, startColor, endColor));

Vec3 Line::WorldPoint(size_t index) const { return object->ToWorld(points[index]); }

Bounds Line::WorldBounds() const {
  const Vec3 thickness(std::max(width, endWidth.value_or(0)));
  // Starts at the first point, because starting at zero would stretch the bounds to the world's
  // origin.
  Bounds bounds =
      points.empty() ? Bounds::FromCenter(object->Position(), kZero) : Bounds::FromCenter(WorldPoint(0), kZero);
  for (size_t i = 0; i < points.size(); ++i) bounds.Enclose(Bounds::FromCenter(WorldPoint(i), thickness));
  return bounds;
}

Bounds Line::LocalBounds() const { return WorldBounds().Transformed(glm::inverse(object->WorldMatrix())); }

// Gives each point two vertices, half a width to either side, at right angles to both the path and
// the eye's third axis. Three points make vertices 0 to 5 and two cells, at a = 0 and a = 2.
const Mesh* Line::Geometry(const Mat4& eye, float) {
  const int last = int(points.size()) - 1;
  if (last < 1) return nullptr;
  ribbon.Clear();
  for (int i = 0; i <= last; ++i) {
    const float along = float(i) / last;
    const Vec3 heading = WorldPoint(std::min(i + 1, last)) - WorldPoint(std::max(i - 1, 0));
    const Vec3 side = Normalize(Cross(Vec3(eye[2]), Normalize(heading))) * Lerp(width, endWidth.value_or(width), along);
    for (const float across : {0.0f, 1.0f}) {
      ribbon.vertices.push_back(WorldPoint(i) + side * (across - 0.5f));
      ribbon.uv.emplace_back(along, across);
      ribbon.colors.push_back(Lerp(startColor, endColor, along));
    }
  }
  std::vector<int>& triangles = ribbon.Triangles();
  for (int a = 0; a < 2 * last; a += 2) triangles.insert(triangles.end(), {a, a + 1, a + 3, a, a + 3, a + 2});
  ribbon.Apply();
  return &ribbon;
}
