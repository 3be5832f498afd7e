/*
 * Brings ships, reefs, a crate and castaways into the water ahead of the player, each on its own
 * timer in Update, and finds shores for wrecks. What already exists is first checked for distance:
 * ships, reefs and wrecks that are too far away are removed and leave room for a later call, while
 * the crate and the castaway are moved ahead again. A short periodic check also removes strangers
 * caught by land, sends straying ships of the fleet home, and warns once when the player leaves
 * the chart.
 */
#include "world/openworld/OpenWorldEncounters.h"

#include <utility>

#include "missions/sea/Mission.h"
#include "sea/batteryDirection.h"
#include "sea/camera/CameraMovement.h"
#include "sea/command/ShipControl.h"
#include "sea/controller/Mission_UI.h"
#include "ships/Ship.h"
#include "ships/ai/ShipAI.h"
#include "ships/eAI.h"
#include "ships/flotsam/Reef.h"
#include "state/Player.h"
#include "state/factions/Party.h"
#include "state/fleet/Manifest.h"
#include "state/fleet/ShipData.h"
#include "ui/hints/IngameUI.h"
#include "ui/hints/Message.h"
#include "ui/sound/SoundManager.h"
#include "ui/text/Trl.h"
#include "ui/widgets/MUI_Fade.h"
#include "world/areas/Soundings.h"
#include "world/map/Location.h"
#include "world/map/Map.h"
#include "world/openworld/OpenWorldGenerator.h"

COMPONENT(OpenWorldEncounters, FIELDS(wreckPrefab), MESSAGES(OtherShip));

