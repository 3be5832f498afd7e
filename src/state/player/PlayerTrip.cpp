// Leaving one area for another: what it earns and costs, and who may be met on the way.
#include <utility>

#include "missions/jobs/Job.h"
#include "missions/quests/SideQuestsManager.h"
#include "missions/sea/Mission.h"
#include "state/Areas.h"
#include "state/Player.h"
#include "state/factions/Party.h"
#include "state/factions/Reputation.h"
#include "state/fleet/Manifest.h"
#include "state/fleet/ShipData.h"
#include "state/player/TripExperience.h"
#include "state/story/GameDate.h"
#include "ui/settings/MUI_data.h"
#include "ui/text/Trl.h"
#include "world/map/Location.h"
#include "world/map/Map.h"

namespace {

constexpr int kHoursPerDay = 24;
constexpr int kFirstEncounterLevel = 6;

// The encounter roll runs from 0 to 23; each danger takes the rolls up to its limit.
constexpr int kEncounterRolls = 24;
constexpr int kPiratesUpTo = 7;
constexpr int kJobTroubleUpTo = 17;
constexpr int kParolePursuitUpTo = 19;
constexpr std::pair<int, eParty> kPatrolsUpTo[] = {
    {10, eParty::british}, {13, eParty::spain}, {16, eParty::french}, {18, eParty::denmark}, {20, eParty::netherland}};

/// From a fight, which is then a place like any other: he can seek it out again, and it is no home to him.
bool HasFledToOpenSea() { return Player::openWorld && !Player::openWorldFromPort; }

bool IsOutlawTo(eParty party) { return Player::GetReputation(party) < Reputation::smuggler; }

bool IsWelcomeIn(int area, eParty owner) {
  return Player::IsTownConquered(area) || !Areas::IsChartedTown(area) || Player::IsExtraBaseReward(area) ||
         !IsOutlawTo(owner);
}

/// A nation that he has wronged too often takes it back.
void LoseLetterOfMarque() {
  const eParty home = Player::homeParty;
  if (home == eParty::freelancer || !IsOutlawTo(home)) return;
  Player::homeParty = eParty::freelancer;
  Player::independentMissionsReport.push_back(Trl::GetFormat("tLetterWithdrawn", Party::GetName(home)));
}

/// A port is left with a save; a spot at sea loses its mission. What was met or fought for here ends with it.
/// Tells whether the player could come back to it.
bool LeaveArea() {
  Player::UnloadGuns();
  if (!Player::IsInBaseOrTown()) Player::RemoveMission(Player::GetExistingMission(Player::area));
  // What was won on the open sea is kept in the port that the voyage began from, unless he fled from it.
  const bool fled = HasFledToOpenSea();
  Player::openWorld = false;
  const bool saved = !fled && Player::Save();
  Player::tmpMission = nullptr;
  Player::attackTown = false;
  Player::attackTownVictory = false;
  Player::attackingEnemyBase = false;
  return saved;
}

void NoteGoodsOfTheDay(const Location& port) {
  Player::SetPortGoods(port.area, port.GetExpensiveCargo(), port.GetCheapCargo());
}

bool IsDefending(const Location& town) {
  return Player::job.type == eJob::protectTown && Player::job.GetArea() == town.area;
}

bool IsEncounterPossible(const Location& destination, bool fromOpenWorld) {
  if (Player::attackTown || Player::GetLevel() < kFirstEncounterLevel) return false;
  if (Player::job.IsJobOnMission() && Player::job.GetArea() == destination.area) return false;
  if (fromOpenWorld && Player::job.GetArea() != destination.area) return false;
  const Location* origin = Map::GetLocation(Player::area);
  return origin && (origin->type == eLoc::town || origin->type == eLoc::isBase) && destination.type == eLoc::town;
}

/// No dice are thrown, so reloading the save does not dodge an encounter. A flute's fat hold always draws pirates.
int EncounterRoll(const Location& destination) {
  const bool withFlute = std::ranges::any_of(Player::GetShipsManifestsReadyToSail(), [](const ManifestPtr& ship) {
    return ShipData::GetTypeByID(ship->typeID) == eShipType::flute;
  });
  return withFlute ? 0 : (destination.area + Player::area + Player::day + Player::hour) % kEncounterRolls;
}

void MeetPatrol(int roll) {
  for (const auto& [upTo, nation] : kPatrolsUpTo) {
    if (roll > upTo) continue;
    if (nation != Player::homeParty && IsOutlawTo(nation)) Player::GeneratePursuitMission(nation);
    return;
  }
}

void ChooseEncounter(int roll) {
  const eJob job = Player::job.type;
  const bool jobTrouble = job != eJob::none && job != eJob::sideQuest && roll <= kJobTroubleUpTo;
  if (job == eJob::sideQuest && SideQuestsManager::ActiveQuestJob_IsMissionEscort()) {
    Player::GenerateSideQuestEscortMission();
  } else if (job == eJob::smuggle && jobTrouble) {
    Player::GenerateSmugglingMission();
  } else if (job == eJob::escort || jobTrouble) {
    Player::GeneratePiratesMission();
  } else if (SideQuestsManager::IsLockedPortugalParole()) {
    if (roll <= kParolePursuitUpTo && IsOutlawTo(eParty::portugal)) Player::GeneratePursuitMission(eParty::portugal);
  } else if (roll <= kPiratesUpTo) {
    Player::GeneratePiratesMission();
  } else {
    MeetPatrol(roll);
  }
}

/// Nearest the destination. Who has sailed there himself would take a fight off the port that he set out from for a
/// broken voyage.
int SpotOff(const Location& destination) {
  const auto miles = [&](int spot) { return Map::GetDistanceInMiles(spot, destination.area); };
  const std::vector<int> spots = Map::GetFreeMissionLocationAround(destination.area, miles(Player::area));
  return spots.empty() ? Player::tmpMission->area : std::ranges::min(spots, {}, miles);
}

/// An encounter diverts the voyage to its own spot at sea.
void RollEncounter(const Location& destination, bool fromOpenWorld) {
  if (!IsEncounterPossible(destination, fromOpenWorld)) return;
  ChooseEncounter(EncounterRoll(destination));
  if (!Player::tmpMission) return;
  if (fromOpenWorld) Player::tmpMission->area = SpotOff(destination);
  if (Location* spot = Map::GetLocation(Player::tmpMission->area)) Player::nextLocation = spot;
}

void WaitForDaylight() {
  constexpr int kLastEveningHour = 22;
  constexpr int kFirstMorningHour = 5;
  constexpr int kNoon = 12;
  if (Player::hour >= kFirstMorningHour && Player::hour <= kLastEveningHour) return;
  if (Player::hour > kLastEveningHour) Player::AddDays(1);
  Player::hour = Random::Range(kFirstMorningHour, kNoon);
}

void PassTime(int hours) {
  if (hours >= 1) {
    Player::AddDays((Player::hour + hours) / kHoursPerDay);
    Player::hour = (Player::hour + hours) % kHoursPerDay;
    Player::pseudominute = 0;
  }
  if (MUI_data::Get(eCheck::sailOptimal)) WaitForDaylight();
}

/// Ships that lay where he has come to fight join in only as far as the size of his fleet allows.
void KeepFleetToItsSize(const std::vector<ManifestPtr>& newcomers) {
  for (const ManifestPtr& ship : Player::GetShipsManifestsReadyToSail()) {
    const bool tooMany = Player::GetNumberOfShipsReadyToSail() > Player::GetMaxFleetSize();
    if (tooMany && std::ranges::count(newcomers, ship) == 0) ship->activeShip = false;
  }
}

void SailTo(const Location& destination) {
  const std::vector<ManifestPtr> ships = Player::GetShipsManifestsReadyToSail();
  const int miles = Map::GetDistanceInMiles(Player::area, destination.area);
  const int origin = std::exchange(Player::area, destination.area);
  Player::AddExperience(TripExperience(miles));
  PassTime(Player::TripHours(miles));
  if (Player::IsInTown() && !Player::IsTownConquered(destination.area)) {
    Player::AddGold(-Player::GetTownFeeForCurrentFleet(destination.party, origin));
  }
  for (const ManifestPtr& ship : ships) ship->area = destination.area;
  if (!Player::IsInBaseOrTown()) KeepFleetToItsSize(ships);
}

/// Of which no victory has told.
void ReportLosses() {
  const std::vector<std::string> losses = Player::TakeLosses();
  if (losses.empty()) return;
  Player::independentMissionsReport.push_back(Trl::Get("tFleetLosses") + "\n" + Str::Join(losses, "\n"));
}

/// Some of those that he has taken off his ships may have been lost since.
void CountOwnGuns() {
  int guns = 0;
  for (const ManifestPtr& item : Player::manifest) guns += item->hold ? item->hold->GetCount(eCargo::cannon) : 0;
  Player::special.SetVal(eSpecial::ownGuns, Clamp(Player::special.GetVal(eSpecial::ownGuns), 0, guns));
}

/// Every arrival ends here, whether the fleet has sailed, put in again where it lay, or the player has gone over to
/// ships that lay there.
void Arrive(bool hasSailed) {
  const Location* place = Map::GetLocation(Player::area);
  const bool besieged = Player::area == Player::special.GetBaseUnderSiege();
  Player::attackingEnemyBase = besieged || (place && place->type == eLoc::isBase && !Player::IsOwnBase(Player::area));
  Player::canShowAdsInCurrentTrip =
      Player::area < Areas::kFirstSeaSpot && !Player::attackTown && !Player::attackingEnemyBase;
  if (hasSailed) Player::BeginVisit();
  Player::CatchUpWithNews();
  if (!Player::IsInBaseOrTown()) return;
  ReportLosses();
  CountOwnGuns();
  // What he has heard of waits until he has made a voyage.
  if (hasSailed && Player::task >= eTask::sailToTown2) Player::RemoveAllMissions();
  Player::Save();
}

}  // namespace

