#include "models/land/ThinParts.h"

#include <map>
#include <numeric>

#include "engine/render/Graphics.h"
#include "models/land/Masonry.h"

namespace {

constexpr float kShortestPost = 2;
constexpr float kSmallestPlant = 4;  // Of the thinnest part that is drawn.

/// A face or a rounded surface, which stays or goes whole: a wall, a shutter, a mast.
struct Part {
  std::vector<int> corners;
  Vec3 middle, along;  ///< The second is its longest direction.
  float length = 0, width = 0;
  bool grows = false;  ///< Plants are cut out of whole pictures, and so are never thin, only small.

  /// Whatever is slender and steep holds something up, but for balusters and the like.
  bool IsPost() const { return std::abs(along.y) > 0.5f && length > std::max(4 * width, kShortestPost); }

  /// A corner where it lies once the part is no slimmer than that.
  Vec3 Thickened(Vec3 corner, float radius) const {
    const Vec3 onAxis = middle + along * Dot(corner - middle, along), out = corner - onAxis;
    return Length(out) > 0.001f && Length(out) < radius ? onAxis + Normalize(out) * radius : corner;
  }
};

/// Of a cloud of points about the origin, and at right angles to `unlike`.
Vec3 LongestDirection(const std::vector<Vec3>& points, Vec3 unlike) {
  constexpr int kSteps = 12;
  const auto across = [&](Vec3 point) { return point - unlike * Dot(point, unlike); };
  // Whatever is as long as it is wide, like a lid, keeps the direction that the search begins with.
  Vec3 direction;
  for (const Vec3& point : points)
    if (Length(across(point)) > Length(direction)) direction = across(point);
  direction = Normalize(direction);
  for (int i = 0; i < kSteps; ++i) {
    Vec3 pull;
    for (const Vec3& point : points) pull += point * Dot(point, direction);
    pull = across(pull);
    if (Length(pull) > 1e-6f) direction = Normalize(pull);
  }
  return direction;
}

float ExtentAlong(const std::vector<Vec3>& points, Vec3 direction) {
  const auto along = [&](Vec3 point) { return Dot(point, direction); };
  const auto [least, most] = std::ranges::minmax(points, {}, along);
  return along(most) - along(least);
}

void Measure(Part& part, const Mesh& mesh) {
  std::vector<Vec3> points;
  for (const int corner : part.corners) part.middle += mesh.vertices[corner] / float(part.corners.size());
  for (const int corner : part.corners) points.push_back(mesh.vertices[corner] - part.middle);
  part.along = LongestDirection(points, kZero);
  part.length = ExtentAlong(points, part.along);
  part.width = ExtentAlong(points, LongestDirection(points, part.along));
}

std::vector<Part> FindParts(const Mesh& mesh) {
  std::vector<int> leader(mesh.vertices.size());
  std::iota(leader.begin(), leader.end(), 0);
  const auto find = [&](int corner) {
    while (leader[corner] != corner) corner = leader[corner] = leader[leader[corner]];
    return corner;
  };
  for (const std::vector<int>& triangles : mesh.submeshes)
    for (size_t i = 0; i < triangles.size(); ++i) leader[find(triangles[i])] = find(triangles[i - i % 3]);

  std::map<int, Part> parts;
  for (int i = 0; i < int(leader.size()); ++i) parts[find(i)].corners.push_back(i);
  if (mesh.submeshes.size() > Masonry::kPlants)
    for (const int corner : mesh.submeshes[Masonry::kPlants]) parts[find(corner)].grows = true;
  std::vector<Part> found;
  for (auto& [first, part] : parts) {
    if (part.grows) {
      Bounds bounds{mesh.vertices[first], mesh.vertices[first]};
      for (const int corner : part.corners) bounds.Enclose(mesh.vertices[corner]);
      part.length = Length(bounds.Size());
    } else {
      Measure(part, mesh);
    }
    found.push_back(std::move(part));
  }
  return found;
}

/// What is left of a mesh once nothing thinner than `metres` can be made out. Posts are drawn that thick instead, or
/// whatever they hold up would hang in the air.
std::shared_ptr<Mesh> WithoutThinParts(const Mesh& mesh, const std::vector<Part>& parts, float metres) {
  auto rest = std::make_shared<Mesh>();
  std::vector<int> moved(mesh.vertices.size(), -1);
  for (const Part& part : parts) {
    if (part.grows && part.length < kSmallestPlant * metres) continue;
    const bool thin = !part.grows && part.width < metres;
    if (thin && !part.IsPost()) continue;
    for (const int corner : part.corners) {
      moved[corner] = int(rest->vertices.size());
      rest->vertices.push_back(thin ? part.Thickened(mesh.vertices[corner], 0.6f * metres) : mesh.vertices[corner]);
      rest->normals.push_back(mesh.normals[corner]);
      rest->uv.push_back(mesh.uv[corner]);
      rest->colors.push_back(mesh.colors[corner]);
      if (!mesh.uv2.empty()) rest->uv2.push_back(mesh.uv2[corner]);
    }
  }
  for (int submesh = 0; submesh < int(mesh.submeshes.size()); ++submesh)
    for (const int corner : mesh.submeshes[submesh])
      if (moved[corner] >= 0) rest->Triangles(submesh).push_back(moved[corner]);
  rest->Apply();
  return rest;
}

}  // namespace

void Masonry::AddCoarse(const std::shared_ptr<Mesh>& mesh) {
  constexpr std::pair<float, float> kThinnestFrom[] = {{0.2f, 105}, {0.45f, 200}, {0.8f, 320}};
  // Vertices are dear only without a graphics card, which may also have the finer screen.
  const float reach = Graphics::IsSoftware() ? 1 : 4;
  const std::vector<Part> parts = FindParts(*mesh);
  std::shared_ptr<Mesh> finer = mesh;
  for (const auto& [metres, distance] : kThinnestFrom)
    finer = MeshBuilder::Link(finer, distance * reach, WithoutThinParts(*mesh, parts, metres))->coarse;
}
