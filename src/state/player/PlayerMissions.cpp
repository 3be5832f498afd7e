// The missions on the chart, and the one that belongs to the current voyage alone.
#include <utility>

#include "missions/jobs/Job.h"
#include "missions/sea/Mission.h"
#include "state/Areas.h"
#include "state/Player.h"
#include "state/factions/Party.h"
#include "world/map/Location.h"
#include "world/map/Map.h"

namespace {

// Creates, stores and looks up the missions that the player can sail to. Chart missions live in
// the slots of mis, where a null pointer marks a free one; the voyage's encounter lives in
// tmpMission and a job's own in job.mission, both outside that list. Lookups prefer a stored
// mission and build one on the spot only for a base or a town. Encounters overwrite tmpMission, so
// there is at most one at a time.
constexpr size_t kInitialSlots = 8;
constexpr int kMissionRangeMiles = 160;

MissionPtr NewMission(int area, eMission kind) {
  auto mission = std::make_shared<Mission>();
  mission->Generate(area, kind);
  return mission;
}

MissionPtr NewListedMission(int area, eMission kind) {
  MissionPtr mission = NewMission(area, kind);
  Player::AddMission(mission);
  return mission;
}

/// The spot where a job's own mission waits, which an encounter must leave free.
int JobSpot() { return Player::job.IsJobOnMission() ? Player::job.GetArea() : -1; }

/// Null while the player is a beginner, or when no spot on the way is free.
MissionPtr NewEncounter(eMission kind, int excludedSpot) {
  // The last encounter is dropped before any check, so a call that returns null leaves none behind
  // either.
  Player::tmpMission = nullptr;
  if (Player::task < eTask::level2 || !Player::nextLocation) return nullptr;
  const std::vector<int> spots =
      Map::GetFreeMissionLocationBetween(Player::area, Player::nextLocation->area, excludedSpot);
  if (!spots.empty()) Player::tmpMission = NewMission(Random::Pick(spots), kind);
  return Player::tmpMission;
}

eMission KindOfBase(int area) {
  if (!Player::IsOwnBase(area)) return eMission::fightForBase;
  return area == Player::special.GetBaseUnderSiege() ? eMission::siege : eMission::isBase;
}

eMission KindOfTown() {
  if (!Player::attackTown) return eMission::town;
  // The job must name this very town. With a protectTown job for another place, attackTown still
  // gives an attack here.
  const bool defending = Player::job.type == eJob::protectTown && Player::job.GetArea() == Player::area;
  return defending ? eMission::protectTown : eMission::attackTown;
}

/// The tutorial cannot go on without its second salvage.
bool AreMissionsPinned() { return Player::task == eTask::recoverCargo2; }

}  // namespace

MissionPtr Player::GetMission(int inArea) {
  // In the open world only the list is searched, so tmpMission and job.mission are passed over. A
  // stored mission goes before the base or town at the same place.
  if (MissionPtr mission = openWorld ? GetMissionMission(inArea) : GetExistingMission(inArea)) return mission;
  const Location* place = Map::GetLocation(inArea);
  // Built anew on each call and not put in the list, so two calls for one base give two separate
  // objects.
  if (place && place->type == eLoc::isBase) return NewMission(inArea, KindOfBase(inArea));
  if (place && place->type == eLoc::town) return NewMission(inArea, KindOfTown());
  return nullptr;
}

MissionPtr Player::GetExistingMission(int inArea) {
  // The order decides when several missions share a place: the encounter hides the job's mission,
  // and both hide a listed one.
  for (const MissionPtr& mission : {tmpMission, job.mission}) {
    if (mission && mission->In(inArea)) return mission;
  }
  return GetMissionMission(inArea);
}

MissionPtr Player::GetMissionMission(int inArea) {
  for (const MissionPtr& mission : mis) {
    if (mission && mission->In(inArea)) return mission;
  }
  return nullptr;
}

bool Player::HasMissionInArea(int inArea) { return GetMissionMission(inArea) != nullptr; }

