/*
 * Connects the cloud client to this game's saves, scenes and texts. Many methods just hand on to
 * Player, Scene or Trl; the real work is reading the save string, a list of fields parted by
 * semicolons. CompareSave turns two such strings into stamps of progress and identity and ranks
 * them, while HasPurchasesOf and GetSavePreview read the same format for purchases and for
 * display. Nothing parsed is kept between calls.
 */
#include "cloud/save/CloudSave_Game.h"

#include "cloud/account/CareerOwner.h"
#include "engine/services/Prefs.h"
#include "frame/platform/Platform.h"
#include "frame/startup/LoadingLevel.h"
#include "sea/command/ShipControl.h"
#include "state/Player.h"
#include "state/player/SaveFields.h"
#include "store/offers/PortOffers.h"
#include "ui/sound/MUI_Sound.h"
#include "ui/text/Trl.h"

COMPONENT(CloudSave_Game);

namespace {

constexpr int kHoursPerDay = 24;

/// Positions in the save string.
enum SaveField {
  kVersion = 0,
  kGold = 1,
  kDay = 3,
  kHour = 4,
  kMinute = 5,
  kLastBase = 6,
  kExperience = 9,
  // The highest position, so the one size check against it in ReadStamp covers the others.
  kNetName = 13
};

/// What tells one save from another.
struct SaveStamp {
  std::tuple<int, int64_t, int> progress;  ///< Version, hours, minute.
  uint32_t account;
  std::string career;  ///< Empty when the save carries no identity.
};

std::optional<SaveStamp> ReadStamp(const std::string& save) {
  const std::vector<std::string> fields = Str::Split(save, ';');
  // A stamp needs at least 14 fields, four of them numbers. Without one, CompareSave reports a
  // conflict and HasCareer says false.
  if (fields.size() <= kNetName) return std::nullopt;
  const auto version = Str::ParseInt(fields[kVersion]), day = Str::ParseInt(fields[kDay]);
  const auto hour = Str::ParseInt(fields[kHour]), minute = Str::ParseInt(fields[kMinute]);
  if (!version || !day || !hour || !minute) return std::nullopt;
  // Tuples compare from the left, so the version outranks the time. Day 3, hour 5, minute 40
  // becomes 77 hours and 40 minutes. The day is widened before the multiplication, so a huge one
  // cannot overflow.
  return SaveStamp{{*version, int64_t(*day) * kHoursPerDay + *hour, *minute},
                   Player::GetSaveCloudUserId(save),
                   Player::HaveSaveUIDInNetName(fields[kNetName]) ? fields[kNetName] : ""};
}

// An account of 0 or an empty career is unknown and clashes with nothing: 7 and 0 may belong
// together, 7 and 9 are strangers. One clash of either kind is enough.
bool AreStrangers(const SaveStamp& a, const SaveStamp& b) {
  return (a.account != 0 && b.account != 0 && a.account != b.account) ||
         (!a.career.empty() && !b.career.empty() && a.career != b.career);
}

std::vector<std::string> PurchasesIn(const std::string& save) {
  const std::vector<std::string> fields = Str::Split(save, ';');
  const auto tag = std::ranges::find(fields, Player::inAppLogTag);
  // The distance is 0 without the tag and 1 when the tag is the last field; reading a count takes
  // at least 2.
  if (fields.end() - tag < 2) return {};
  const auto first = tag + 2;
  // Held to the fields that are there: a stated 3 with two fields left gives 2. A negative or
  // unreadable count gives 0.
  const auto count = Clamp(Str::ParseInt(tag[1]).value_or(0), 0, int(fields.end() - first));
  std::vector<std::string> purchases(first, first + count);
  // HasPurchasesOf relies on this, since std::ranges::includes needs both lists sorted.
  std::ranges::sort(purchases);
  return purchases;
}

std::string BasesText(const std::vector<std::string>& fields) {
  // The field holds the index of the last base, counted from 0: a 4 means 5 bases, and with 2
  // extra ones the text is "5+2". An unreadable field gives 0. The caller must make sure that the
  // field exists, as GetSavePreview does.
  const int bases = std::max(Str::ParseInt(fields[kLastBase]).value_or(-1) + 1, 0);
  const auto tag = std::ranges::find(fields, Player::extraBasesTag);
  const int extra = fields.end() - tag > 1 ? Str::ParseInt(tag[1]).value_or(0) : 0;
  return extra > 0 ? fmt::format("{}+{}", bases, extra) : std::to_string(bases);
}

}  // namespace

bool CloudSave_Game::IsCloudEnabled() { return !Platform::testVersionWithoutSaves; }

std::string CloudSave_Game::GetTextsLanguageID() const { return Trl::GetLanguage(); }

std::string CloudSave_Game::TranslateText(const std::string& trl) const {
  // A small t in front is all that marks a key; other texts come back unchanged.
  return trl.starts_with('t') ? Trl::Get(trl) : trl;
}

// ---- The save ----

uint32_t CloudSave_Game::GetSaveCloudUserId() const { return Player::GetSaveCloudUserId(); }