void Player::SetNextLocation(Location* location) { nextLocation = location; }

void Player::TurnDamageIntoExperience() {
  if (missionDamage + captureExp > 0) AddExperience(ProcessMissionDamage() + captureExp);
  missionDamage = captureExp = 0;
}

void Player::StartTrip(bool attack) {
  LoseLetterOfMarque();
  if (GetNumberOfLifeShipsInThisArea() == 0) {
    initialized = false;
    return Init();
  }
  isSailing = true;
  TurnDamageIntoExperience();
  if (!nextLocation) {
    Log::Error("StartTrip  has no nextLocation");
    return;
  }

  const bool fromOpenWorld = openWorld;
  const bool staysInPort = IsInBaseOrTown() && !attack && nextLocation->In(area);
  LeaveArea();
  NoteGoodsOfTheDay(*nextLocation);
  attackTown = attack || IsDefending(*nextLocation);
  RollEncounter(*nextLocation, fromOpenWorld);
  SailTo(*nextLocation);
  Arrive(!staysInPort);
}

void Player::SwitchToTown() {
  LeaveArea();
  NoteGoodsOfTheDay(*nextLocation);
  area = nextLocation->area;
  // The shop and the quay know by themselves where he last saw them.
  Visit& visit = career.business.visit;
  visit.siegeNewsDue = visit.townNewsDue = true;
  visit.rumourDay = -1;
  Arrive(false);
}