namespace {

// In seconds.
constexpr float kShipPeriod = 99.3f, kReefPeriod = 44.2f, kSurvivorPeriod = 1020, kCheckPeriod = 2.31f;

constexpr int kSecondShipPercent = 40, kThirdShipPercent = 15;

/// Where a kind of thing turns up, and how far from the player it is forgotten. In metres.
struct Sighting {
  float ahead;
  // The largest random offset to either side of her course.
  int abeam;
  float searchRadius, clearance, lostBeyond;
};
// A place lies at most about 949 metres off, plus 350 for the search. That makes 1299, just inside
// the last number.
constexpr Sighting kShip{900, 300, 350, 40, 1300};
constexpr Sighting kReefs{1000, 150, 200, 20, 1500};
constexpr Sighting kCrate{1000, 350, 200, 20, 1200};
constexpr Sighting kSurvivor{800, 300, 200, 20, 1100};
// Flotsam is spawned here so that DriftAhead finds it too far from the ship and moves it at once.
constexpr Vec3 kOutOfSight{9000, 0, 0};
constexpr float kStrayDistance = 1300;

constexpr float kWreckDistance = 1400, kWreckLostBeyond = 2500, kWreckSearch = 555, kWreckOffshore = 10;
constexpr float kWreckBearingStep = 22.5f;

struct Stranger {
  int type = 0;
  eParty party{};
  eAI behaviour = eAI::escape;
  eSoundFX call = eSoundFX::ship_horizon;
  bool mayBeGhost = false;
};

void Announce(eSoundFX sound) { OpenWorldGenerator::instance->Announce(sound); }

/// Sets the next time if this one has come.
bool IsDue(double& time, float period) {
  if (Time::Now() <= time) return false;
  // Counts from now and not from the time that was due, so a long wait brings one event and no
  // burst of them.
  time = Time::Now() + period;
  return true;
}

bool IsFarFrom(const Ship& ship, const Object& thing, float metres) {
  return Distance(ship.object->Position(), thing.Position()) > metres;
}

std::optional<Vec3> WaterAhead(const Ship& ship, const Sighting& sighting) {
  const Object& hull = *ship.object;
  const float abeam = float(Random::Range(-sighting.abeam, sighting.abeam));
  const Vec3 wanted = hull.Position() + hull.Forward() * sighting.ahead + hull.Right() * abeam;
  const Vec3 found = OpenWorldGenerator::GetFreeRandomPointAround(wanted, sighting.searchRadius, sighting.clearance);
  // Here a zero vector from the search means that no free water was found.
  return found == kZero ? std::nullopt : std::optional(found);
}

void DriftAhead(Object& flotsam, const Ship& ship, const Sighting& sighting, eSoundFX call) {
  if (!IsFarFrom(ship, flotsam, sighting.lostBeyond)) return;
  if (const std::optional<Vec3> water = WaterAhead(ship, sighting)) flotsam.SetPosition(*water);
  Announce(call);
}

/// Six in ten are traders, three warships and one a pirate.
Stranger DrawStranger(bool whaler) {
  // The other fields keep their defaults, so a whaler flees, gets the ordinary call and is never a
  // ghost.
  if (whaler) return {ShipData::GetWhalerShip(), Party::GetRandomParty()};
  if (Random::Range(0, 10) > 3) {
    return {.type = ShipData::GetCivilShip(Player::maxMap), .party = Party::GetRandomParty(), .mayBeGhost = true};
  }
  // A quarter of the remaining four tenths, which gives one pirate in ten.
  const bool pirate = Random::Range(0, 4) == 0;
  return {pirate ? ShipData::GetPirateShip(Player::maxMap, 0) : ShipData::GetMilitaryShip(Player::maxMap),
          pirate ? Party::GetRandomPirateParty() : Party::GetRandomParty(), eAI::attackWeaker, eSoundFX::enemy_horizon};
}

/// Leaves a hulk with no hands, no canvas, and next to nothing aboard.
void Abandon(Manifest& ship) {
  ship.hull = Random::Range(2, 8);
  ship.hullLeft = Random::Range(2, 8);
  ship.sail = ship.sailBack = ship.crew = 0;
  for (const batteryDirection side : kBatteryDirections) {
    const bool broadside = side == batteryDirection::right || side == batteryDirection::left;
    // A broadside of 20 guns keeps 0 to 3; bow and stern keep none.
    ship.SetGuns(side, broadside ? Random::Range(0, ship.GetGunsCount(side) / 5) : 0);
  }
  ship.hold->Clear();
  // Each find is 0 to 2 of a random good, so the hold may also stay empty.
  for (int find = 0; find < 2; ++find) {
    const auto good = eCargo(Random::Range(0, kCargoKinds));
    ship.hold->Add(good, Random::Range(0, 3));
  }
}

/// A shot has told since she left port, but she is neither beaten nor a hulk.
bool EscapesScarred(const Ship& ship) {
  return ship.IsAlive() && ship.party != eParty::whiteFlag && ship.GetCrewCount() > 0 &&
         std::min({ship.HullCondition(true), ship.HullCondition(false), ship.SailCondition()}) < 1;
}

bool HasStruck(const Ship& ship) {
  return ship.IsAlive() && ship.party == eParty::whiteFlag && ship.GetPartyBeforWhiteFlag() != eParty::num;
}

/// Whoever hunts her, or has beaten her, is told why he finds her no more.
void LoseSight(Ship& stranger) {
  const auto isChasing = [&](const Ship* ship) {
    return ship && ship->aiShip && ship->aiShip->IsOnDuty() && ship->aiShip->type == eAI::attack &&
           ship->aiShip->target.get() == &stranger;
  };
  const std::vector<Ref<Ship>> fleet = ShipControl::GetShips();
  const std::string& name = stranger.manifest->myName;
  // The first case that fits gives the only message, so a hunter's report goes before the news of
  // a scarred or beaten ship.
  if (const auto hunter = std::ranges::find_if(fleet, isChasing); hunter != fleet.end()) {
    Message::Tell(Trl::GetFormat("tQuarryLostBy", (*hunter)->manifest->myName, name));
  } else if (EscapesScarred(stranger)) {
    Message::Tell(Trl::GetFormat("tQuarryLost", name));
  } else if (HasStruck(stranger)) {
    Message::Tell(Trl::GetFormat("tPrizeLost", name));
  }
  // Comes last, because `name` still refers to her manifest while the message is built.
  stranger.object->Destroy();
}

void SendHome(Ship& ship) {
  const Location* port = Map::FindNearestAvailableTownOrBaseToPlayerPosition();
  if (!port) return;
  // Held by a pointer of its own, since the papers are needed for the message after DespawnShip,
  // when `ship` is no longer used.
  const ManifestPtr papers = ship.manifest;
  ship.UnloadAllAmmo();
  papers->activeShip = false;
  papers->area = port->area;
  papers->DespawnShip();
  Mission_UI::MessageBoxNoTranslate(
      Trl::GetFormat("tShipReturnedToPort", papers->myName, Map::GetLocationName(port->area)));
  SoundManager::Play(eSoundFX::check_out);
}

}  // namespace