std::string CloudSave_Game::GetSaveServerId() const { return Prefs::GetString(CareerOwner::kServerKey); }

void CloudSave_Game::ReleaseSave() {
  // Runs while the save still names its old account, which is cleared below.
  LeaveItemsToNextAccount();
  Player::startGameCloudSaveUserID = 0;
  if (GetSaveCloudUserId() != 0) Player::SetSaveCloudUserId(0);
}

// With no ShipControl about, the player is not at sea; with one, only a base or town will do.
bool CloudSave_Game::CanReceiveDeliveries() const {
  return CareerOwner::IsLoggedIn() && !CareerOwner::HasRival() && !Player::IsInMultiplayerMode() &&
         (!ShipControl::Instance() || Player::IsInBaseOrTown());
}

std::string CloudSave_Game::ExportGameSave() { return Player::ExportCloudSave(); }

bool CloudSave_Game::CanLoad(const std::string& save) const { return IsSoundSave(save); }

void CloudSave_Game::ImportGameSave(const std::string& cloudSave) {
  Player::StoreGameSave(cloudSave);
  Player::OnImportedCloudSave();
}

void CloudSave_Game::DeleteLocalSaveOnRegister() { Player::DeleteSaveOnRegisterNewCloudAccount(); }

CloudSave_Game::CompareSaveResult CloudSave_Game::CompareSave(const std::string& save1,
                                                              const std::string& save2) const {
  using enum CompareSaveResult;
  const std::string first = Str::Trim(save1), second = Str::Trim(save2);
  // Two empty saves end here as equal. After the next two lines both have text, and an empty save
  // has lost even to an unreadable one.
  if (first == second) return Equal;
  if (first.empty()) return Worse;
  if (second.empty()) return Better;
  const std::optional<SaveStamp> a = ReadStamp(first), b = ReadStamp(second);
  if (!a || !b || AreStrangers(*a, *b)) return Conflict;
  // Saves of the same version and game time are equal here, whatever their gold or experience.
  // CompareCloudSave weighs the purchases afterwards.
  if (a->progress == b->progress) return Equal;
  return a->progress > b->progress ? Better : Worse;
}

bool CloudSave_Game::HasCareer(const std::string& save) const {
  const std::optional<SaveStamp> stamp = ReadStamp(save);
  return stamp && !stamp->career.empty();
}

bool CloudSave_Game::HasPurchasesOf(const std::string& save, const std::string& other) const {
  // Duplicates count: what the other save lists twice must be here twice. A save without purchases
  // is contained in any.
  return std::ranges::includes(PurchasesIn(save), PurchasesIn(other));
}

// The order must match GetSavePreview, which puts its values on lines of their own: day, hour,
// gold, bases, experience.
std::string CloudSave_Game::GetSavePreviewLabels() const {
  return Str::Join(
      {Trl::Get("tDay"), Trl::Get("tHourBig"), Trl::Get("tGold"), Trl::Get("tBases"), Trl::Get("tExperience")}, "\n");
}

std::string CloudSave_Game::GetSavePreview(const std::string& save) const {
  constexpr size_t kLongestNonSave = 10;
  const std::vector<std::string> fields = Str::Split(save, ';');
  // Position 9 is the last fixed one read here, so ten fields suffice, and a save too short for
  // ReadStamp may still have a preview.
  if (save.size() <= kLongestNonSave || fields.size() <= kExperience) return {};
  return Str::Join({fields[kDay], fields[kHour], fields[kGold], BasesText(fields), fields[kExperience]}, "\n");
}

// ---- Scenes ----

void CloudSave_Game::BackToMainMenuScene() { Scene::Load(LoadingLevel::levelMainMenu); }

bool CloudSave_Game::CanSendChangedLocalSaveInCurrentLevel() const {
  return !Str::EqualsIgnoreCase(Scene::Name(), "loading");
}

Object* CloudSave_Game::GetCloudStatusLineObject() const {
  Object* camera = Scene::Find("MUI_Camera");
  return camera ? camera->Find("MainScreen/Anchor Center/Cloud_Status_Text") : nullptr;
}

bool CloudSave_Game::ShowCloudSavesConflictMessageBox() {
  if (!Str::EqualsIgnoreCase(Scene::Name(), LoadingLevel::levelMainMenu)) return false;
  Object* camera = Scene::Find("MUI_Camera");
  Object* message = camera ? camera->FindDescendant("CloudConflictMessage") : nullptr;
  // Checked before the menu is told to hide, so that a false leaves the scene as it was.
  if (!message) return false;
  camera->Send("MUISetupHideAll", true);
  message->SetActive(true);
  return true;
}

void CloudSave_Game::PlaySound(SoundType sndType) {
  if (sndType == SoundType::ClickButton) MUI_Sound::Play(0);
}

// ---- Redeemed codes ----

bool CloudSave_Game::HaveSaveForPromoCode() const { return Player::HaveGameSave(); }

std::string CloudSave_Game::GetPromoCodeSkuName(const std::string& sku) const { return Trl::Get("tName_" + sku); }

void CloudSave_Game::OnUsePromoCode(const std::string& sku) { Player::AddPromoSku(sku); }
