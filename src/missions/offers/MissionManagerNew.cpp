/*
 * Turns rumour numbers into missions on the chart. The tavern names its number, while AddMission
 * draws one to suit level, task, skill and party, and both go through Rummors. StartYielded uses
 * the same draw to supply a captain who arrives with no mission.
 */
#include "missions/offers/MissionManagerNew.h"

#include "missions/jobs/Job.h"
#include "missions/sea/Mission.h"
#include "state/Player.h"
#include "world/map/Map.h"

COMPONENT(MissionManagerNew);

namespace {

/// By rumour number, from the tamest on. The tavern sells the first five.
constexpr std::array kRumours{eMission::cargo,       eMission::intercept, eMission::fight,
                              eMission::convoy,      eMission::smuggler,  eMission::helpMerchant,
                              eMission::killPirates, eMission::taxShip,   eMission::slaveShip};
constexpr int kSmugglerRumour = 4;
constexpr int kLastGovernorsRumour = 7;
constexpr int kArrivalFrames = 12;
constexpr int kLastLevelWithTwo = 5;

int DrawRumour() {
  if (Player::task <= eTask::towns) return 0;
  // The range widens with the level, so beginners draw from the tame end of the table.
  if (Player::GetLevel() <= 2) return Random::Range(0, Player::GetLevel() + 1);

  const int rumour = Random::Range(0, int(kRumours.size()));
  // Without the skill he draws again from the numbers below the smuggler's.
  if (rumour == kSmugglerRumour && !Player::upgrade.Has(eSkill::smuggler)) return Random::Range(0, kSmugglerRumour);
  const bool fromGovernor = rumour > kSmugglerRumour && rumour <= kLastGovernorsRumour;
  // Numbers 5 to 7 are redrawn for a freelancer, while 8 stays open to him.
  return fromGovernor && Player::homeParty == eParty::freelancer ? Random::Range(1, kSmugglerRumour) : rumour;
}

}  // namespace

MissionPtr MissionManagerNew::AddMission() { return Rummors(DrawRumour()); }

MissionPtr MissionManagerNew::Rummors(int b) {
  // A number outside the table is taken as an eMission value itself, so it does not index the
  // array.
  return Player::GenerateMission(b >= 0 && b < std::ssize(kRumours) ? kRumours[size_t(b)] : eMission(b));
}

bool MissionManagerNew::IsWordWasted() {
  return Player::job.type == eJob::escort || (Map::IsJobAtSea() && !Player::job.IsJobOnMission());
}

void MissionManagerNew::PointOut(Mission& mission) {
  mission.paidFor = true;
  Map::CenterOnLocationAfterOpen(Map::GetLocation(mission.area), false);
}

std::string MissionManagerNew::KeyForMarked(std::string key) { return Map::IsJobAtSea() ? key + "_Later" : key; }

Task MissionManagerNew::StartYielded() {
  co_await Frames(kArrivalFrames);
  // Checked after the wait, so the state that counts is that of the twelfth frame.
  if (!Player::IsInBaseOrTown() || Player::GetMissionsNum() > 0 || Player::task < eTask::moveFromWarehouse) co_return;
  AddMission();
  if (Player::GetLevel() <= kLastLevelWithTwo) AddMission();
}