// The first waits are drawn at random and differ from the regular periods: a ship is due after 20
// to 149 seconds, a castaway after 50 to 299.
void OpenWorldEncounters::OnCreated() {
  suTime = Time::Now() + float(Random::Range(50, 300));
  shipTime = Time::Now() + float(Random::Range(20, 150));
  checkShipTime = Time::Now() + kCheckPeriod;
  ghostShipCounter = Random::Range(4, 9);
}

void OpenWorldEncounters::Update() {
  // The order matters: while the interface is hidden the timer is not touched, so ships that fell
  // due come as soon as it shows again.
  if (IngameUI::IsVisible() && IsDue(shipTime, kShipPeriod)) BringShips();
  if (IsDue(gTime, kReefPeriod)) {
    GenerateReef();
    BringCrate();
  }
  if (IsDue(suTime, kSurvivorPeriod)) BringSurvivor();
  if (IsDue(checkShipTime, kCheckPeriod)) {
    CheckShips();
    CheckPlayerShips();
    CheckChart();
  }
}

void OpenWorldEncounters::BringShips() {
  OtherShip(0);
  // The two rolls are independent, so all three slots get their turn in 6 of 100 rounds. A slot
  // that is not drawn keeps its ship for now, even a distant one.
  if (Random::Range(0, 100) < kSecondShipPercent) OtherShip(1);
  if (Random::Range(0, 100) < kThirdShipPercent) OtherShip(2);
}

void OpenWorldEncounters::OtherShip(int index) {
  const Ship* player = ShipControl::GetShip();
  Ref<Ship>& slot = otherShipArr.at(size_t(index));
  if (!player) return;
  // A prize belongs to the fleet, and is no longer ours to clear away.
  if (slot && slot->party == Player::party) slot = nullptr;
  // A taken slot is at most cleared in this call; a new ship needs a later one.
  if (slot) {
    if (Length(slot->object->Position()) > kShip.lostBeyond) LoseSight(*slot);
    return;
  }

  // Counted before water is looked for, so a whaler that finds no room still uses up her turn. The
  // next comes 5 to 13 draws later.
  const bool whaler = --whalerCounter < 1;
  if (whaler) whalerCounter = Random::Range(5, 14);
  Stranger stranger = DrawStranger(whaler);
  const std::optional<Vec3> water = WaterAhead(*player, kShip);
  if (!water) return;

  const ManifestPtr papers = Manifest::NewShip(stranger.type);
  // The counter goes down for every stranger, also for whalers and warships. Once it has run out,
  // the next trader is the ghost.
  if (--ghostShipCounter < 1 && stranger.mayBeGhost) {
    ghostShipCounter = Random::Range(6, 11);
    Abandon(*papers);
    stranger.party = Party::GetRandomEnemyParty();
    stranger.call = eSoundFX::check_out;
    Mission_UI::MessageBox("tGhostShipOnHorizon");
  }
  // The manifest must be complete by now, and its `ship` is read only after this call.
  papers->SpawnShip(*water, 0);
  slot = papers->ship;
  slot->party = stranger.party;
  slot->object->Send("SetBehaviour", stranger.behaviour);
  slot->SetColor(Mission::GetMilitaryColor(stranger.party));
  Announce(stranger.call);
}

void OpenWorldEncounters::GenerateReef() {
  const Ship* player = ShipControl::GetShip();
  if (!player) return;
  if (!reef.empty()) {
    // The first rock stands for the whole group.
    if (!IsFarFrom(*player, *reef.front(), kReefs.lostBeyond)) return;
    // The member is emptied before the rocks are destroyed. New ones come at the earliest with the
    // next period.
    for (Object* rocks : std::exchange(reef, {})) rocks->Destroy();
    return;
  }
  std::optional<Vec3> water = WaterAhead(*player, kReefs);
  if (!water) return;
  reef.push_back(Reef::Create(*water));
  // Each direction is used half of the time, and its step starts from the last rock, so a reef has
  // one to three rocks, 100 to 199 metres apart.
  for (const Vec3& direction : {kRight, kForward}) {
    if (Random::Range(0, 2) == 0) continue;
    *water += direction * float(Random::Range(100, 200));
    reef.push_back(Reef::Create(*water));
  }
}

void OpenWorldEncounters::BringCrate() {
  // The same crate is moved about for as long as it exists; another is made only when it is gone.
  if (!floatingCrate) floatingCrate = Templates::Spawn("FloatingCrate", kOutOfSight);
  if (const Ship* player = ShipControl::GetShip())
    DriftAhead(*floatingCrate, *player, kCrate, eSoundFX::wreckage_horizon);
}

