/*
 * Splits a mesh's triangles into sides that face about the same way and lie in the same stretch of
 * its length, so that a whole side can be skipped when seen from behind. `Sort` reorders the
 * indices and makes the sides, `Enclose` gives each its bounds and a cone behind it, and `Faces`
 * tests an eye against that cone.
 */
#include "engine/render/gl/MeshSides.h"

#include <tuple>

namespace {

/// About the width of a house front.
constexpr float kMostMetres = 25;

// A triangle without area yields zero, which `Enclose` leaves out of the cone.
Vec3 NormalOf(const Mesh& mesh, const int* corners) {
  const Vec3 a = mesh.vertices[corners[0]];
  const Vec3 area = glm::cross(mesh.vertices[corners[1]] - a, mesh.vertices[corners[2]] - a);
  return glm::dot(area, area) > 0 ? glm::normalize(area) : kZero;
}

/// Tells apart what is level, and the walls and slopes that face each way.
int HeadingOf(Vec3 normal) {
  constexpr int kWays = 16;
  if (std::abs(normal.y) > 0.95f) return normal.y > 0 ? 0 : 1;
  // Adding `kWays` keeps the number positive before the remainder. A wall facing +x gives 4 + 16 =
  // 20, so way 4, and being upright it gets heading 2 + 4 + 16 = 22.
  const int way = RoundToInt(std::atan2(normal.x, normal.z) / (2 * kPi) * kWays + kWays) % kWays;
  return 2 + way + kWays * (normal.y > 0.2f ? 0 : normal.y > -0.2f ? 1 : 2);
}

}  // namespace

std::vector<MeshSide> MeshSide::Sort(std::vector<int>& indices, const Mesh& mesh) {
  struct Triangle {
    std::array<int, 3> corners;
    int heading, place;
  };
  const int longest = mesh.bounds.Size().x > mesh.bounds.Size().z ? 0 : 2;
  std::vector<Triangle> triangles;
  for (size_t i = 0; i + 2 < indices.size(); i += 3) {
    const int* corners = &indices[i];
    // The first corner alone places a triangle: 60 metres along is place 2.
    const float along = mesh.vertices[corners[0]][longest] - mesh.bounds.min[longest];
    triangles.push_back(
        {{corners[0], corners[1], corners[2]}, HeadingOf(NormalOf(mesh, corners)), int(along / kMostMetres)});
  }
  const auto sideOf = [](const Triangle& each) { return std::tuple(each.place, each.heading); };
  std::ranges::stable_sort(triangles, {}, sideOf);

  indices.clear();
  std::vector<MeshSide> sides;
  for (size_t i = 0; i < triangles.size(); ++i) {
    if (i == 0 || sideOf(triangles[i]) != sideOf(triangles[i - 1])) sides.emplace_back().first = int(indices.size());
    sides.back().count += 3;
    indices.insert(indices.end(), triangles[i].corners.begin(), triangles[i].corners.end());
  }
  // Sides refer to runs of the rewritten indices, so this waits until those are complete.
  for (MeshSide& side : sides) side.Enclose(indices, mesh);
  return sides;
}

void MeshSide::Enclose(const std::vector<int>& indices, const Mesh& mesh) {
  const int* corners = indices.data() + first;
  bounds = {mesh.vertices[corners[0]], mesh.vertices[corners[0]]};
  Vec3 sum = kZero;
  for (int i = 0; i < count; ++i) bounds.Enclose(mesh.vertices[corners[i]]);
  for (int i = 0; i < count; i += 3) sum += NormalOf(mesh, corners + i);
  if (glm::dot(sum, sum) == 0) return;

  // The apex lies behind the planes of all triangles, as far ahead as they allow.
  const Vec3 ahead = glm::normalize(sum);
  float leastFacing = 1, depth = -1e9f;
  for (int i = 0; i < count; i += 3) {
    const Vec3 normal = NormalOf(mesh, corners + i);
    if (normal == kZero) continue;
    const float facing = glm::dot(normal, ahead);
    // Triangles that turn too far from the common direction allow no useful cone, so its fields
    // keep their initial values.
    if (facing < 0.1f) return;
    leastFacing = std::min(leastFacing, facing);
    // This is how far back from the centre the apex must go to get behind this triangle's plane;
    // the largest such depth suits them all.
    depth = std::max(depth, glm::dot(bounds.Center() - mesh.vertices[corners[i]], normal) / facing);
  }
  apex = bounds.Center() - ahead * depth;
  behind = -ahead;
  // This is the sine of the widest angle between a normal and `ahead`: 0.8 gives 0.6, and a flat
  // side gives 0, making the cone the whole half-space behind it.
  cosine = std::sqrt(std::max(1 - Square(leastFacing), 0.0f));
}

// False only inside the cone, where every triangle shows its back. True does not promise that one
// is seen.
bool MeshSide::Faces(Vec3 eye) const {
  const Vec3 offset = eye - apex;
  return glm::dot(offset, behind) <= cosine * glm::length(offset);
}
