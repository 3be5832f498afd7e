// The preferences entry that holds the save, and the occasions on which it is written.
#include "cloud/account/CareerOwner.h"
#include "cloud/account/CloudSave_UserSession.h"
#include "cloud/save/CloudSave_Controller.h"
#include "engine/services/Prefs.h"
#include "frame/platform/Platform.h"
#include "missions/jobs/Job.h"
#include "state/Player.h"
#include "state/bases/BData.h"
#include "state/cargo/CargoHold.h"
#include "state/fleet/Manifest.h"
#include "state/player/SaveFields.h"
#include "state/story/GameDate.h"
#include "store/shop/GameIAPShop_Callbacks.h"
#include "store/shop/Promotions.h"

namespace {

constexpr const char* kUnreadableSaveKey = "SaveGameUnreadable";
constexpr size_t kGoldField = 1;
constexpr size_t kRemovedAdsField = 11;

/// What the save does not tell of the port that he lies in: its shops and its quay, what he has done there, and the
/// news that he has not heard yet. Written with the save, it is good for that place, hour and career alone.
constexpr const char* kPortRecordKey = "PortRecord";
constexpr char kFieldEnd = '\x1f';

std::string PortRecordHead() {
  return fmt::format("{},{},{},{}{}{}", Player::area, Player::day, Player::hour, kFieldEnd, Player::netName, kFieldEnd);
}

/// A new one goes last: records of older releases end before it.
auto PortFields(Career& career) {
  Business& business = career.business;
  TaskReports& reports = business.reports;
  Visit& visit = business.visit;
  return std::tie(career.infoMerchantsAutoGold, career.infoMerchantsExtraAutoGold, career.infoMerchantsAutoCargo,
                  career.independentMissionsReport, business.goodsArea, business.expensiveCargo, business.cheapCargo,
                  reports.attackTown, reports.abordageDone, business.lastshopTransactionArea, reports.windowOpened,
                  reports.movedCargo, reports.shownTask, visit.shop, visit.matchShop, visit.crewArea, visit.crew,
                  visit.rumourDay, visit.rumourPrice);
}

/// A list is its count and its values. A shop is 0, or 1 with the place where it was stocked and its goods.
template <class T>
void Write(FieldWriter& record, const T& value) {
  if constexpr (std::is_same_v<T, ManifestPtr>) {
    Write(record, value != nullptr);
    if (!value) return;
    Write(record, value->hold->lastArea);
    Write(record, value->hold->hold);
  } else if constexpr (std::is_same_v<T, std::string>) {
    record.Add(Str::Replace(value, std::string(1, kFieldEnd), " "));  // Ships from others bring their names along.
  } else if constexpr (NamedEnum<T>) {
    record.Add(EnumName(value));
  } else if constexpr (std::is_integral_v<T>) {
    record.Add(int(value));
  } else {
    record.Add(value.size());
    for (const auto& item : value) Write(record, item);
  }
}

template <class T>
void Read(FieldReader& record, T& value) {
  if (record.AtEnd()) return;
  if constexpr (std::is_same_v<T, ManifestPtr>) {
    if (!record.Bool()) return;
    value = BData::Construct(eBuilding::Warehouse);
    value->hold->StartShop();
    Read(record, value->hold->lastArea);
    Read(record, value->hold->hold);
  } else if constexpr (std::is_same_v<T, std::string>) {
    value = record.Text();
  } else if constexpr (NamedEnum<T>) {
    value = ParseEnum<T>(record.Text()).value_or(value);
  } else if constexpr (std::is_integral_v<T>) {
    value = T(record.Int());
  } else {
    const auto count = size_t(record.Int(0, record.Remaining()));
    if constexpr (requires { value.resize(count); }) value.resize(count);
    if (count > value.size()) return record.Fail();
    for (size_t i = 0; i < count; ++i) Read(record, value.at(i));
  }
}

void StorePortRecord() {
  FieldWriter record(kFieldEnd);
  std::apply([&](const auto&... fields) { (Write(record, fields), ...); }, PortFields(Player::career));
  record.text.pop_back();
  Prefs::SetString(kPortRecordKey, PortRecordHead() + record.text);
}

/// The release before kept the news apart from the rest, and did not say how many kinds of goods were sold.
std::string FormerPortRecord() {
  std::vector<std::string> record = Str::Split(Prefs::GetString("PortNews"), kFieldEnd);
  const std::vector<std::string> rest = Str::Split(Prefs::GetString("PortGoods"), ',');
  constexpr size_t kGoodsSold = 4, kRestFields = 9;
  if (record.size() <= kGoodsSold) return {};
  record.pop_back();
  record.insert(record.begin() + kGoodsSold, std::to_string(kGoodsInSavedHold));
  if (rest.size() == kRestFields && record[0] == fmt::format("{},{},{},", rest[0], rest[1], rest[2])) {
    record.insert(record.end(), {rest[0], rest[3], rest[4], rest[5], rest[6], rest[8] == "1" ? rest[0] : "-1"});
  }
  return Str::Join(record, std::string(1, kFieldEnd));
}

void LoadPortRecord() {
  const std::string text = Prefs::GetString(kPortRecordKey, FormerPortRecord());
  const std::string head = PortRecordHead();
  if (!text.starts_with(head)) return;
  FieldReader record(std::string_view(text).substr(head.size()), kFieldEnd);
  Career career = Player::career;
  std::apply([&](auto&... fields) { (Read(record, fields), ...); }, PortFields(career));
  if (record.Ok()) Player::career = career;
}

/// The next save point will overwrite the entry, so the text is put where it can still be rescued.
void BackUpUnreadableSave(const std::string& text) {
  std::string key = kUnreadableSaveKey;
  for (int number = 2; Prefs::HasKey(key) && Prefs::GetString(key) != text; ++number)
    key = fmt::format("{}{}", kUnreadableSaveKey, number);
  Prefs::SetString(key, text);
  Prefs::Save();
  Log::Warning("The stored save cannot be read; a copy is kept under \"{}\"", key);
}

/// The port is his, though the scene is still that of the battle. With no ship left, defeat takes it back.
bool HasWonThisPort() {
  const bool baseWon = Player::attackingEnemyBase && Player::IsOwnBase(Player::area) &&
                       Player::area != Player::special.GetBaseUnderSiege();
  const bool townWon = Player::attackTown && Player::attackTownVictory;
  return (baseWon || townWon) && Player::GetNumberOfLifeShipsInThisArea() > 0;
}

/// A product of his choice was given to the player rather than to this career, so it waits for his next. Where the
/// cloud keeps the career, it keeps the choice too.
void KeepFreeChoices() {
  if (!CareerOwner::IsLoggedIn() && Player::startGameCloudSaveUserID != 0) return;
  for (int i = 0; i < Player::addNextFreeBonusItemsCnt; ++i) Player::AddPromoSku(std::string(FreeBonus::kAnyProduct));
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

void Player::StoreCareer() {
  const Prefs::OneWrite together;
  const std::string save = GetSaveString();  // It names a new career.
  StorePortRecord();
  Prefs::DeleteKey(addInitGold);  // It is in this save.
  StoreGameSave(save);
  career.business.storedJob = job;
  career.business.storedQuest = career.business.activeQuest;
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
  const std::string text = LoadGameSave();
  const int chartArea = career.business.chartArea;
  if (!text.empty() && LoadFromString(text)) {
    career.business.chartArea = chartArea;  // The chart seller forgets him only when the game ends.
    PostLoadProcess();
    LoadPortRecord();
    AddGold(Prefs::GetInt(addInitGold));
    GameDate::Init();
    return true;
  }
  if (!text.empty()) BackUpUnreadableSave(text);
  // A career without a save goes on from where it stands, but this voyage is over.
  manifestsRemovedInMultiplayer.clear();
  canShowAdsInCurrentTrip = false;
  attackingEnemyBase = false;
  attackTown = false;
  attackTownVictory = false;
  tmpMission = nullptr;
  job.Clear();
  return false;
}

void Player::LoadAfterDefeat() {
  const Business lost = career.business;
  if (!Load()) return;
  Business& business = career.business;
  business.job = business.storedJob = lost.storedJob;
  business.activeQuest = business.storedQuest = lost.storedQuest;
}

void Player::ClearSavegame(bool deleteOnCloud) {
  Log::Info("ClearSavegame()");
  const Prefs::OneWrite together;
  if (deleteOnCloud) KeepFreeChoices();
  // Whoever is logged in keeps his own career in the cloud when another ends here.
  deleteOnCloud = deleteOnCloud && CareerOwner::SharesCloud();
  // Emptied first as well, so that the fresh game which replaces the cloud's copy inherits nothing from this one.
  ClearAllMembers();
  DeleteGameSave(deleteOnCloud);
  ClearAllMembers();
  Prefs::Save();
}

void Player::DeleteSaveOnRegisterNewCloudAccount() { ClearSavegame(false); }

void Player::OnImportedCloudSave() { ClearAllMembers(); }

std::string Player::ExportCloudSave() {
  if (GetSaveCloudUserId() != 0) return LoadGameSave();
  const bool isAsStored = !initialized;
  if (isAsStored) Init();
  if (HaveGameSave()) {
    // A login may be answered in the middle of a voyage, where nothing but the owner may change.
    if (isAsStored) {
      StoreCareer();
    } else if (!Save() && !CareerOwner::HasRival()) {
      startGameCloudSaveUserID = int(CloudSave_UserSession::logged_account_id);
      SetSaveCloudUserId(CloudSave_UserSession::logged_account_id);
    }
    return LoadGameSave();
  }
  // What waits on this device is not sent away with a new game, or it would be paid twice.
  const int purse = gold;
  gold = std::max(gold - Prefs::GetInt(addInitGold), 0);
  const std::string newGame = GetSaveString(true);
  gold = purse;
  return newGame;
}

uint32_t Player::GetSaveCloudUserId() { return GetSaveCloudUserId(LoadGameSave()); }

void Player::SetSaveCloudUserId(uint32_t account) {
  const auto field = [](uint32_t owner) { return fmt::format(";{}{};", cloudSaveIDTag, owner); };
  StoreGameSave(Str::Replace(LoadGameSave(), field(GetSaveCloudUserId()), field(account)));
}

bool Player::Save() {
  const bool inPort = IsInBaseOrTown() || HasWonThisPort();
  if (!inPort) return false;
  UnloadGuns();  // After a battle for it, much of his shot is in them.
  StoreCareer();
  return true;
}

bool Player::HasUnsavedBusiness() { return GetSaveString() != LoadGameSave(); }

void Player::SaveImmediatelyAfterImportantChange() {
  if (!SaveInPort("SaveImmediatelyAfterImportantChange")) return;
  CloudSave_Controller::ResetLastSendTime();
  CloudSave_Controller::Instance()->TrySendChangedLocalSave();
}

void Player::SaveAfterReward() { SaveInPort("SaveAfterReward"); }

void Player::SaveAfterSolvedQuest() { SaveInPort("SaveAfterSolvedQuest"); }

void Player::SaveInPoker() {
  StoreCareer();
  Log::Info("Player.SaveInPoker Success");
}

void Player::SaveOnExitToMainMenu() {
  UnloadGuns();
  Save();
  openWorld = false;
  canShowAdsInCurrentTrip = false;
  CloudSave_Controller::ResetLastSendTime();
}

void Player::SaveMultiplayerChanges() { StoreCareer(); }

void Player::AddRewardFromMainMenu(int reward) {
  if (!IsSoundSave(LoadGameSave())) {
    Prefs::SetInt(addInitGold, Prefs::GetInt(addInitGold) + reward);
    Prefs::Save();
    if (initialized) AddGold(reward);
    return;
  }
  std::vector<std::string> fields = Str::Split(LoadGameSave(), ';');
  const int64_t storedGold = Str::ParseInt(fields[kGoldField]).value_or(0);
  fields[kGoldField] = std::to_string(std::min<int64_t>(storedGold + reward, INT32_MAX));
  StoreGameSave(Str::Join(fields, ";"));
  if (initialized) AddGold(reward);
}

bool Player::HasRemovedAds() {
  for (const char* product : {"remove_ads", "governor_pack"}) {
    if (GameIAPShop_Callbacks::IsPaidFor(GameIAPShop_Callbacks::prefix + product)) return true;
  }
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