void OpenWorldEncounters::BringSurvivor() {
  static constexpr std::array survivorPrefabs{"FloatingSailor", "FloatingSailor", "FloatingBoat2", "FloatingBoat3",
                                              "FloatingBoat4"};
  const Ship* player = ShipControl::GetShip();
  if (!player) return;
  // The player's x picks the kind: -1203.7 gives 1203 % 5 = 3, "FloatingBoat3". It matters only
  // when a new one is spawned.
  const size_t kind = size_t(std::abs(player->object->Position().x)) % survivorPrefabs.size();
  if (!survivor) survivor = Templates::Spawn(survivorPrefabs[kind], kOutOfSight);
  DriftAhead(*survivor, *player, kSurvivor, eSoundFX::survivor_horizon);
}

void OpenWorldEncounters::GenerateWreck() {
  const Ship* player = ShipControl::GetShip();
  if (!player) return;
  if (wreck) {
    if (IsFarFrom(*player, *wreck, kWreckLostBeyond)) wreck->Destroy();
    return;
  }
  const Vec3 from = player->object->Position();
  const float heading = player->object->EulerAngles().y;
  // Tries 22.5 to 157.5 degrees to both sides, the bearings nearest the bow first. Dead ahead and
  // dead astern are left out.
  for (float off = kWreckBearingStep; off < 180; off += kWreckBearingStep) {
    if (TryCreateAtAngle(from, heading + off) || TryCreateAtAngle(from, heading - off)) return;
  }
}

/// Looks for a shore to either side of a distant point on that bearing.
bool OpenWorldEncounters::TryCreateAtAngle(Vec3 from, float degrees) {
  const Quat bearing = Euler(0, degrees, 0);
  const Vec3 origin = from + bearing * kForward * kWreckDistance;
  for (const Vec3& across : {bearing * -kRight, bearing * kRight}) {
    const std::optional<Vec3> shore = Soundings::Landfall(origin, origin + across, 0.5f, kWreckSearch);
    if (!shore) continue;
    // First ten metres short of the shore, then ten beyond it, which is the water side when the
    // search began on land.
    for (const float step : {-kWreckOffshore, kWreckOffshore}) {
      if (OpenWorldGenerator::IsPointOnIsland(*shore + across * step)) continue;
      CreateWreck(*shore + across * step);
      return true;
    }
  }
  return false;
}

void OpenWorldEncounters::CreateWreck(Vec3 pos) {
  wreck = Random::Pick(wreckPrefab)->Clone(pos);
  // The order of the turns matters, as each starts from where the last one left the hulk.
  wreck->Rotate(0, float(Random::Range(0, 180)), 0);
  wreck->Rotate(float(Random::Range(-25, 25)), 0, 0);
  wreck->Rotate(0, 0, float(Random::Range(-90, 90)));
  Announce(eSoundFX::wreckage_horizon);
}

/// A stranger that the shore has risen under goes away while nobody is looking.
void OpenWorldEncounters::CheckShips() const {
  const Object* camera = CameraMovement::t;
  for (Ship* ship : otherShipArr) {
    if (!ship || !camera || ship->party == Player::party) continue;
    const Vec3 position = ship->object->Position();
    // Negative when she lies more than a quarter turn away from the line of sight.
    const bool behindCamera = Dot(camera->Forward(), position - camera->Position()) < 0;
    if (behindCamera && OpenWorldGenerator::IsPointOnIsland(position)) LoseSight(*ship);
  }
}

void OpenWorldEncounters::CheckPlayerShips() {
  const Ship* flagship = ShipControl::GetShip();
  // Nobody is sent home during a fade or while the interface is hidden; the next check looks
  // again.
  if (!flagship || MUI_Fade::IsFading() || !IngameUI::IsVisible()) return;
  for (Ship* ship : ShipControl::GetShips()) {
    // Leaves the loop after one ship, so a second stray waits for the next check. The flagship is
    // at distance zero and never qualifies.
    if (ship && IsFarFrom(*flagship, *ship->object, kStrayDistance)) return SendHome(*ship);
  }
}

void OpenWorldEncounters::CheckChart() {
  const bool leaves = Map::WayBackOntoChart() != kZero;
  // The exchange stands first so that the new state is stored on every check, also on the way
  // back. The message then comes only on the step from chart to no chart.
  if (!std::exchange(isOffChart, leaves) && leaves) Mission_UI::MessageBox("tEndOfChart");
}
