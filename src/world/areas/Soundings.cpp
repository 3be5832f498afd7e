#include "world/areas/Soundings.h"

namespace {

constexpr float kAboveAllLand = 500;
constexpr float kBelowAllLand = 100;

/// The room that a ship needs before she has way on her: to the nearest ground, and to the nearest of anything.
constexpr float kBerthSeaRoom = 40, kBerthRoom = 20;
constexpr float kBerthSearch = 1500, kBerthStep = 25, kBerthBearings = 12;

LayerMask WorldLayers() { return LayerMask::All().Without(Layers::Mask("MUI") | Layers::Mask("Sky")); }

/// The room that a large ship needs, as the radius and the height of a ball that rolls ahead of her.
constexpr float kHullRadius = 12, kHullHeight = 4;
/// Whoever lies close to a shore can be reached as well.
constexpr float kWithinHail = 50;

LayerMask Reefs() {
  static const LayerMask reefs = Layers::Mask("Reefs");
  return reefs;
}

LayerMask Ground() {
  static const LayerMask ground = Layers::Mask("Island") | Reefs();
  return ground;
}

bool IsClear(Vec3 spot, float clearance, LayerMask of) {
  const float top = clearance + kAboveAllLand;
  return !Physics::SphereCast({WithY(spot, top), -kUp}, clearance, top + kBelowAllLand, of);
}

}  // namespace

std::optional<RayHit> Soundings::Below(Vec3 point, float reach) {
  return Physics::Raycast({point, -kUp}, reach, WorldLayers());
}

bool Soundings::IsOpenWater(Vec3 spot, float clearance) { return IsClear(spot, clearance, WorldLayers()); }

bool Soundings::IsShoal(Vec3 spot, float draught) {
  return Physics::Raycast({WithY(spot, kAboveAllLand), -kUp}, kAboveAllLand + draught, Ground()).has_value();
}

bool Soundings::IsOpenWay(Vec3 from, Vec3 to) {
  const Vec3 way = WithY(to - from, 0);
  const float reach = Length(way) - kWithinHail;
  return reach <= 0 || !Physics::SphereCast({WithY(from, kHullHeight), Normalize(way)}, kHullRadius, reach, Ground());
}

Vec3 Soundings::BerthNear(Vec3 wanted, Vec3 meet, float keepOff) {
  const Vec3 way = WithY(meet - wanted, 0), toward = way == kZero ? kForward : Normalize(way);
  std::optional<Vec3> landlocked;
  for (float distance = 0; distance < kBerthSearch; distance += kBerthStep) {
    for (float bearing = 0; bearing < 360; bearing += 360 / kBerthBearings) {
      const Vec3 spot = WithY(wanted, 0) + Euler(0, bearing, 0) * toward * distance;
      const bool floats = Distance(spot, WithY(meet, 0)) >= keepOff && IsClear(spot, kBerthSeaRoom, Ground()) &&
                          IsOpenWater(spot, kBerthRoom);
      if (floats && IsOpenWay(spot, meet)) return spot;
      if (floats && !landlocked) landlocked = spot;
      if (distance == 0) break;
    }
  }
  return landlocked.value_or(wanted);
}

float Soundings::ReefAhead(Vec3 from, Vec3 way, float width, float room, float draught, float reach) {
  const float radius = width / 2 + room;
  // So deep that the ball is as wide as the keel where the keel ends: a low peak would slip by under its curve.
  const float height = std::sqrt(Square(radius) - Square(width / 2)) - draught;
  const std::optional<RayHit> hit = Physics::SphereCast({WithY(from, height), way}, radius, reach, Reefs());
  return hit ? hit->distance : reach;
}

std::optional<Vec3> Soundings::Landfall(Vec3 from, Vec3 toward, float radius, float reach) {
  const Ray course{WithY(from, 0), Normalize(WithY(toward - from, 0))};
  const std::optional<RayHit> hit = Physics::SphereCast(course, radius, reach, WorldLayers());
  return hit ? std::optional(WithY(hit->point, 0)) : std::nullopt;
}

Vec3 Soundings::DrawQuadrantDirection() {
  const float x = Random::Range(1.0f, 100.0f);
  const float z = Random::Range(1.0f, 100.0f);
  return Normalize(Vec3(x, 0, z));
}

float Soundings::DrawSign() { return Random::Range(0, 2) == 1 ? -1.0f : 1.0f; }

void Soundings::ReseedFromClock() { Random::Seed(TruncateToInt(Time::Now())); }

Task Soundings::LetAreaSettle() {
  co_await PhysicsStep();
  co_await PhysicsStep();
  co_await NextFrame();
}
