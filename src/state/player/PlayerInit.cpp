// Beginning a career, from the save or anew, and emptying it again.
#include "cloud/account/CloudSave_UserSession.h"
#include "cloud/save/CloudSave_Controller.h"
#include "engine/services/Prefs.h"
#include "frame/config/GameConfig.h"
#include "state/Areas.h"
#include "state/Player.h"
#include "state/daily/DailyReward.h"
#include "state/factions/Party.h"
#include "state/fleet/Manifest.h"
#include "state/story/GameDate.h"
#include "store/shop/GameIAPShop_Callbacks.h"
#include "ui/text/Trl.h"

namespace {

// Brings the player's career into being when the game starts and hands out what is waiting for
// him. Init loads the save, or has StartNewGame build a fresh career if there is none to load, and
// then grants owned products and the daily reward. The loading is guarded by the initialized flag,
// while the grants run on every call.
constexpr int kStartingGold = 10;
constexpr int kStartingHour = 13;
constexpr int kCurrentRules = 1;

void StartNewGame() {
  // Kept aside because resetting the career would wipe it.
  const int owner = Player::startGameCloudSaveUserID;
  Player::career = {};
  Player::initialized = true;
  Player::startGameCloudSaveUserID = owner;
  Player::special.SetGameRulesVersion(kCurrentRules);
  Player::gold = kStartingGold;
  Player::AddGold(Prefs::GetInt(Player::addInitGold));
  Player::area = Areas::kFirstSalvage;
  Player::hour = kStartingHour;
  GameDate::Init();

  // The empty fleet must be in place before AddShip, or it would replace the one holding the
  // sloop.
  Player::manifest = Fleet(Fleet::Items{});
  const ManifestPtr sloop = Player::AddShip(Player::defaultShipTypeID);
  sloop->myName = Trl::Get("tFirstSloopName");
  Player::GenerateFirstMission();
}

}  // namespace

void Player::Init() {
  startedMission = nullptr;
  isSailing = false;

  // StartMissionMulti2 clears this flag to force a reload when the manifest is missing.
  if (!initialized) {
    indepMiss_RequiredCrewPercent = GameConfig::GetConfigValueAsInt("indepMiss_RequiredCrewPercent");
    indepMiss_AllowPremiumShips = GameConfig::GetConfigValueAsBool("indepMiss_AllowPremiumShips");
    if (!Load()) StartNewGame();
    // Comes after loading, as the party is part of what is loaded.
    Party::SetPlayer(party);
  }
  GameIAPShop_Callbacks::GrantOwnedProducts();
  KeepPortGoods();
  ClaimDailyReward();
}

void Player::ClearAllMembers() {
  career = {};
  startGameCloudSaveUserID = int(CloudSave_UserSession::logged_account_id);
}

void Player::ClaimDailyReward() {
  // At a sea spot the reward is not even loaded, so it is left for a later call.
  if (Areas::IsSeaSpot(area)) return;
  DailyReward::Load();
  if (DailyReward::rewardGold <= 0 && DailyReward::rewardSkillPoint <= 0 && DailyReward::rewardRepairKit <= 0) return;

  AddGold(DailyReward::rewardGold);
  AddSkillPoints(DailyReward::rewardSkillPoint);
  special.AddRepairKit(DailyReward::rewardRepairKit);
  // The amounts must be read before this, and the career stored before it is sent, so that the
  // cloud gets the save with the reward in it.
  DailyReward::Clear();

  RaiseChangesCounter();
  StoreCareer();
  CloudSave_Controller::ResetLastSendTime();
  CloudSave_Controller::Instance()->TrySendChangedLocalSave();
}
