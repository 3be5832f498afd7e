// Where the player is, and the two steps in which a single-player sea scene begins.
#include <utility>

#include "match/MultiplayerGame.h"
#include "missions/jobs/Job.h"
#include "missions/sea/Mission.h"
#include "net/session/MultiplayerSession.h"
#include "sea/controller/Mission_UI.h"
#include "ships/Ship.h"
#include "state/Player.h"
#include "state/factions/Party.h"
#include "state/fleet/Manifest.h"
#include "world/areas/Soundings.h"
#include "world/map/Location.h"
#include "world/map/Map.h"
#include "world/openworld/OpenWorld.h"

namespace {

// Decides whether the player's area counts as a port, and sets up the scene there with his ships
// and its mission. StartMission1 has to run before StartMission2, because it clears
// startedMission, which the second step sets at its end. That pointer then passes waves and shifts
// of the world on to the mission; while it is null, those calls do nothing for it. The port tests
// also decide which ships appear and how they lie.
constexpr int kReplacementShip = 304;
constexpr float kLaunchHeading = 30;
constexpr float kMooredHeading = 270;
constexpr float kSeaHeading = 90;

// The harbour has four berths at the quay; further ships lie in the roads. In metres.
constexpr int kQuayBerths = 4;
constexpr float kBerthSpacing = 40;
constexpr Vec3 kRoads{630, 0, 200};

bool IsPlaceOfKind(int area, eLoc kind) {
  const Location* place = Map::GetLocation(area);
  return place && place->type == kind;
}

/// Switches off every marker with the tag and picks one of them.
std::optional<Vec3> TakeMarker(std::string_view tag) {
  const std::vector<Object*> markers = Scene::FindAllWithTag(tag);
  if (markers.empty()) return std::nullopt;
  for (Object* marker : markers) marker->SetActive(false);
  // The picked marker is switched off like the others; only its position is used, with the height
  // set to 0.
  return WithY(Random::Pick(markers)->Position(), 0);
}

/// The chart may have changed since the save was written.
void CheckLoadedTreasureMap() {
  // The flag is cleared whatever follows, so a loaded map is looked at once, even if a job then
  // prevents the test.
  if (!std::exchange(Player::checkLoadedTreasureIslandId, false) || !Player::HaveTreasureMap()) return;
  if (Player::job.IsJobOnMission() || Player::job.type == eJob::sideQuest) return;
  if (Map::IsValidTreasureIsland(Player::currTreasureIslandId, Player::currTreasureIslandTownId)) return;

  if (const auto treasure = Map::SelectRandomTreasureIsland()) {
    Player::currTreasureIslandId = treasure->treasureIslandId;
    Player::currTreasureIslandTownId = treasure->townId;
  } else {
    // With no island left to offer, the map is taken away rather than left pointing nowhere.
    Player::ResetTreasureMap();
  }
}

}  // namespace

// A place under attack or siege is no port, even if it is his own.
bool Player::IsInBaseOrTown() {
  if (attackingEnemyBase || attackTown || area == special.GetBaseUnderSiege()) return false;
  return IsInTown() || IsInBase();
}

// An enemy's base does not count. With checkMultiplayer false, a running match is ignored.
bool Player::IsInBase(bool checkMultiplayer) {
  if ((checkMultiplayer && MultiplayerGame::instance) || openWorld || attackingEnemyBase) return false;
  return IsPlaceOfKind(area, eLoc::isBase) && IsOwnBase(area);
}

bool Player::IsInTown(bool checkMultiplayer) {
  if ((checkMultiplayer && MultiplayerGame::instance) || openWorld || attackTown) return false;
  return IsPlaceOfKind(area, eLoc::town);
}

bool Player::IsInMultiplayerMode() { return MultiplayerSession::instance || MultiplayerGame::instance; }

void Player::StartMission1() {
  startedMission = nullptr;
  // TurnDamageIntoExperience pays these out on departure; what is still unpaid here is lost.
  missionDamage = 0;
  captureExp = 0;
  if (openWorld) {
    OpenWorld::Initialize();
  } else if (Location* place = Map::GetLocation(area)) {
    place->StartMission();
  } else {
    Log::Warning("No location for area: {}", area);
  }
}

void Player::StartMission2() {
  if (!manifest) {
    Log::Error("No manifest in start mission");
    initialized = false;
    Init();
  }
  Party::SetPlayer(party);
  CheckLoadedTreasureMap();

  // Besides a siege or an attack on a town, this covers the base after the last one reached: with
  // maxBaseArea at 3, area 4 is an assault.
  const bool assault = !openWorld && (attackTown || area == special.GetBaseUnderSiege() || area == maxBaseArea + 1);
  const Vec3 start = TakeMarker(assault ? "Start_Player_AttackBase" : "Start_Player").value_or(kZero);
  SpawnShips(start);
  currSpawnShipBookPos = TakeMarker("Start_ShipBook").value_or(start);

  // In the open world his area is still the place that he has left.
  if (openWorld) return;
  const MissionPtr mission = GetMission(area);
  if (!mission) {
    Log::Info("No mission for area: {}", area);
    Mission_UI::EnableMap();
    return;
  }
  mission->StartMission();
  // Set only after StartMission has returned, so a wave requested through Player during that call
  // is ignored.
  startedMission = mission;
}

void Player::SpawnShips(Vec3 pos) {
  currSpawnShipsStartPos = pos;
  const bool inPort = IsInBaseOrTown();
  std::vector<ManifestPtr> ships = inPort ? GetShipsManifestsInArea(area) : GetShipsManifestsReadyToSail();
  // Without a ship the scene would have nothing for him to command, so he is given one.
  if (ships.empty()) ships.push_back(AddShip(kReplacementShip));

  for (int i = 0; const ManifestPtr& item : ships) {
    // Integer division picks the row, the remainder the place in it: with 3 to a row, ship 4
    // stands in row 1 at place 1.
    const Vec3 inLine(i / maxspawninrow * spawnspreadX, 0, i % maxspawninrow * spawnspread);
    item->SpawnShip(inPort ? pos + GetPortShipPos(i) : Soundings::BerthNear(pos + inLine, pos), kLaunchHeading);
    ++i;
    Ship& ship = *item->ship;
    ship.party = eParty::player;
    // Replaces the launch heading after spawning, keeping the other two angles.
    ship.object->SetEulerAngles(WithY(ship.object->EulerAngles(), inPort ? kMooredHeading : kSeaHeading));
    if (inPort) ship.anchored = true;
  }
}

// The spacing runs on past the quay: berth 3 lies 120 m along it, berth 4 lies 160 m forward of
// kRoads.
Vec3 Player::GetPortShipPos(int berth) {
  return (berth < kQuayBerths ? kZero : kRoads) + kForward * (kBerthSpacing * float(berth));
}

void Player::StartMissionWave(int wave) {
  if (startedMission) startedMission->StartSideQuestsWave(wave);
}

void Player::OnOffsetPositions(Vec3 offset) {
  // These are stored points, not objects in the scene, so they have to be shifted by hand.
  currSpawnShipBookPos += offset;
  currSpawnShipsStartPos += offset;
  if (shipBookMode) {
    // The shift of the world passes over the ships that the book has hidden.
    for (const ManifestPtr& item : manifest) {
      if (item->ship && !item->ship->object->IsActiveSelf()) item->ship->object->Move(offset);
    }
  }
  if (startedMission) startedMission->OnOffsetPositions(offset);
}
