// The preferences entry that holds the save, and the occasions on which it is written.
#include "cloud/account/CareerOwner.h"
#include "cloud/account/CloudSave_UserSession.h"
#include "cloud/save/CloudSave_Controller.h"
#include "engine/services/Prefs.h"
#include "frame/platform/Platform.h"
#include "missions/jobs/Job.h"
#include "state/Player.h"
#include "state/story/GameDate.h"

namespace {

constexpr const char* kUnreadableSaveKey = "SaveGameUnreadable";
constexpr size_t kGoldField = 1;
constexpr size_t kRemovedAdsField = 11;

/// The next save point will overwrite the entry, so the text is put where it can still be rescued.
void BackUpUnreadableSave(const std::string& text) {
  Prefs::SetString(kUnreadableSaveKey, text);
  Prefs::Save();
  Log::Warning("The stored save cannot be read; a copy is kept under \"{}\"", kUnreadableSaveKey);
}

/// The port is his, though the scene is still that of the battle. With no ship left, defeat takes it back.
bool HasWonThisPort() {
  const bool baseWon = Player::attackingEnemyBase && Player::IsOwnBase(Player::area) &&
                       Player::area != Player::special.GetBaseUnderSiege();
  const bool townWon = Player::attackTown && Player::attackTownVictory;
  return (baseWon || townWon) && Player::GetNumberOfLifeShipsInThisArea() > 0;
}

bool SaveInPort(std::string_view occasion) {
  if (!Player::IsInBaseOrTown()) {
    Log::Error("{} - !IsInBaseOrTown", occasion);
    return false;
  }
  Player::RaiseChangesCounter();
  Player::Save();
  return true;
}

}  // namespace

void Player::StoreGameSave(const std::string& gameSave) {
  Prefs::SetString(saveGameName, gameSave);
  if (CloudSave_UserSession::IsLoggedIn()) Prefs::SetString(CareerOwner::kServerKey, CloudSave_UserSession::server_id);
  Prefs::Save();
}

bool Player::HaveGameSave() { return Prefs::HasKey(saveGameName); }

std::string Player::LoadGameSave() { return Prefs::GetString(saveGameName); }

void Player::DeleteGameSave(bool deleteOnCloud) {
  Prefs::DeleteKey(saveGameName);
  CloudSave_Controller::ResetLastSendTime();
  if (deleteOnCloud) CloudSave_Controller::Instance()->TrySendDeletedSave();
}

bool Player::Load() {
  openWorld = false;
  if (Platform::testVersionWithoutSaves) return false;
  manifestsRemovedInMultiplayer.clear();
  canShowAdsInCurrentTrip = false;
  attackingEnemyBase = false;
  attackTown = false;
  attackTownVictory = false;
  tmpMission = nullptr;
  job.Clear();

  const std::string text = LoadGameSave();
  if (text.empty()) return false;
  if (!LoadFromString(text)) {
    BackUpUnreadableSave(text);
    return false;
  }
  PostLoadProcess();
  GameDate::Init();
  return true;
}

void Player::ClearSavegame(bool deleteOnCloud) {
  Log::Info("ClearSavegame()");
  // Emptied first as well, so that the fresh game which replaces the cloud's copy inherits nothing from this one.
  ClearAllMembers();
  DeleteGameSave(deleteOnCloud);
  ClearAllMembers();
}

void Player::DeleteSaveOnRegisterNewCloudAccount() { ClearSavegame(false); }

void Player::OnImportedCloudSave() { ClearAllMembers(); }

std::string Player::ExportCloudSave() {
  if (GetSaveCloudUserId() != 0) return LoadGameSave();
  if (!initialized) Init();
  if (!HaveGameSave()) return GetSaveString(true);
  StoreGameSave(GetSaveString());
  return LoadGameSave();
}

uint32_t Player::GetSaveCloudUserId() { return GetSaveCloudUserId(LoadGameSave()); }

bool Player::Save() {
  const bool inPort = IsInBaseOrTown() || HasWonThisPort();
  if (inPort) StoreGameSave(GetSaveString());
  return inPort;
}

void Player::SaveImmediatelyAfterImportantChange() {
  if (!SaveInPort("SaveImmediatelyAfterImportantChange")) return;
  CloudSave_Controller::ResetLastSendTime();
  CloudSave_Controller::Instance()->TrySendChangedLocalSave();
}

void Player::SaveAfterReward() { SaveInPort("SaveAfterReward"); }

void Player::SaveAfterSolvedQuest() { SaveInPort("SaveAfterSolvedQuest"); }

void Player::SaveInPoker() {
  StoreGameSave(GetSaveString());
  Log::Info("Player.SaveInPoker Success");
}

void Player::SaveOnExitToMainMenu() {
  UnloadGuns();
  Save();
  openWorld = false;
  canShowAdsInCurrentTrip = false;
  CloudSave_Controller::ResetLastSendTime();
}

void Player::SaveMultiplayerChanges() { StoreGameSave(GetSaveString()); }

void Player::AddRewardFromMainMenu(int reward) {
  if (!HaveGameSave()) {
    addInitGold += reward;
    return;
  }
  std::vector<std::string> fields = Str::Split(LoadGameSave(), ';');
  if (fields.size() <= kGoldField + 1) return;
  const std::optional<int> storedGold = Str::ParseInt(fields[kGoldField]);
  if (!storedGold) return;
  fields[kGoldField] = std::to_string(std::min<int64_t>(int64_t(*storedGold) + reward, INT32_MAX));
  StoreGameSave(Str::Join(fields, ";"));
  if (initialized) AddGold(reward);
}

bool Player::HasRemovedAds() {
  if (initialized) return special.HasRemovedAds();
  const std::vector<std::string> fields = Str::Split(LoadGameSave(), ';');
  if (fields.size() > kRemovedAdsField) {
    const int copy = Str::ParseInt(fields[kRemovedAdsField]).value_or(0);
    if (copy != 1) return (copy & 2) != 0;
  }
  // The oldest saves have no such copy, and end with the special values.
  Special stored;
  return fields.size() > 1 && stored.LoadFromString(fields.back()) && stored.GetVal(eSpecial::removedAds) != 0;
}
