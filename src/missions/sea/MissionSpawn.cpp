// Puts a mission on the water: its ships, their orders and loads, and the script that referees it.
#include "missions/quests/SideQuestsManager.h"
#include "missions/sea/Mission.h"
#include "sea/command/ShipControl.h"
#include "sea/weapons/BarrelTrap.h"
#include "ships/Ship.h"
#include "ships/eAI.h"
#include "state/Player.h"
#include "state/cargo/CargoHold.h"
#include "state/factions/Party.h"
#include "state/factions/eRadarColor.h"
#include "state/fleet/Manifest.h"
#include "state/fleet/ShipData.h"
#include "world/areas/Soundings.h"

namespace {

// Distances are metres.
constexpr Vec3 kAnchorWithoutMarker{200, 0, 200};
constexpr float kLineSpacing = 40;
constexpr float kWaveClearance = 400;
// Longer than the clearance, so two steps at most bring a wave clear. If the player is 300 m from
// the anchor towards -x, the first step leaves 200 m between them and the second 700 m.
constexpr float kWaveSidestep = 500;
constexpr float kNearestWave = 300;
constexpr float kHeadStart = 1.5f;  // of the player's way to the merchantman
constexpr float kNearestHunter = 300, kHunterStep = 100;
constexpr std::array kHuntBearings{0.0f, 30.0f, -30.0f, 60.0f, -60.0f, 90.0f, -90.0f};  // degrees
constexpr float kHunterClearance = 60;
constexpr float kCrateSpacing = 15;
constexpr float kTrapField = 200;
constexpr int kScatteredTraps = 8;
constexpr int kExtraCrateRoom = 2000;

/// The paint schemes of the navies, from Britain to the United States.
constexpr std::array kNavyColors{1, 4, 0, 2, 3, 1, 2};
constexpr int kMilitaryColors = 5;

// Null for empty, isBase and town: StartMission then launches the ships without a script.
const char* ScriptTemplate(eMission kind) {
  using enum eMission;
  switch (kind) {
    case intercept: return "Area/Mission_Intercept";
    case fight: return "Area/Mission_kill_all";
    case convoy:
    case taxShip: return "Area/Mission_Convoy";
    case fightForBase: return "Area/Mission_attack_base";
    case meetPirates: return "Area/Mission_meet_pirates";
    case attackTown: return "Area/Mission_attack_town";
    case smuggler: return "Area/Mission_Smuggler";
    case cargo: return "Area/Mission_Cargo";
    case multiplayer: return "Area/Mission_Multiplayer";
    case helpMerchant: return "Area/Mission_helpMerchant";
    case killPirates: return "Area/Mission_kill_pirates";
    case siege: return "Area/Mission_siege";
    case meetPatrol: return "Area/Mission_meet_patrol";
    case protectTown: return "Area/Mission_protect_town";
    case slaveShip: return "Area/Mission_SlaveShip";
    case captureShip: return "Area/Mission_captureShip";
    case sideQuest: return "Area/Mission_sideQuest";
    default: return nullptr;
  }
}

Vec3 PickAnchor(std::string_view tag) {
  const std::vector<Object*> markers = Scene::FindAllWithTag(tag);
  if (markers.empty()) return kAnchorWithoutMarker;
  return WithY(Random::Pick(markers)->Position(), 0);
}

/// Reinforcements come up clear of the player.
Vec3 WhereWaveAppears(Vec3 anchor, Vec3 own) {
  while (Distance(own, anchor) < kWaveClearance) anchor.x -= kWaveSidestep;
  return Soundings::BerthNear(anchor, own, kNearestWave);
}

/// A pirate comes up from beyond the merchantman that he hunts, so that she lives until the player has sailed to her.
Vec3 BeyondPrey(Vec3 prey) {
  // With the player 1000 m from her, the search tries 1500 m beyond her, then 1400 m and so on
  // down to 400 m, at seven bearings each, straight on first. If he starts within 200 m, the loop
  // has nothing to try and the last line decides.
  const Vec3 way = WithY(prey - Player::currSpawnShipsStartPos, 0), away = Normalize(way);
  for (float distance = kHeadStart * Length(way); distance > kNearestHunter; distance -= kHunterStep) {
    for (const float bearing : kHuntBearings) {
      const Vec3 spot = prey + Euler(0, bearing, 0) * away * distance;
      if (Soundings::IsOpenWater(spot, kHunterClearance)) return spot;
    }
  }
  return prey + away * kNearestHunter;
}

void Order(Ship& ship, eAI behaviour) { ship.object->Send("SetBehaviour", behaviour); }

/// The crate drifts, or is pushed, against its own traps: they are for others.
void LayTrap(Ship& crate, Vec2 least, Vec2 most) {
  // The offsets run along the world's axes, with the y of the Vec2 as z, and don't turn with the
  // crate's random heading.
  const float x = Random::Range(least.x, most.x);
  const float z = Random::Range(least.y, most.y);
  const Vec3 spot = crate.object->Position() + Vec3(x, 0, z);
  auto& trap = BarrelTrap::Prefab()->Clone(spot, Random::Rotation())->Require<BarrelTrap>();
  trap.InitThrower(&crate);
  trap.NoFly();
}

void LayTraps(Ship& crate) {
  // A static member, so it is set once before the ten traps and holds for them all.
  BarrelTrap::fireParty = eParty::whiteFlag;
  LayTrap(crate, {5, -20}, {10, 20});
  LayTrap(crate, {-40, 30}, {40, 50});
  for (int i = 0; i < kScatteredTraps; ++i) LayTrap(crate, Vec2(-kTrapField), Vec2(kTrapField));
}

void SpawnCrate(Manifest& papers, Vec3 anchor, int index) {
  // Crates at index 0, 1 and 2 lie at -15, 0 and 15 m from the anchor along x. The index counts
  // the whole ship list, so crates listed after warships lie further out.
  const Vec3 spot = anchor + Vec3(kCrateSpacing * float(index - 1), 0, Random::Range(-kCrateSpacing, kCrateSpacing));
  papers.SpawnShip(spot, Random::Range(0.0f, 360.0f));
  papers.ship->party = eParty::whiteFlag;
  Order(*papers.ship, eAI::stay);
  papers.hold->ExpandBy(kExtraCrateRoom);
  // Up to and including the task repairYourShip, crates come without traps.
  if (Player::task > eTask::repairYourShip) LayTraps(*papers.ship);
}

void FitTrader(Ship& ship, void (CargoHold::*load)(), eRadarColor dot = eRadarColor::blue) {
  ship.radarColor = int(dot);
  Order(ship, eAI::cargo);
  std::invoke(load, *ship.manifest->hold);
}

// `paint` chooses the colour alone. The ship's party is set elsewhere, so a hunted pirate of
// `clan` still wears the colours of the mission's party.
void FitWarship(Ship& ship, eAI behaviour, eParty paint) {
  Order(ship, behaviour);
  ship.SetColor(Mission::GetMilitaryColor(paint));
  ship.manifest->hold->FillMilitary();
}

/// The first ship of a mission is the prize, if it has one. `clan` is the party of hunted pirates.
void FitOut(Ship& ship, const Mission& mission, bool first, eParty clan) {
  using enum eMission;
  const eParty paint = mission.party;
  switch (mission.type) {
    case slaveShip: ship.SetSlaveShip(true); [[fallthrough]];
    case intercept: return FitTrader(ship, &CargoHold::FillMerchant);
    case fightForBase:
    case attackTown:
    case siege:
    case protectTown: return FitWarship(ship, eAI::attack, paint);
    case meetPirates:
    // One in three attacks outright; the draw is made anew for each ship.
    case meetPatrol: return FitWarship(ship, Random::Range(0, 3) == 0 ? eAI::attack : eAI::attackWeaker, paint);
    case smuggler: return Order(ship, eAI::stay);
    case helpMerchant:
      if (first) return FitTrader(ship, &CargoHold::FillMerchant, eRadarColor::yellow);
      FitWarship(ship, eAI::attackWeaker, paint);
      // Each hunter draws his own pirate party, unlike killPirates, where the whole wave shares
      // `clan`.
      return ship.SetParty(Party::GetRandomPirateParty());
    // Falls through twice: a ship to capture gets the blue dot, then the party of the hunted
    // pirates, then a warship's orders, paint and hold.
    case captureShip: ship.radarColor = int(eRadarColor::blue); [[fallthrough]];
    case killPirates: ship.SetParty(clan); [[fallthrough]];
    case fight: return FitWarship(ship, eAI::attackWeaker, paint);
    case taxShip: return first ? FitTrader(ship, &CargoHold::FillTaxShip) : FitWarship(ship, eAI::attack, paint);
    case sideQuest: return FitWarship(ship, SideQuestsManager::ActiveQuestJob_GetMissionEnemyAIBehaviour(), paint);
    default:
      return first ? FitTrader(ship, &CargoHold::FillEscortedMerchant) : FitWarship(ship, eAI::attackWeaker, paint);
  }
}

}  // namespace

