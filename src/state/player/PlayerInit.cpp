// Beginning a career, from the save or anew, and emptying it again.
#include <utility>

#include "cloud/account/CloudSave_UserSession.h"
#include "cloud/save/CloudSave_Controller.h"
#include "frame/config/GameConfig.h"
#include "missions/jobs/Job.h"
#include "missions/quests/SideQuestsManager.h"
#include "state/Areas.h"
#include "state/Player.h"
#include "state/daily/DailyReward.h"
#include "state/factions/Party.h"
#include "state/fleet/Manifest.h"
#include "state/story/GameDate.h"
#include "ui/text/Trl.h"

Job Player::job;
Job Player::jobOffer;

namespace {

constexpr int kStartingGold = 10;
constexpr int kStartingHour = 13;
constexpr int kNeutralReputation = 50;
constexpr int kSpanishReputation = 77;  // Just a merchant, so the first port charges no fee.
constexpr int kNoBaseYet = -2;          // At -1 the first pirate base appears on the chart.
constexpr int kCurrentRules = 1;

void ResetReputations() {
  Player::reputation.fill(kNeutralReputation);
  for (int* nation : {&Player::reputationPortugal, &Player::reputationUSA, &Player::reputationHaiti,
                      &Player::reputationVenezuela, &Player::reputationColombia, &Player::reputationMexico,
                      &Player::reputationPanama, &Player::reputationDominican}) {
    *nation = kNeutralReputation;
  }
  Player::reputationSmuggler = 0;
  Player::reputationFerry = 0;
  Player::reputationCaptain = Player::defReputationCaptain;
}

void ResetOnlineRecords() {
  Player::netBannedPlayersIDs.clear();
  Player::netBannedPlayersNames.clear();
  Player::netBannedPlayersChanged = false;
  Player::netFairnessRatingVal = 0;
  Player::netFairnessRatingUpdateTime = {};
  Player::netFairnessRatingStartedGame = false;
  Player::netFairnessRatingChanged = false;
  Player::lastCompletedChallangeOfTheDayId = 0;
  Player::currentChallangeOfTheDayId = 0;
  Player::currentChallangeOfTheDayCounter1 = 0;
  Player::currentChallangeOfTheDayCounter2 = 0;
  Player::currentRubyCount = 0;
  Player::totalReceivedRubyCount = 0;
  Player::inAppPurchasesLog.clear();
}

/// What the save of an older release may lack, and so must have a value before any save is read.
void ResetToDefaults() {
  Player::job = {};
  Player::jobOffer = {};
  Player::upgrade.Init();
  Player::pirateFlags.Init();
  Player::special.Init();
  Player::party = eParty::player;
  Player::subTask = 0;
  Player::shipPlans.clear();
  Player::shipPlansDeveloped.clear();
  Player::shipsOnIndependentMission.clear();
  Player::extraBasesRewards.clear();
  Player::customizedShipColors.clear();
  ResetReputations();
  ResetOnlineRecords();
}

void ResetProgress() {
  Player::day = 0;
  Player::pseudominute = 0;
  Player::maxBaseArea = kNoBaseYet;
  Player::maxMap = 0;
  Player::task = eTask::welcome;
  Player::experience = 0;
  Player::skillPoints = 0;
  Player::level = 1;
  Player::lastPaymentDay = 0;
  Player::nextMultiplayerID = 1;
}

void ResetVoyage() {
  Player::tmpMission = nullptr;
  Player::nextLocation = nullptr;
  Player::nextLocationParty = eParty::player;
  Player::missionDamage = 0;
  Player::captureExp = 0;
  Player::isSailing = false;
  Player::canShowAdsInCurrentTrip = false;
  Player::attackingEnemyBase = false;
  Player::attackTown = false;
  Player::attackTownVictory = false;
  Player::currSpawnShipsStartPos = kZero;
  Player::currSpawnShipBookPos = kZero;
  Player::lastActiveShip.clear();
  Player::areaBeforeMulti = 0;
  Player::infoMerchantsAutoGold = 0;
  Player::infoMerchantsExtraAutoGold = 0;
  Player::infoMerchantsAutoCargo.fill(0);
}

void StartNewGame() {
  ResetProgress();
  Player::special.SetGameRulesVersion(kCurrentRules);
  Player::gold = kStartingGold;
  Player::AddGold(std::exchange(Player::addInitGold, 0));
  Player::area = Areas::kFirstSalvage;
  Player::hour = kStartingHour;
  GameDate::Init();

  Player::manifest = Fleet(Fleet::Items{});
  const ManifestPtr sloop = Player::AddShip(Player::defaultShipTypeID);
  sloop->myName = Trl::Get("tFirstSloopName");
  Player::mis.clear();  // A career that was given up before its first save has left its salvage on the chart.
  Player::GenerateFirstMission();
}

}  // namespace

void Player::Init() {
  startedMission = nullptr;
  isSailing = false;

  if (!initialized) {
    indepMiss_RequiredCrewPercent = GameConfig::GetConfigValueAsInt("indepMiss_RequiredCrewPercent");
    indepMiss_AllowPremiumShips = GameConfig::GetConfigValueAsBool("indepMiss_AllowPremiumShips");
    ResetToDefaults();
    homeParty = eParty::freelancer;
    Party::SetPlayer(party);
    reputation[size_t(eParty::spain)] = kSpanishReputation;
    currTreasureIslandId = 0;
    currTreasureIslandTownId = 0;
    checkLoadedTreasureIslandId = false;
    initialized = true;
    if (!Load()) StartNewGame();
  }
  ClaimDailyReward();
}

void Player::ClearAllMembers() {
  ResetToDefaults();
  ResetProgress();
  ResetVoyage();
  initialized = false;
  homeParty = eParty::player;
  gold = 0;
  addInitGold = 0;
  area = 0;
  hour = 0;
  netName.clear();
  manifest = {};
  mis.clear();
  towns.clear();
  ClearUncoveredTowns();
  usedFreeBonusItems.clear();
  unknownRestOfSave.clear();
  startGameCloudSaveUserID = int(CloudSave_UserSession::logged_account_id);
  loadededver83orLater = loadededver84orLater = loadededver85orLater = loadededver97orLater = false;
  SideQuestsManager::ClearAllMembers();
}

void Player::ClaimDailyReward() {
  if (Areas::IsSeaSpot(area)) return;
  DailyReward::Load();
  if (DailyReward::rewardGold <= 0 && DailyReward::rewardSkillPoint <= 0 && DailyReward::rewardRepairKit <= 0) return;

  AddGold(DailyReward::rewardGold);
  AddSkillPoints(DailyReward::rewardSkillPoint);
  special.AddRepairKit(DailyReward::rewardRepairKit);
  DailyReward::Clear();

  RaiseChangesCounter();
  StoreGameSave(GetSaveString());
  CloudSave_Controller::ResetLastSendTime();
  CloudSave_Controller::Instance()->TrySendChangedLocalSave();
}
