/*
 * Sets up a base's island from the area number, then picks random starts for the enemy and the
 * attacking player, and offers the same kind of search for crates. The starts are placed in a
 * task, so they are not final when `OnCreated` returns.
 */
#include "world/areas/Location_GenerateBase.h"

#include "engine/render/Texture.h"
#include "state/Player.h"
#include "world/areas/Soundings.h"

COMPONENT(Location_GenerateBase, FIELDS(island, startPlayer, startEnemy, startPlayerAttack, hmap));

namespace {

// In metres.
constexpr float kSearchLimit = 1200, kSearchStep = 50;
constexpr float kEnemyDistance = 400, kAttackerDistance = 200, kFleetClearance = 100;
constexpr float kCrateReach = 1000, kCrateClearance = 3.5f;

constexpr int kCrateTries = 34;

}  // namespace

void Location_GenerateBase::OnCreated() {
  island->Send("SetSeed", Player::area);
  // The same area gets the same entry: area 7 of 3 entries takes index 1. `hmap` must not be
  // empty.
  island->Send("SetHMap", hmap[size_t(Player::area) % hmap.size()]);
  island->Send("InitRandom");
  Soundings::ReseedFromClock();
  StartTask(InitYielded());
}

Task Location_GenerateBase::InitYielded() {
  co_await Soundings::LetAreaSettle();
  startEnemy->SetPosition(GetFreeRandomPointAround(startPlayer->Position(), kEnemyDistance, kFleetClearance));
  // Searches around the enemy's new position, so it has to come second.
  startPlayerAttack->SetPosition(GetFreeRandomPointAround(startEnemy->Position(), kAttackerDistance, kFleetClearance));
}

Vec3 Location_GenerateBase::GetFreeRandomPointAround(Vec3 pos, float startRadius, float sphereRadius) {
  // Makes one try per radius, so a start of 400 allows 16 tries, the last at 1150.
  for (; startRadius < kSearchLimit; startRadius += kSearchStep) {
    const Vec3 spot = WithY(GetRandomPointAround(pos, startRadius), 0);
    if (Soundings::IsOpenWater(spot, sphereRadius)) return spot;
  }
  return pos;
}

Vec3 Location_GenerateBase::GetRandomPointAround(Vec3 pos, float radius) {
  Vec3 direction = Soundings::DrawQuadrantDirection();
  // Only z is mirrored, which widens the quadrant to a half circle and leaves the side in x alone.
  direction.z *= Soundings::DrawSign();
  return pos + direction * radius;
}

Vec3 Location_GenerateBase::GetCrateRandomPointAround(Vec3 pos) {
  for (int i = 0; i < kCrateTries; ++i) {
    const Vec3 offing = GetRandomPointAround(pos, kCrateReach);
    if (const auto shore = Soundings::Landfall(offing, pos, kCrateClearance, kCrateReach)) return *shore;
  }
  return pos;
}
