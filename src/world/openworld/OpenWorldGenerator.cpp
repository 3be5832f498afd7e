/*
 * Builds the scenery round the fleet and rebuilds it whenever the camera's world offset changes.
 * Start first works out the scales between metres, chart units and the coast texture, and then
 * builds once and puts the player on open water. Each build records the offset in shoreScenePos,
 * from which the shore and the markers for places take their positions. The static functions
 * answer questions about land and free water for other code.
 */
#include "world/openworld/OpenWorldGenerator.h"

#include <utility>

#include "sea/camera/CameraMovement.h"
#include "sea/controller/Mission_UI.h"
#include "state/Player.h"
#include "ui/sound/SoundManager.h"
#include "world/areas/Soundings.h"
#include "world/chart/ChartProjection.h"
#include "world/map/Location.h"
#include "world/map/Map.h"
#include "world/openworld/OpenWorld.h"
#include "world/openworld/OpenWorldEncounters.h"
#include "world/openworld/ShoreGenerator.h"

COMPONENT(OpenWorldGenerator, FIELDS(shore, startPlayer, encounters, shoreSize, mapSize));

namespace {

constexpr float kQuietSeconds = 10;
constexpr float kPlaceInSightMiles = 25;

// In metres.
constexpr float kSeaBed = -4;
constexpr float kStartSearchRadius = 1300, kStartClearance = 100;
constexpr float kAboveAllLand = 900;
constexpr float kFirstSearchRing = 10, kSearchRingStep = 50, kLeastClearance = 10;
// Applied after each failed pass over the rings. From 100 the room goes to 80, 64, 51.2 and so on
// to about 10.7, which makes eleven passes before the search gives up.
constexpr float kClearanceShrink = 0.8f;

constexpr std::array<Vec3, 8> kSearchDirections{{{-1, 0, 0},
                                                 {1, 0, 0},
                                                 {0, 0, -1},
                                                 {0, 0, 1},
                                                 {-0.7f, 0, 0.7f},
                                                 {-0.7f, 0, -0.7f},
                                                 {0.7f, 0, 0.7f},
                                                 {0.7f, 0, -0.7f}}};

Vec2 ToVec2(ChartProjection::Point point) { return {point.x, point.y}; }

const char* ModelOf(const Location* place) {
  if (!place || place->type != eLoc::town) return "Area/OpenWorldIsland";
  return place->hiddenTown ? "Area/OpenWorldTownHidden" : "Area/OpenWorldTown";
}

}  // namespace

void OpenWorldGenerator::OnCreated() {
  instance = this;
  startScriptTime = Time::Now();
  // Taking the id also clears it, so the island stands for this one voyage unless the id is set
  // again.
  prevTreasureIslandId = std::exchange(s_prevTreasureIslandId, 0);
}

/// Not at creation: the colliders of the shore wake after this component.
void OpenWorldGenerator::Start() {
  Calibrate();
  Generate();
  startPlayer->SetPosition(GetFreeRandomPointAround(kZero, kStartSearchRadius, kStartClearance));
}

void OpenWorldGenerator::Update() {
  // Generate stores the offset it built for, which keeps this quiet until the next shift.
  if (CameraMovement::worldOffset == shoreScenePos) return;
  Generate();
  encounters->GenerateWreck();
}

void OpenWorldGenerator::Announce(eSoundFX sound) const {
  if (Time::Now() - startScriptTime > kQuietSeconds) SoundManager::Play(sound);
}

// Must run before the first build, since Show divides by mapMulUI. The texture scale is the mean
// of the two axes. With the default sizes a metre is 0.3 / 2000 = 0.00015 of the texture, so a
// mapMul of 0.1 would give 0.0015 chart units to a metre.
void OpenWorldGenerator::Calibrate() {
  using namespace ChartProjection;
  const Vec2 scale = (ToVec2(kRecife.uv) - ToVec2(kNewOrleans.uv)) / OpenWorld::PositionFromLocation(kRecife.area);
  mapMul = (scale.x + scale.y) / 2;
  mapMulUI = mapSize / (shoreSize * mapMul);
}

void OpenWorldGenerator::Generate() {
  shoreScenePos = CameraMovement::worldOffset;
  GenerateShore();
  GenerateNearestPlace();
  GenerateTreasureIsland();
  // Palms come after the markers, because they root on whatever models are active at that moment.
  shore->GeneratePalms();
  Mission_UI::EnableMap();
}

