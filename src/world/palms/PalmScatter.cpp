#include "world/palms/PalmScatter.h"

#include "sea/camera/CameraMovement.h"
#include "world/areas/Soundings.h"

namespace {

// The probe stops short of the sea, so that nothing grows on the wet sand.
constexpr float kProbeHeight = 260, kProbeLength = 255;

constexpr int kRowsInFrame = 12;

int SeedOfCell(int x, int z) { return int(uint32_t(x) * 73856093U ^ uint32_t(z) * 19349663U); }

bool Suits(const RayHit& hit, const PalmGround& ground) {
  return hit.object->tag == "Island" && hit.normal.y > ground.leastLevelness && hit.point.y < ground.treeLine;
}

}  // namespace

Task ScatterPalms(Bounds bounds, PalmGround ground, std::function<void(const RayHit&)> plant) {
  // The raster is fixed to the world and each cell has its own seed, so that a shore rebuilt around a moving ship
  // grows the same trees again.
  const Vec3 origin = CameraMovement::worldOffset;
  const float spread = ground.spread;
  const glm::ivec3 first(glm::ceil((bounds.min - origin) / spread)), last(glm::floor((bounds.max - origin) / spread));
  for (int x = first.x; x < last.x; ++x) {
    if (ground.takesFrames && x % kRowsInFrame == 0) co_await NextFrame();
    const RandomStream before = Random::State();
    for (int z = first.z; z < last.z; ++z) {
      Random::Seed(SeedOfCell(x, z));
      Vec3 probe = WithY(origin + Vec3(x, 0, z) * spread, kProbeHeight);
      probe.x += Random::Range(-spread / 2, spread / 2);
      probe.z += Random::Range(-spread / 2, spread / 2);
      const std::optional<RayHit> hit = Soundings::Below(probe, kProbeLength);
      if (hit && Suits(*hit, ground)) plant(*hit);
      if (!hit && ground.hurryOverSea && z % 2 == 0) ++z;
    }
    Random::Restore(before);
  }
}

std::array<Vec2, 4> PalmPictureUv(int kind, float height) {
  const int row = kind / 3;
  const Vec2 corner(float(kind % 3) / 3, float(row) * 0.5f), size(0.333f, 0.5f * height);
  return {corner, corner + Vec2(size.x, 0), corner + Vec2(0, size.y), corner + size};
}

Vec3 PalmViewpoint() { return CameraMovement::t ? CameraMovement::t->Position() : kZero; }