void Mission::StartMission() {
  // Both anchors must be known before any ship is spawned, as SpawnMissionShips reads them.
  posE = PickAnchor("Start_Enemy");
  posC = PickAnchor("Start_Cargo");
  // The player may have fled from a later wave of this very fight.
  type == eMission::sideQuest ? StartSideQuestsWave(0) : SpawnMissionShips(0);
  const char* path = ScriptTemplate(type);
  if (const Object* script = path ? Templates::Load(path) : nullptr) script->Clone();
}

void Mission::SpawnMissionShips(int waveNum) {
  const bool reversed = Random::Range(0, 2) == 1;
  const float heading = reversed && type != eMission::attackTown ? 180.0f : 0.0f;
  const eParty clan = Party::GetRandomPirateParty();
  const Ship* own = waveNum > 0 ? ShipControl::GetShip() : nullptr;
  const Vec3 player = WithY(own ? own->object->Position() : Player::currSpawnShipsStartPos, 0);
  // The first wave stands at the anchor itself. Later ones keep away from the player's ship; if he
  // has none, they too use the anchor.
  const Vec3 centre = own ? WhereWaveAppears(posE, player) : posE;

  const int count = int(ships.size());
  for (int i = 0; i < count; ++i) {
    const int id = ships[size_t(i)];
    const ManifestPtr papers = Manifest::NewShip(id);
    if (ShipData::IsCargo(id)) {
      // A crate skips all that follows: it gets no upgrades, no berth, no FitOut and not the
      // mission's party.
      SpawnCrate(*papers, posC, i);
      continue;
    }
    papers->AddRandomUpgrades();
    // Four ships stand at 80, 40, 0 and -40 m to the right of the centre, three at 40, 0 and -40.
    const int placeInLine = count / 2 - i;
    const bool hunts = type == eMission::helpMerchant && i > 0;
    const Vec3 place = hunts ? BeyondPrey(centre) : centre + kRight * (float(placeInLine) * kLineSpacing);
    papers->SpawnShip(Soundings::BerthNear(place, player), heading);
    // The mission's party goes on first because FitOut may replace it with a pirate one.
    papers->ship->party = party;
    FitOut(*papers->ship, *this, i == 0, clan);
  }
}

void Mission::OnOffsetPositions(Vec3 offset) {
  // Later waves are placed from these anchors, so they have to move along when the positions in
  // the scene are shifted.
  posE += offset;
  posC += offset;
}

// Draws from the shared generator even for a navy, whose colour doesn't depend on the number.
int Mission::GetMilitaryColor(eParty party) { return GetMilitaryColor(party, Random::Range(0, 1000)); }

int Mission::GetMilitaryColor(eParty party, int rand) {
  const bool navy = party >= eParty::british && party <= eParty::usa;
  // The table is indexed from british, which must be 1, and needs an entry for each party up to
  // usa. Others take the remainder: 742 gives scheme 2.
  return navy ? kNavyColors[size_t(party) - 1] : rand % kMilitaryColors;
}
