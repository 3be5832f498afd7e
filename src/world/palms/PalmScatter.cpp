#include "world/palms/PalmScatter.h"

#include "sea/camera/CameraMovement.h"
#include "world/areas/Soundings.h"

namespace {

// The probe stops short of the sea, so that nothing grows on the wet sand.
constexpr float kProbeHeight = 260, kProbeLength = 255;

}  // namespace

void ScatterPalms(const Bounds& bounds, const PalmGround& ground, const std::function<void(const RayHit&)>& plant) {
  const float spread = ground.spread;
  int room = int(bounds.Size().x / spread * bounds.Size().z / spread);
  for (float x = bounds.min.x; x < bounds.max.x - spread; x += spread) {
    for (float z = bounds.min.z; z < bounds.max.z - spread; z += spread) {
      Vec3 probe(x, kProbeHeight, z);
      probe.x += Random::Range(-spread / 2, spread / 2);
      probe.z += Random::Range(-spread / 2, spread / 2);
      const std::optional<RayHit> hit = Soundings::Below(probe, kProbeLength);
      if (!hit) {
        if (ground.hurryOverSea) z += spread;
      } else if (hit->object->tag == "Island" && hit->normal.y > ground.leastLevelness && hit->point.y < ground.treeLine) {
        plant(*hit);
        if (--room <= 0) return;
      }
    }
  }
}

std::array<Vec2, 4> PalmPictureUv(int kind, float height) {
  const Vec2 corner(float(kind % 3) / 3, float(kind / 3) * 0.5f), size(0.333f, 0.5f * height);
  return {corner, corner + Vec2(size.x, 0), corner + Vec2(0, size.y), corner + size};
}

Vec3 PalmViewpoint() { return CameraMovement::t ? CameraMovement::t->Position() : kZero; }
