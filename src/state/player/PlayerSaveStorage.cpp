// The preferences entry that holds the save, and the occasions on which it is written.
#include <ranges>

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

/// "place,day,hour,dear,cheap,assault,boarding,career,deal" for the port of the stored save. The save itself does not
/// tell when he set out for it, nor that he has already taken the town or the ship that his orders speak of, or made a
/// name for himself with a deal. No good is -1, for `num` becomes the number of the next good.
constexpr const char* kPortRecordKey = "PortGoods";

std::string PortRecordKeeper() { return fmt::format("{},{},{},", Player::area, Player::day, Player::hour); }

int NumberOf(eCargo good) { return good == eCargo::num ? -1 : int(good); }

eCargo ReadGood(FieldReader& fields) {
  const int number = fields.Int(-1, kCargoKinds);
  return number < 0 ? eCargo::num : eCargo(number);
}

void StorePortRecord() {
  const Business& business = Player::career.business;
  if (business.goodsArea != Player::area) return;
  Prefs::SetString(kPortRecordKey, fmt::format("{}{},{},{:d},{:d},{},{:d}", PortRecordKeeper(),
                                               NumberOf(business.expensiveCargo), NumberOf(business.cheapCargo),
                                               business.reports.attackTown, business.reports.abordageDone,
                                               Player::netName, business.lastshopTransactionArea == Player::area));
}

void LoadPortRecord() {
  const std::string record = Prefs::GetString(kPortRecordKey);
  if (!record.starts_with(PortRecordKeeper())) return;
  FieldReader fields(std::string_view(record).substr(PortRecordKeeper().size()), ',');
  const eCargo dear = ReadGood(fields), cheap = ReadGood(fields);
  const bool assaultDone = !fields.AtEnd() && fields.Bool();
  const bool boardingDone = !fields.AtEnd() && fields.Bool();
  // One from the cloud may lie in the same port at the same hour. Older records name no career.
  const bool isOfThisCareer = fields.AtEnd() || fields.Text() == Player::netName;
  const bool hasDealt = !fields.AtEnd() && fields.Bool();
  if (!fields.Ok() || !isOfThisCareer) return;
  Player::SetPortGoods(Player::area, dear, cheap);
  Player::career.business.reports.attackTown = assaultDone;
  Player::career.business.reports.abordageDone = boardingDone;
  if (hasDealt) Player::lastshopTransactionArea = Player::area;
}

constexpr const char* kPortNewsKey = "PortNews";

/// What others have earned and lost for him is in the save as soon as he arrives, and he may leave before he has heard
/// of it.
void StorePortNews() {
  FieldWriter news('\x1f');
  news.Add(PortRecordKeeper(), Player::netName, Player::infoMerchantsAutoGold, Player::infoMerchantsExtraAutoGold);
  for (const int sold : Player::infoMerchantsAutoCargo | std::views::take(kGoodsInSavedHold)) news.Add(sold);
  news.AddList(Player::independentMissionsReport);
  for (const int sold : Player::infoMerchantsAutoCargo | std::views::drop(kGoodsInSavedHold)) news.Add(sold);
  Prefs::SetString(kPortNewsKey, news.text);
}

void LoadPortNews() {
  FieldReader news(Prefs::GetString(kPortNewsKey), '\x1f');
  if (news.Text() != PortRecordKeeper() || news.Text() != Player::netName) return;
  const int gold = news.Int(), bonus = news.Int();
  std::array<int, kCargoKinds> sold{};
  for (int& good : sold | std::views::take(kGoodsInSavedHold)) good = news.Int();
  std::vector<std::string> reports(size_t(news.Int(0, news.Remaining())));
  for (std::string& report : reports) report = news.Text();
  for (int& good : sold | std::views::drop(kGoodsInSavedHold)) good = news.Peek().empty() ? 0 : news.Int();
  if (!news.Ok()) return;
  Player::infoMerchantsAutoGold = gold;
  Player::infoMerchantsExtraAutoGold = bonus;
  Player::infoMerchantsAutoCargo = sold;
  Player::independentMissionsReport = std::move(reports);
}

/// What the port still had when the career was last stored, which orders he had read, and what he was hired for. So
/// neither a look into the main menu nor a defeat refills its shops, or marks the orders as new. It lasts as long as
/// the game runs.
struct StoredVisit {
  std::string career;
  int area = -1, day = 0, hour = 0;
  Visit visit;
  TaskReports reports;
  Job job;
  TMGquest::ProjectItem* activeQuest = nullptr;

  bool IsHere() const {
    return std::tie(career, area, day, hour) == std::tie(Player::netName, Player::area, Player::day, Player::hour);
  }
} storedVisit;

ManifestPtr CopyOfShop(const ManifestPtr& shop) {
  if (!shop || !shop->hold) return nullptr;
  const ManifestPtr copy = BData::Construct(eBuilding::Warehouse);
  copy->hold = std::make_shared<CargoHold>(*shop->hold);
  return copy;
}

/// Without the news, for loading the game brings none.
Visit CopyOf(Visit visit) {
  visit.siegeNewsDue = visit.townNewsDue = false;
  visit.shop = CopyOfShop(visit.shop);
  visit.matchShop = CopyOfShop(visit.matchShop);
  return visit;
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
  StorePortNews();
  Prefs::DeleteKey(addInitGold);  // It is in this save.
  StoreGameSave(save);
  const Business& business = career.business;
  storedVisit = {
      netName, area, day, hour, CopyOf(business.visit), business.reports, business.job, business.activeQuest};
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
  if (!text.empty() && LoadFromString(text)) {
    PostLoadProcess();
    LoadPortRecord();
    LoadPortNews();
    if (storedVisit.IsHere()) {
      career.business.visit = CopyOf(storedVisit.visit);
      career.business.reports = storedVisit.reports;
    }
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
  if (!Load() || !storedVisit.IsHere()) return;
  career.business.job = storedVisit.job;
  career.business.activeQuest = storedVisit.activeQuest;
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
    } else if (!Save()) {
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
