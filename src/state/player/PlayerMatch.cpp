// A match is sailed with the player's own ships, but may change nothing in his career except what it pays and uses up.
#include <utility>

#include "cloud/save/CloudSave_Controller.h"
#include "engine/services/Prefs.h"
#include "match/MultiplayerGame.h"
#include "match/spawn/PlayerMulti.h"
#include "missions/sea/Mission.h"
#include "ships/Ship.h"
#include "state/Areas.h"
#include "state/Player.h"
#include "state/factions/Party.h"
#include "state/fleet/Manifest.h"
#include "state/player/SaveFields.h"
#include "world/map/Location.h"
#include "world/map/Map.h"
#include "world/weather/Weather.h"

namespace {

using enum eMultiGameType;

/// The divisor does not turn degrees into radians, but every peer derives its wind this way.
void SetWindFrom(float heading) {
  const float angle = heading / 6.2831855f;
  Weather::SetWindDirection({std::cos(angle), 0, std::sin(angle)});
}

void SetMatchWind(MultiplayerGame& match, float startHeading) {
  if (match.gameConfig.gameType == eMultiGameTypeRacing) SetWindFrom(startHeading);
  if (match.gameConfig.gameType != eMultiGameTypePortAttack) return;
  const int side = match.Rand() % 2 == 0 ? 90 : 270;
  SetWindFrom(float(side + match.Rand() % 40 - 20));
}

std::vector<ManifestPtr> ShipsBroughtBy(const MultiplayerPlayer& player, eMultiGameType type) {
  if (type == eMultiGameTypeBattleships) return {Player::AddShip(Player::defaultShipTypeID)};
  const std::vector<ManifestPtr> available = Player::GetShipsManifestsAvailableForMultiplayer();
  std::vector<ManifestPtr> ships;
  for (const MultiplayerShipInfo& choice : player.selectedShips) {
    if (size_t(choice.localIndex) < available.size()) {
      ships.push_back(available[size_t(choice.localIndex)]);
    } else {
      Log::Error("invalic localIndex");
    }
  }
  return ships;
}

/// The fairness rating and the bans as they stand after the match.
struct OnlineRecords {
  bool fairnessChanged = Player::netFairnessRatingChanged;
  int fairness = Player::netFairnessRatingVal;
  DateTime fairnessTime = Player::netFairnessRatingUpdateTime;
  bool startedGame = Player::netFairnessRatingStartedGame;
  bool bansChanged = Player::netBannedPlayersChanged;
  std::vector<uint32_t> bannedIDs = Player::netBannedPlayersIDs;
  std::vector<std::string> bannedNames = Player::netBannedPlayersNames;

  void EnterInto(Career& career) const {
    if (fairnessChanged) {
      career.netFairnessRatingVal = fairness;
      career.netFairnessRatingUpdateTime = fairnessTime;
      career.netFairnessRatingStartedGame = startedGame;
      career.netFairnessRatingChanged = false;
    }
    if (bansChanged) {
      career.netBannedPlayersIDs = bannedIDs;
      career.netBannedPlayersNames = bannedNames;
      career.netBannedPlayersChanged = false;
    }
  }
};

std::vector<ManifestPtr> ShipsThatTookPart() {
  std::vector<ManifestPtr> ships = Player::manifestsRemovedInMultiplayer;
  for (const ManifestPtr& item : Player::manifest) {
    if (item->ship) ships.push_back(item);
  }
  return ships;
}

/// What he has found in the match stays there, even if the shot has been in his guns and out again.
void EnterCargo(CargoHold& own, const CargoHold& sailed) {
  const std::array<int, kCargoKinds> before = own.hold;
  own.CopyCargoFromMultiplayer(sailed);
  for (size_t good = 0; good < before.size(); ++good) own.hold[good] = std::min(own.hold[good], before[good]);
}

/// What was left in the purse and the holds when the match ended.
struct Stores {
  std::vector<ManifestPtr> ships = ShipsThatTookPart();
  int repairKits = Player::special.GetRepairKitCount();
  int gold = Player::GetGold();