void Player::StartOpenWorld() {
  ActivateOneShipInPort();
  if (GetNumberOfLifeShipsInThisArea() == 0) return StartTrip();  // Which goes back to the save.
  TurnDamageIntoExperience();
  openWorldFromPort = LeaveArea();
  openWorld = true;
  canShowAdsInCurrentTrip = true;
}

int Player::TripHours(int miles) {
  const int knots = upgrade.Has(eSkill::sailor2) ? 7 : upgrade.Has(eSkill::sailor1) ? 6 : 5;
  return miles / knots;
}

void Player::AddDays(int days) {
  day += days;
  GameDate::Init();
  StepShipPlansDevelopment(days);
}

int Player::GetTownFeeForCurrentFleet(eParty p, int fleetArea) {
  if (!Party::IsNation(p) || GetReputation(p) > Reputation::merchant) return 0;
  int fee = 0;
  for (const ManifestPtr& ship : GetShipsManifestsInArea(fleetArea)) {
    if (ship->activeShip) fee += ship->PortFee();
  }
  return GetReputation(p) > Reputation::sailor ? fee : 2 * fee;
}

bool Player::CanSailTo(int newArea, eParty p) {
  return newArea == area && !HasFledToOpenSea() ? attackingEnemyBase || attackTown : IsWelcomeIn(newArea, p);
}

bool Player::CanAutoSailTo(int newArea, eParty p) {
  if ((newArea == area && !HasFledToOpenSea()) || IsTownConquered(newArea)) return true;
  return newArea >= Areas::kFirstHiddenTown ? IsTownUncovered(newArea) : IsWelcomeIn(newArea, p);
}
