/*
 * Builds one mesh of bushes and rocks around the low-lying palms among those nearest to the
 * camera. It walks the generator's sorted list, throws a few spots downhill from each palm, and
 * probes the ground there to decide between a bush, rocks or nothing. The list must be sorted
 * before the call. Its own random stream leaves the game's draws undisturbed.
 */
#include "world/palms/Undergrowth.h"

#include <bit>

#include "engine/core/Random.h"
#include "engine/render/Renderer.h"
#include "world/areas/Soundings.h"
#include "world/palms/PalmGenerator.h"
#include "world/palms/PalmScatter.h"

COMPONENT(Undergrowth);

namespace {

// At most 780 pictures, or 3120 vertices.
constexpr int kPalms = 260, kPerPalm = 3;

// In metres.
constexpr float kShoreUpTo = 20;
constexpr float kReach = 26, kStray = 9;
constexpr float kProbeHeight = 260, kLowestFoot = 0.4f, kRocksBelow = 2.2f;

constexpr int kBush = 5;
constexpr float kBushShare = 0.33f;  // Of the height of its cell in the atlas.
// Foot corners first, as AddPicture lays its vertices. The bush fills its cell from 0.5 up to
// 0.665, so the rocks, from 0.669, lie just above it in the same cell.
constexpr std::array<Vec2, 4> kRocks{{{0.677f, 0.669f}, {0.872f, 0.669f}, {0.677f, 0.73f}, {0.872f, 0.73f}}};

/// A sliver, which the shader opens towards the camera; see `shaders/palm.glsl`.
void AddPicture(Mesh& mesh, Vec3 foot, float height, float width, const std::array<Vec2, 4>& uv) {
  const int first = int(mesh.vertices.size());
  const Vec3 sliver = kRight * 0.1f, top = foot + kUp * height;
  mesh.vertices.insert(mesh.vertices.end(), {foot + sliver, foot - sliver, top + sliver, top - sliver});
  mesh.uv.insert(mesh.uv.end(), uv.begin(), uv.end());
  // Alpha is 1 on the right and 0 on the left, in step with the vertices above.
  for (const float side : {1.0f, 0.0f, 1.0f, 0.0f}) mesh.colors.emplace_back(width, 1, 1, side);
  for (const int corner : {0, 3, 1, 0, 2, 3}) mesh.Triangles().push_back(first + corner);
}

}  // namespace

void Undergrowth::Cover(const PalmGenerator& grove) {
  auto& renderer = object->Require<Renderer>();
  renderer.mesh = std::make_shared<Mesh>();
  Mesh& mesh = *renderer.mesh;
  const Vec3 origin = grove.object->Position();
  // Counts down so that the farthest palm is drawn first and nearer pictures cover it. With no
  // palms it starts at -1 and the mesh stays empty.
  for (int rank = std::min(kPalms, int(grove.palmSortedIdx.size())) - 1; rank >= 0; --rank) {
    const int palm = grove.palmSortedIdx[size_t(rank)];
    const Vec3 foot = grove.palmPos[size_t(palm)], slope = grove.palmNormal[size_t(palm)];
    if (foot.y + origin.y > kShoreUpTo) continue;
    // A palm that is planted again has the same size, and so the same bushes.
    RandomStream random(std::bit_cast<int>(grove.palmSI[size_t(palm)].x));
    for (int i = 0; i < kPerPalm; ++i) {
      // All five numbers are drawn before a spot can be rejected, so a miss does not change the
      // spots after it.
      const float downhill = random.Range(0.0f, kReach);
      const float east = random.Range(-kStray, kStray);
      const float north = random.Range(-kStray, kStray);
      const float height = random.Range(1.0f, 3.3f);
      const float breadth = random.Range(1.2f, 2.0f);
      const Vec3 spot = origin + foot + Normalize(WithY(slope, 0)) * downhill + Vec3(east, 0, north);
      // The probe ends at a height of 0.4, so lower ground gets nothing.
      const std::optional<RayHit> ground = Soundings::Below(WithY(spot, kProbeHeight), kProbeHeight - kLowestFoot);
      if (!ground || ground->object->tag != "Island") continue;
      const bool rocks = ground->point.y < kRocksBelow;
      // With height 2 and breadth 1.5 a bush is 2 high and 3 wide; rocks are 1.2 high and just as
      // wide.
      AddPicture(mesh, ground->point - origin, rocks ? 0.6f * height : height, breadth * height,
                 rocks ? kRocks : PalmPictureUv(kBush, kBushShare));
    }
  }
  mesh.RecalculateNormals();
  mesh.Apply();
}