  void EnterInto(Career& career, eMultiGameType type) const {
    career.special.SetRepairKitCount(repairKits);
    career.gold = gold;
    if (type == eMultiGameTypeRacing || type == eMultiGameTypeBattleships) return;
    for (const ManifestPtr& sailed : ships) {
      const auto saved = std::ranges::find(career.manifest, sailed->uid, &Manifest::uid);
      if (saved == career.manifest.end() || !(*saved)->IsShip()) continue;
      EnterCargo(*(*saved)->hold, *sailed->hold);
      (*saved)->UpdateCargoSize();
    }
  }
};

void CollectReward(Career& career) {
  const MultiplayerGame* match = MultiplayerGame::instance;
  if (!match) return;
  career.AddGold(match->finishMissionTotalRewardGold);
  career.AddExperience(match->GetExperienceToBank());
}

/// Nothing for one of an older release, whose ships are brought up to date only where it is loaded.
std::optional<Career> StoredCareer() {
  std::optional<Career> stored = ReadSave(Player::LoadGameSave());
  return stored && stored->loadededver97orLater ? std::move(stored) : std::nullopt;
}

bool IsRewardStored() { return MultiplayerGame::instance && MultiplayerGame::instance->rewardStored; }

void OnRewardStored() {
  if (MultiplayerGame::instance) MultiplayerGame::instance->rewardStored = true;
  CloudSave_Controller::ResetLastSendTime();  // He may go on with another device.
}

/// Reloads the save, and lays over it what the match changed online and, if it counts, what it paid and used up. That
/// is paid once.
void SettleMatch(bool counts, eMultiGameType gameType) {
  if (counts) Player::UnloadGuns();  // What was not fired has not been used up.
  const OnlineRecords records;
  const Stores stores;
  const Business business = Player::career.business;
  const eParty side = Player::party;
  Player::Load();
  Player::career.business = business;
  Player::party = side;  // The match's last moments are still to be sent.

  if (counts) stores.EnterInto(Player::career, gameType);
  if (counts) CollectReward(Player::career);
  records.EnterInto(Player::career);
  Player::manifestsRemovedInMultiplayer.clear();
  if (counts || records.fairnessChanged || records.bansChanged) Player::SaveMultiplayerChanges();
  if (counts) OnRewardStored();
}

}  // namespace

void Player::StartMulti() {
  areaBeforeMulti = area;
  Save();
}

void Player::StartMissionMulti1() {
  missionDamage = 0;
  captureExp = 0;
  MultiplayerGame* match = MultiplayerGame::instance;
  if (!match) return;

  if (match->isRevenge) {
    Log::Info("PlayerMulti.aiParty previous {}", EnumName(PlayerMulti::aiParty));
  } else {
    PlayerMulti::aiParty = Party::netAIparties[size_t(match->Rand()) % Party::netAIparties.size()];
    Log::Info("PlayerMulti.aiParty={}", EnumName(PlayerMulti::aiParty));
  }
  if (Location* harbour = Map::GetLocation(Areas::kMultiplayerHarbour)) {
    harbour->StartMissionMulti(match->gameConfig.map);
  } else {
    Log::Error("The chart has no multiplayer harbour");
  }
}

void Player::StartMissionMulti2() {
  MultiplayerGame* match = MultiplayerGame::instance;
  if (!match) return;
  if (!manifest) {
    Log::Error("Player.manifest is missing");
    initialized = false;
    Init();
  }
  const MultiplayerPlayer* local = match->GetLocalPlayer();
  if (!local) {
    Log::Error("Cen't find localplayer");
    return;
  }
  party = local->party;
  Party::SetPlayer(party);

  const auto start = PlayerMulti::FindStartPoint(*local, match->gameConfig.gameType);
  SetMatchWind(*match, start.heading);
  SpawnShipsMulti(*local, start.position, start.heading);

  Mission battle;
  battle.Generate(Areas::kMultiplayerHarbour, eMission::multiplayer);
  battle.StartMission();
  match->AfterPlayerStartMissionMulti();
}

void Player::SpawnShipsMulti(const MultiplayerPlayer& player, Vec3 pos, float heading) {
  lastActiveShip.clear();
  for (const ManifestPtr& item : manifest) lastActiveShip.push_back(std::exchange(item->activeShip, false));

  nextMultiplayerID = 1;
  const eMultiGameType type = MultiplayerGame::instance->gameConfig.gameType;
  for (const ManifestPtr& item : ShipsBroughtBy(player, type)) {
    item->activeShip = true;
    item->area = area;
    PlayerMulti::LaunchShip(*item, nextMultiplayerID++, {pos, heading}, party, false);
  }
}

void Player::EndMultiMission() {
  for (size_t i = 0; i < std::min(manifest.size(), lastActiveShip.size()); ++i)
    manifest[i]->activeShip = lastActiveShip[i];
  lastActiveShip.clear();
  party = eParty::player;
  Party::SetPlayer(party);
}

void Player::StoreMatchReward(eMultiGameType gameType) {
  std::optional<Career> stored = StoredCareer();
  if (!stored || IsRewardStored()) return;
  UnloadGuns();
  Stores().EnterInto(*stored, gameType);
  CollectReward(*stored);
  OnlineRecords().EnterInto(*stored);
  Prefs::DeleteKey(addInitGold);  // It is in this purse.
  StoreGameSave(WriteSave(*stored));
  OnRewardStored();
}

void Player::StoreNetBans() {
  std::optional<Career> stored = StoredCareer();
  if (!stored) return;
  OnlineRecords().EnterInto(*stored);
  ++stored->pseudominute;  // Or the cloud would take it for the save that it has.
  StoreGameSave(WriteSave(*stored));
}

void Player::BackFromMulti(eBackFromMulti result, eMultiGameType gameType) {
  const bool fromMatch = result != eBackFromMulti::BackFromSessionMenu;
  // The score settles the fairness rating, which is stored with the rest.
  if (fromMatch && MultiplayerGame::instance) MultiplayerGame::instance->SendScoreToServer();
  SettleMatch(fromMatch && result != eBackFromMulti::Disconnected && !IsRewardStored(), gameType);
  Map::BackFromMulti(result);
}
