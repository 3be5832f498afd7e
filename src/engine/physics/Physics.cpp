/*
 * Casts rays and spheres through the collider index, and runs the physics step. Both refresh the
 * index first. A step then moves the bodies, refreshes again so that triggers are detected at the
 * new places, and calls the hooks only when all moving is done.
 */
#include "engine/physics/Physics.h"

#include "engine/Engine.h"
#include "engine/physics/ColliderIndex.h"
#include "engine/physics/Solids.h"
#include "engine/physics/Triggers.h"

namespace Physics {

std::optional<RayHit> Raycast(const Ray& ray, float maxDistance, LayerMask layers) {
  return SphereCast(ray, 0, maxDistance, layers);
}

std::optional<RayHit> SphereCast(const Ray& ray, float radius, float maxDistance, LayerMask layers) {
  constexpr float kLongestCast = 1e5f;
  const Ray way{ray.origin, Normalize(ray.direction)};
  // An infinite `maxDistance` would give an infinite end point, which the next check turns into a
  // miss.
  float reach = std::min(maxDistance, kLongestCast);
  if (!IsFinite(way.At(reach)) || way.direction == kZero) return std::nullopt;

  ColliderIndex& index = ColliderIndex::Shared();
  index.Refresh();
  const Bounds region = SweptBounds({way.origin - radius, way.origin + radius}, way.direction * reach);
  std::optional<RayHit> nearest;
  for (const IndexedCollider* entry : index.Near(region, layers)) {
    const std::optional<RayHit> hit = entry->shape.Sweep(way, radius, reach);
    // `reach` shrinks to the nearest hit so far, so on equal distances the lower serial wins.
    if (!hit || hit->distance == 0 || (nearest && hit->distance >= reach)) continue;
    nearest = hit;
    nearest->collider = entry->collider;
    nearest->object = entry->collider->object;
    reach = hit->distance;
  }
  return nearest;
}

void Step(float seconds) {
  static Solids solids;
  static Triggers triggers;
  ColliderIndex& index = ColliderIndex::Shared();
  index.Refresh();
  if (seconds <= 0) return;

  solids.Move(seconds);
  index.Refresh();
  triggers.Detect();
  solids.ReportContacts();
  triggers.Report();
}

}  // namespace Physics
