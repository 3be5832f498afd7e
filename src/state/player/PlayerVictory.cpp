// What a won mission pays, and the towns that the player has conquered.
#include <utility>

#include "missions/jobs/Job.h"
#include "missions/quests/SideQuestsManager.h"
#include "missions/sea/Mission.h"
#include "sea/controller/Mission_UI.h"
#include "state/Areas.h"
#include "state/Player.h"
#include "state/bases/BData.h"
#include "state/factions/Party.h"
#include "state/factions/Reputation.h"
#include "state/fleet/Manifest.h"
#include "ui/text/Trl.h"

namespace {

// Experience.
constexpr int kFightExperience = 10;
constexpr int kServiceExperience = 30;
constexpr int kAssaultExperience = 50;

// Reputation.
constexpr int kBeatenNation = -7;
constexpr int kServedNation = 15;
constexpr int kRepelledAttacker = -3;
constexpr int kDefendedHome = 10;
constexpr int kRobbedOfTown = -100;

constexpr int kStarterShot = 30;

std::string GainLine(const std::string& key, int amount) { return fmt::format("{} +{}", Trl::Get(key), amount); }

int TownBattleExperience() { return Player::attackTown ? kAssaultExperience : 0; }

/// What each nation thinks of him, by eParty.
std::map<eParty, int> Standings() {
  // Whole points rather than fractions, so a reputation of 0.25 becomes 25 and LostStandings
  // compares the numbers that it prints.
  std::map<eParty, int> points;
  for (const eParty party : EnumValues<eParty>()) {
    if (Party::IsNation(party)) points[party] = RoundToInt(100 * Player::GetReputation(party));
  }
  return points;
}

/// Who thinks less of him than before, and whose ports that has closed to him.
std::vector<std::string> LostStandings(const std::map<eParty, int>& before) {
  // Both maps come from Standings and so hold the same nations, which is why `at` finds each one.
  // A fall from 20 to 13 is told as -7.
  const int leastWelcome = RoundToInt(100 * Reputation::smuggler);
  std::vector<std::string> lines;
  for (const auto& [nation, points] : Standings()) {
    const int had = before.at(nation);
    if (points >= had) continue;
    lines.push_back(fmt::format("{} ({}) {}", Trl::Get("tReputation"), Party::GetName(nation), points - had));
    // Only the step across the limit is told. A nation that was already below it gets its loss
    // line but no second word about ports.
    if (had >= leastWelcome && points < leastWelcome)
      lines.push_back(Trl::GetFormat("tPortsClosed", Trl::Get("tPartyOf_" + EnumName(nation))));
  }
  return lines;
}

/// Puts the scene's damage through the curve, and gives the mission that has been won, if there is one.
MissionPtr WonMission() {
  // The result replaces the raw damage, so calling this twice for one fight would bend it twice:
  // 300 becomes 175, then 137.
  Player::missionDamage = Player::ProcessMissionDamage();
  return Player::GetMission(Player::area);
}

/// Pays out the scene's experience and returns the line that says so.
std::string AwardExperience(int bonus) {
  // Each counter is emptied as it is read, so no later payout can count it again. A processed
  // damage of 150 with no capture and a bonus of 10 gives 160 points.
  const int points = std::exchange(Player::missionDamage, 0) + std::exchange(Player::captureExp, 0) + bonus;
  Player::AddExperience(points);
  return GainLine("tExperience", Player::ExperienceGain(points));
}

/// Only the five old powers follow the player's ordinary fights.
void ChangeStanding(int points, eParty party) {
  if (party <= eParty::netherland) Player::AddReputation(points, party);
}

void Build(std::initializer_list<eBuilding> kinds) {
  for (const eBuilding kind : kinds) Player::AddManifest(BData::Construct(kind));
}

/// Some bases are taken with their buildings standing. The poorer the player, the more cotton he finds.
void BuildStarterBuildings(int base) {
  // Each group includes the smaller one: base 0 gets the warehouse, shipyard and farm, 5 and 6
  // also the village buildings, 10 and 11 all of them. Other bases get nothing.
  const bool isTown = base == 10 || base == 11;
  const bool isVillage = isTown || base == 5 || base == 6;
  if (base != 0 && !isVillage) return;

  const ManifestPtr warehouse = BData::Construct(eBuilding::Warehouse);
  // With no gold 240 / 18 gives 13, which is cut to 8. With 150 gold he finds 5, and from 240
  // upwards the lower limit leaves him 2.
  warehouse->hold->Add(eCargo::cotton, Clamp((240 - Player::GetGold()) / 18, 2, 8));
  warehouse->hold->Add(eCargo::ball, kStarterShot);
  Player::AddManifest(warehouse);
  Build({eBuilding::Shipyard, eBuilding::Farm});
  if (isVillage) Build({eBuilding::Shop, eBuilding::Tavern, eBuilding::Rummaker});
  if (isTown) Build({eBuilding::Lumbermill, eBuilding::Sailmaker});
}

bool HasJobHere(eJob kind) { return Player::job.type == kind && Player::job.GetArea() == Player::area; }

// The price is read before the job is cleared, because the callers still need it for their text.
int CollectJobPay() {
  const int pay = Player::job.price;
  Player::AddGold(pay);
  Player::job.Clear();
  return pay;
}

void RewardTownDefence(std::vector<std::string>& lines) {
  // Must be copied first, since CollectJobPay clears the job on the next line.
  const eParty attacker = Player::job.party;
  lines.push_back(Trl::GetFormat("tJobProtectTownEnd", CollectJobPay(), kDefendedHome));
  Player::AddReputation(kRepelledAttacker, attacker);
  Player::AddReputation(kDefendedHome, Player::homeParty);
}

void RewardTownConquest(eParty owner, std::vector<std::string>& lines) {
  // Goes past ChangeStanding, so an owner outside the five old powers is charged too. One of those
  // five has already been charged kBeatenNation in Victory.
  Player::AddReputation(kRobbedOfTown, owner);
  Player::AddTown(Player::area);
  Player::AddGold(Player::attackTownGoldReward);
  lines.push_back(Trl::GetFormat("tTownConquered", Player::attackTownGoldReward));
  if (HasJobHere(eJob::attackTown)) lines.push_back(Trl::GetFormat("tJobAttackTownEnd", CollectJobPay()));
}

void ShowVictory(const std::vector<std::string>& lines) { Mission_UI::SetVictoryText(Str::Join(lines, "\n")); }

}  // namespace

