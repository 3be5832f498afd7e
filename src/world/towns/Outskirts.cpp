/*
 * Scatters cottages over a grid of plots around a town, fewer of them the farther out. A random
 * stream of its own, seeded from the area, decides which plots are taken, and rays cast from above
 * then reject those whose ground will not do.
 */
#include "world/towns/Outskirts.h"

#include "world/areas/Location_GenerateTownIsland.h"
#include "world/areas/Soundings.h"
#include "world/map/Location.h"
#include "world/map/Map.h"

COMPONENT(Outskirts, FIELDS(cottage));

namespace {

// In metres.
constexpr float kPlotSize = 21;
constexpr float kLeastReach = 120, kReachPerSize = 52;
constexpr float kLowestGround = 2.5f;
constexpr float kSurveyHeight = 300;

constexpr float kLeastLevelness = 0.86f;
constexpr float kDepthOfReach = 0.85f;  // A town spreads along its shore more readily than inland.

/// The ground at a spot, if it is dry, fairly level, and clear of the quay and terraces.
std::optional<Vec3> BuildingGround(Vec3 spot) {
  // The ray ends at 2.5 m, so lower ground goes unseen. The first thing it meets must be the
  // island itself, and a normal of 0.86 allows slopes of up to about 30 degrees.
  const auto survey = [](Vec3 point) {
    const std::optional<RayHit> hit = Soundings::Below(WithY(point, kSurveyHeight), kSurveyHeight - kLowestGround);
    return hit && hit->object->tag == "Island" && hit->normal.y > kLeastLevelness ? hit : std::nullopt;
  };
  for (const Vec3& edge : {kRight, -kRight, kForward})
    if (!survey(spot + edge * (0.4f * kPlotSize))) return std::nullopt;
  const std::optional<RayHit> middle = survey(spot);
  return middle ? std::optional(middle->point) : std::nullopt;
}

}  // namespace

Task Outskirts::Settle() {
  // TownGenerator waits one frame before it builds, so after two its quay and terraces are there
  // for the survey to hit.
  co_await Frames(2);  // The town itself comes first.
  const int seed = Location_GenerateTownIsland::SeedFor(*object);
  const Location* town = Map::GetLocation(seed);
  const float reach = kLeastReach + kReachPerSize * float(town ? town->size : eLocSize::med);
  RandomStream random(seed);
  for (float z = 0; z > -reach; z -= kPlotSize) {
    for (float x = -reach; x < reach; x += kPlotSize) {
      const float remoteness = Length(Vec2(x, z / kDepthOfReach)) / reach;
      // Halfway out a quarter of the plots stay empty; at the full reach practically all do.
      if (random.Value() < Square(remoteness)) continue;
      Vec3 spot = object->Position() + Vec3(x, 0, z);
      spot.x += random.Range(-0.2f, 0.2f) * kPlotSize;
      spot.z += random.Range(-0.2f, 0.2f) * kPlotSize;
      // All draws for a plot come before the test of its ground, so an unfit plot does not shift
      // the cottages after it.
      const float heading = random.Range(-20.0f, 20.0f) - 30 * x / reach;
      const Object& pattern = *cottage[size_t(random.Range(0, int(cottage.size())))];
      if (const auto ground = BuildingGround(spot))
        pattern.Clone(*ground, Euler(0, heading, 0), object)->SetActive(true);
    }
  }
  object->Send("MergeMeshNow");
}
