/*
 * Raises the island from the area's number, then scatters the start markers by casts against its
 * colliders, which is why the placing waits until they have settled. Each marker is sought from an
 * earlier one: the cargo on the shore, the player around the cargo, reefs and enemy around the
 * player.
 */
#include "world/areas/Location_GenerateIsland.h"

#include "ships/flotsam/Reef.h"
#include "state/Player.h"
#include "world/areas/Soundings.h"

COMPONENT(Location_GenerateIsland, FIELDS(island, startPlayer, startEnemy, startCargo, reefNum));

namespace {

// In metres.
constexpr float kSearchLimit = 3000, kSearchStep = 50;
constexpr float kCargoClearance = 20;
constexpr float kPlayerDistance = 200, kPlayerClearance = 100;
constexpr float kReefDistance = 300, kReefClearance = 50;
constexpr float kEnemyDistance = 300, kEnemyClearance = 300, kFarthestEnemy = 500;

constexpr int kFirstDayOfReefs = 11;
constexpr int kEnemyTries = 100;

}  // namespace

void Location_GenerateIsland::OnCreated() {
  island->Send("SetSeed", Player::area);
  island->Send("InitRandom");
  // Has to follow InitRandom, which seeds the shared generator itself and would make the markers
  // fall alike on every visit.
  Soundings::ReseedFromClock();
  StartTask(InitYielded());
}

Task Location_GenerateIsland::InitYielded() {
  co_await Soundings::LetAreaSettle();
  PlaceCargoAndPlayer();
  if (Player::day >= kFirstDayOfReefs) PlaceReefs();
  // Places the enemy up to 100 times and moves cargo and player at most 99 times in between.
  // PlaceEnemy comes first in the condition, so even the last move is followed by a new place for
  // him.
  for (int tries = 1; !PlaceEnemy() && tries < kEnemyTries; ++tries) PlaceCargoAndPlayer();
}

void Location_GenerateIsland::PlaceCargoAndPlayer() {
  startCargo->SetPosition(GetCrateRandomPointAround(object->Position(), kCargoClearance));
  startPlayer->SetPosition(GetFreeRandomPointAround(startCargo->Position(), kPlayerDistance, kPlayerClearance));
}

void Location_GenerateIsland::PlaceReefs() {
  const Vec3 start = startPlayer->Position();
  // Area 15 gives 15 % 9 = 6, hence 4 reefs.
  for (int i = 0; i < reefNum[size_t(Player::area) % reefNum.size()]; ++i) {
    const Vec3 spot = GetFreeRandomPointAround(start, kReefDistance, kReefClearance);
    // A failed search hands back `start`, and a reef there would sit on the player.
    if (spot != start && spot != kZero) Reef::Create(spot);
  }
}

bool Location_GenerateIsland::PlaceEnemy() {
  startEnemy->SetPosition(GetFreeRandomPointAround(startPlayer->Position(), kEnemyDistance, kEnemyClearance));
  return Distance(startEnemy->Position(), startPlayer->Position()) <= kFarthestEnemy;
}

Vec3 Location_GenerateIsland::GetFreeRandomPointAround(Vec3 pos, float searchRadius, float sphereRadius) {
  // One draw gives a cross of four headings: (0.6, 0, 0.8) is square to (0.8, 0, -0.6). The
  // nearest ring with a free arm wins.
  const Vec3 ahead = GetRandomPointAround(kZero, 1), abeam(ahead.z, 0, -ahead.x);
  for (; searchRadius < kSearchLimit; searchRadius += kSearchStep) {
    for (const Vec3& direction : {ahead, -ahead, abeam, -abeam}) {
      const Vec3 spot = WithY(pos + direction * searchRadius, 0);
      if (Soundings::IsOpenWater(spot, sphereRadius)) return spot;
    }
  }
  Log::Error("Trafiony w wyspe");
  return pos;
}

Vec3 Location_GenerateIsland::GetRandomPointAround(Vec3 pos, float radius) {
  Vec3 direction = Soundings::DrawQuadrantDirection();
  direction.x *= Soundings::DrawSign();
  direction.z *= Soundings::DrawSign();
  return pos + direction * radius;
}

Vec3 Location_GenerateIsland::GetCrateRandomPointAround(Vec3 pos, float sphereR) {
  // The sphere starts 3000 m out and travels inwards to `pos`, so it stops at the outermost thing
  // on that heading.
  return Soundings::Landfall(GetRandomPointAround(pos, kSearchLimit), pos, sphereR, kSearchLimit).value_or(pos);
}