void OpenWorldGenerator::GenerateShore() {
  // The mesh moves by whole cells, so that a hill keeps its shape from one build to the next.
  const float cell = shoreSize / float(shore->segments);
  const Vec2 start(shoreScenePos.x, shoreScenePos.z);
  // With 2000 metres and 10 segments a cell is 200. At a start.x of -730 the quotient 3.65 rounds
  // to 4, so travelled.x is 800 and the mesh lies at 70, never more than half a cell from the
  // origin.
  const Vec2 travelled = glm::round(-start / cell) * cell;
  shore->object->SetPosition({start.x + travelled.x, kSeaBed, start.y + travelled.y});

  const Vec2 startOnTexture =
      OpenWorld::PositionFromLocation(Player::area) * mapMul + ToVec2(ChartProjection::kNewOrleans.uv);
  shore->center = startOnTexture + travelled * (mapSize / shoreSize);
  shore->scaleXZ = mapSize;
  shore->size = shoreSize;
  // The noise spans the mesh once, so it has to slide by the same share as the mesh has moved: 800
  // of 2000 metres is 0.4, or four cells of ten. Otherwise the hills would change at each step.
  shore->rOffset = travelled / shoreSize;
  const int faces = shore->GenerateGround();
  // The count starts at -1, so land that is there in the first build is not called out. After that
  // the call comes only when open sea gives way to land.
  if (std::exchange(lastShoreMeshFaces, faces) == 0 && faces > 0) Announce(eSoundFX::land_ho);
}

void OpenWorldGenerator::GenerateNearestPlace() {
  Location* place = Map::FindNearestLocationToPlayerPosition(kPlaceInSightMiles);
  // With nothing in sight the place where the voyage began is shown instead. It gets no call when
  // it is too far off, since Show tests the distance itself.
  if (!place) place = Map::GetLocation(Player::area);
  townLocation = place && place->type == eLoc::town ? place : nullptr;
  if (Show(nearestPlace, place, ModelOf(place))) Announce(eSoundFX::land_ho);
}

void OpenWorldGenerator::GenerateTreasureIsland() {
  constexpr std::string_view kModel = "Area/OpenWorldTreasureIsland";
  Location* sought = Map::GetSoughtTreasureIsland();
  if (Show(treasureIsland, sought, kModel)) Announce(eSoundFX::land_ho);
  Location* dugOut = Map::FindTreasureIslandById(prevTreasureIslandId);
  // When the island dug out is also the one sought, this marker stays empty, or two models would
  // stand on one spot.
  Show(prevTreasureIsland, dugOut == sought ? nullptr : dugOut, kModel);
}

// An unchanged place returns early and keeps its model, so each place is called out once on
// arrival and not at every build.
bool OpenWorldGenerator::Show(Marker& marker, Location* place, std::string_view model) const {
  if (marker.place.get() == place) return false;
  if (marker.model) {
    // At once, or the shore's palms would take root on it before the frame is out.
    marker.model->SetActive(false);
    marker.model->Destroy();
  }
  marker.place = place;
  if (!place) return false;
  // Chart units from the start of the voyage become metres: 3 units at 0.0015 to the metre are
  // 2000 metres. The chart's y becomes the scene's z.
  const Vec2 away = (Vec2(Map::GetLocationPos(place)) - OpenWorld::PositionFromLocation(Player::area)) / mapMulUI;
  marker.model = Templates::Spawn(model, shoreScenePos + Vec3(away.x, 0, away.y), kNoRotation, object);
  return Map::GetDistanceInMilesFlt(place, Map::PlayerChartPos()) < kPlaceInSightMiles;
}

Vec3 OpenWorldGenerator::GetPlayerMapOffset() {
  return instance ? Vec3(instance->shoreScenePos.x, instance->shoreScenePos.z, 0) * instance->mapMulUI : kZero;
}

bool OpenWorldGenerator::IsPointOnIsland(Vec3 pos) {
  static const LayerMask islandLayerMask = LayerMask::Parse("Island").value();
  // The ray ends at height 0, so only land above the water counts. The shore mesh lies at -4, and
  // a part of it 3 metres high is therefore missed.
  return Physics::Raycast({WithY(pos, kAboveAllLand), -kUp}, kAboveAllLand, islandLayerMask).has_value();
}

// The search follows a fixed order, so the same waters give the same spot. It tries eight
// directions on rings at 10, 60, 110 metres and so on below the radius, and asks for less room
// only when every ring has failed. A sphereRadius of 10 or less tries nothing and gives zero.
Vec3 OpenWorldGenerator::GetFreeRandomPointAround(Vec3 pos, float maxSearchRadius, float sphereRadius) {
  for (float clearance = sphereRadius; clearance > kLeastClearance; clearance *= kClearanceShrink) {
    for (float distance = kFirstSearchRing; distance < maxSearchRadius; distance += kSearchRingStep) {
      for (const Vec3& direction : kSearchDirections) {
        const Vec3 spot = WithY(pos, 0) + direction * distance;
        if (Soundings::IsOpenWater(spot, clearance)) return spot;
      }
    }
  }
  return kZero;
}