// Full value up to 100, half of the next hundred, a quarter of the third, so 150 gives 125 and 260
// gives 165. The pieces meet at 100, 150 and 175, and beyond 300 only chance adds to 175.
int Player::ProcessMissionDamage(int damage) {
  if (damage <= 100) return damage;
  if (damage <= 200) return 100 + (damage - 100) / 2;
  if (damage <= 300) return 150 + (damage - 200) / 4;
  return 175 + Random::Range(0, 25);
}

// False means that a side quest tells of the victory itself and no text was set here. True is also
// the answer when there was no mission or only a cargo one, and then nothing is paid.
bool Player::Victory() {
  const MissionPtr mission = WonMission();
  if (!mission || mission->type == eMission::cargo) return true;

  // Has to be taken before the first change of reputation, or LostStandings would miss that loss.
  const std::map<eParty, int> standings = Standings();
  std::vector<std::string> lines{AwardExperience(kFightExperience + TownBattleExperience())};
  ChangeStanding(kBeatenNation, mission->party);
  // Counts only a base beyond the furthest one so far. Raising maxBaseArea keeps a second win at
  // the same base from bringing its buildings again.
  if (area < Areas::kFirstTown && area > maxBaseArea) {
    lines.push_back(Trl::Get("tBaseCaptured"));
    maxBaseArea = area;
    BuildStarterBuildings(area);
  }
  // The flag is set for either side of a town battle, and only the job tells defence from
  // conquest. Without a matching protectTown job the town becomes his.
  if (attackTown && HasJobHere(eJob::protectTown)) {
    RewardTownDefence(lines);
  } else if (attackTown) {
    RewardTownConquest(mission->party, lines);
  }

  // The quest is asked before the losses are worked out, so any reputation that it costs is among
  // them.
  const bool questTells = job.type == eJob::sideQuest && SideQuestsManager::ActiveQuestJob_OnVictory();
  const std::vector<std::string> losses = LostStandings(standings);
  if (questTells) {
    // The rewards have been paid by now, but their lines are dropped in favour of the quest's own
    // telling. Only the losses are kept for the later report.
    if (!losses.empty()) independentMissionsReport.push_back(Str::Join(losses, "\n"));
    return false;
  }
  lines.insert(lines.end(), losses.begin(), losses.end());
  ShowVictory(lines);
  return true;
}

void Player::VictoryMerchant() {
  const MissionPtr mission = WonMission();
  if (!mission) return;
  const std::string experienceLine = AwardExperience(kServiceExperience + TownBattleExperience());
  ChangeStanding(kServedNation, mission->party);
  ShowVictory({Trl::Get("tMerchantSaved"), experienceLine, GainLine("tReputation", kServedNation)});
}

void Player::VictoryKillPirates() {
  const MissionPtr mission = WonMission();
  if (!mission) return;
  const std::string experienceLine = AwardExperience(kServiceExperience + TownBattleExperience());
  ChangeStanding(kServedNation, mission->party);
  // Fetched once, so that the sum paid and the sum shown are the same.
  const int bounty = mission->PiratesReward();
  AddGold(bounty);
  ShowVictory({experienceLine, GainLine("tReputation", kServedNation), GainLine("tGold", bounty)});
}

// Always adds the assault bonus, whatever attackTown says: 60 points before damage and captures.
// No reputation changes, and the siege mark goes back to -1.
void Player::VictorySiege() {
  const MissionPtr mission = WonMission();
  if (!mission || mission->type == eMission::cargo) return;
  const std::string experienceLine = AwardExperience(kFightExperience + kAssaultExperience);
  special.ClearBaseUnderSiege();
  ShowVictory({Trl::Get("tSiegeEnd"), "", experienceLine});
}

void Player::AddTown(int townArea) { towns.push_back(townArea); }

// The last town fills the gap, so the order of the list is not kept. An unknown town changes
// nothing, and only the first match is removed.
void Player::RemoveTown(int townArea) {
  const auto town = std::ranges::find(towns, townArea);
  if (town == towns.end()) return;
  *town = towns.back();
  towns.pop_back();
}

// Filters a copy, so those towns stay in the list and IsTownConquered still finds them. Gives -1
// when none is left.
int Player::GetRandomConqueredTown() {
  std::vector<int> garrisoned = towns;
  std::erase_if(garrisoned, IsExtraBaseReward);  // They have become bases.
  return garrisoned.empty() ? -1 : Random::Pick(garrisoned);
}

bool Player::IsTownConquered(int townArea) { return std::ranges::count(towns, townArea) > 0; }
