/*
 * Raises the town's island from one seed, readies the fort if there is one and, once the colliders
 * have settled, places the two starts. The defenders are sought off the fort and the attackers off
 * the defenders, so their order is fixed. During a match SeedFor hands the same seed to objects
 * below this area, and it falls back on the player's area for others.
 */
#include "world/areas/Location_GenerateTownIsland.h"

#include "engine/render/Texture.h"
#include "match/MultiplayerGame.h"
#include "sea/forts/FortGenerator.h"
#include "state/Player.h"
#include "world/areas/Soundings.h"

COMPONENT(Location_GenerateTownIsland, FIELDS(island, hmap, startEnemy, startPlayerAttack, startPlayer, fort));

namespace {

// In metres.
constexpr float kSearchLimit = 3000, kSearchStep = 20;
constexpr float kDefenderDistance = 100, kDefenderClearance = 250;
constexpr float kAttackerDistance = 250, kAttackerClearance = 150, kAttackerMarkerDepth = 40;

}  // namespace

void Location_GenerateTownIsland::OnCreated() {
  seed = MultiplayerGame::instance ? MultiplayerGame::instance->Rand() : Player::area;
  island->Send("SetSeed", seed);
  // Needs at least one height map. The cast keeps a negative seed from giving a negative index.
  island->Send("SetHMap", hmap[size_t(seed) % hmap.size()]);
  island->Send("InitRandom");
  if (fort) fort->Init();
  Soundings::ReseedFromClock();
  StartTask(InitYielded());
}

int Location_GenerateTownIsland::SeedFor(const Object& object) {
  const auto* port = MultiplayerGame::instance ? object.GetInParents<Location_GenerateTownIsland>() : nullptr;
  return port ? port->seed : Player::area;
}

Task Location_GenerateTownIsland::InitYielded() {
  co_await Soundings::LetAreaSettle();
  const Vec3 centre = (fort ? fort->object : object)->Position();
  startEnemy->SetPosition(GetFreeRandomPointAround(centre, kDefenderDistance, kDefenderClearance));
  const Vec3 offing = GetFreeRandomPointAround(startEnemy->Position(), kAttackerDistance, kAttackerClearance);
  startPlayerAttack->SetPosition(offing - kUp * kAttackerMarkerDepth);
}

Vec3 Location_GenerateTownIsland::GetFreeRandomPointAround(Vec3 pos, float searchRadius, float sphereRadius) {
  // A single heading, within about 63 degrees of +z on either side: a draw of 2 gives (0.89, 0,
  // 0.45).
  const Vec3 seaward = Normalize(Vec3(Random::Range(-2.0f, 2.0f), 0, 1));
  for (; searchRadius < kSearchLimit; searchRadius += kSearchStep) {
    const Vec3 spot = WithY(pos + seaward * searchRadius, 0);
    if (Soundings::IsOpenWater(spot, sphereRadius)) return spot;
  }
  Log::Error("Trafiony w wyspe");
  return pos;
}