// Empty slots are not missions: eight slots with five null ones count as 3.
int Player::GetMissionsNum() { return int(std::ssize(mis) - std::ranges::count(mis, MissionPtr())); }

bool Player::IsGeneratedMission() { return tmpMission && !IsInBaseOrTown(); }

void Player::AddMission(MissionPtr mission) {
  // The first mission lays out eight empty slots and takes the first. Later ones fill the earliest
  // gap, and the list grows only when no slot is free.
  if (mis.empty()) mis.resize(kInitialSlots);
  if (const auto slot = std::ranges::find(mis, MissionPtr()); slot != mis.end()) {
    *slot = std::move(mission);
  } else {
    mis.push_back(std::move(mission));
  }
}

void Player::RemoveMission(MissionPtr mission) {
  // The slot is emptied, not erased, so the list keeps its size and RemoveGovernorsMissions can
  // call this while it walks through mis. The by-value parameter matters there too, since the
  // caller passes a reference to the very slot that is being cleared.
  if (!AreMissionsPinned()) std::ranges::replace(mis, mission, MissionPtr());
}

void Player::RemoveAllMissions() {
  if (task != eTask::welcome) std::ranges::fill(mis, MissionPtr());
}

void Player::RemoveGovernorsMissions() {
  for (const MissionPtr& mission : mis) {
    if (mission && mission->IsGovernors()) RemoveMission(mission);
  }
}

void Player::SetHomeParty(eParty p) {
  const eParty previous = std::exchange(homeParty, p);
  // Only turning freelancer withdraws missions, job and offer; a move to another party stops here
  // with all of them kept.
  if (p != eParty::freelancer) return;
  RemoveGovernorsMissions();
  if (job.type == eJob::attackTown || job.type == eJob::protectTown) job.Clear();
  jobOffer.type = eJob::none;
  Party::OnResetPlayerHomeParty(previous);
}

MissionPtr Player::GenerateFirstMission() { return NewListedMission(Areas::kFirstSalvage, eMission::cargo); }

MissionPtr Player::GenerateSecondMission() { return NewListedMission(Areas::kSecondSalvage, eMission::cargo); }

MissionPtr Player::GenerateMission(eMission kind) {
  std::vector<int> spots = Map::GetFreeMissionLocationAround(area, kMissionRangeMiles);
  // Two fights in one place would leave no way to the second.
  std::erase(spots, JobSpot());
  // A ship that is merely on offer has its place kept free as well, for the job may still be
  // accepted.
  if (jobOffer.type == eJob::captureShip) std::erase(spots, jobOffer.area);
  return spots.empty() ? nullptr : NewListedMission(Random::Pick(spots), kind);
}

MissionPtr Player::GenerateCaptureShipMission(int missionArea) {
  // Held by the job and not by the list, so GetMissionsNum does not count it and GetMissionMission
  // does not find it.
  return job.mission = NewMission(missionArea, eMission::captureShip);
}

MissionPtr Player::GenerateSideQuestMission(int missionArea) {
  return job.mission = NewMission(missionArea, eMission::sideQuest);
}

MissionPtr Player::GeneratePiratesMission() { return NewEncounter(eMission::meetPirates, JobSpot()); }

MissionPtr Player::GenerateSideQuestEscortMission() { return NewEncounter(eMission::sideQuest, -1); }

void Player::GenerateSmugglingMission() {
  // Cleared here as well, because NewEncounter is not reached when no customs are waiting, and the
  // last voyage's encounter would stay.
  tmpMission = nullptr;
  // A town that he has taken watches no shore against him.
  const eParty customs = nextLocation ? nextLocation->party : eParty::player;
  // Without a destination customs is eParty::player, so this test covers that case too.
  if (customs != homeParty && customs != eParty::player) GeneratePursuitMission(customs);
}

void Player::GeneratePursuitMission(eParty pursuer) {
  if (const MissionPtr patrol = NewEncounter(eMission::meetPatrol, JobSpot())) patrol->party = pursuer;
}
