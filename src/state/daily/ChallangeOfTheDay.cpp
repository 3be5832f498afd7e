/*
 * Follows the challenge of the day from the published text to its completion. ReadChallange picks
 * today's entry at the start and again after midnight; the events for sales, sinkings and treasure
 * then raise counters that Player keeps under the challenge's id. Update completes the challenge
 * once the target is reached, the captain is in a base or town and the HUD is visible. Progress
 * for the window is worked out from the counter on each request. During a multiplayer match the
 * component switches itself off.
 */
#include "state/daily/ChallangeOfTheDay.h"

#include "cloud/account/CloudSave_UserSession.h"
#include "engine/core/SecondsAgo.h"
#include "engine/services/Prefs.h"
#include "frame/platform/Platform.h"
#include "match/MultiplayerGame.h"
#include "net/web/MultiplayerWWW.h"
#include "sea/controller/Mission_UI.h"
#include "ships/Ship.h"
#include "state/Player.h"
#include "state/cargo/Cargo.h"
#include "state/factions/Party.h"
#include "state/fleet/Manifest.h"
#include "state/fleet/ShipData.h"
#include "ui/hints/IngameUI.h"
#include "ui/sound/SoundManager.h"
#include "ui/text/Trl.h"
#include "world/map/Map.h"

COMPONENT(ChallangeOfTheDay);

namespace {

constexpr const char* kTextKey = "ChallangeOfTheDay";
constexpr const char* kLoginNoticeKey = "LastChallangeLoginMessage";
constexpr const char* kAnnouncedKey = "LastNewChallangeId";
constexpr int kProgressCounter = 1;
constexpr int kBoughtHereCounter = 2;  // Units taken out of the town again, which count once only.
constexpr int kLotSize = 5;            // Goods are asked for in round numbers.
constexpr double kDaysBetweenLoginNotices = 2;
constexpr float kNoticeRetrySeconds = 2;

/// Triples of id, date and parameters. The server's text is kept, so that the challenge lasts through a day offline.
std::string PublishedText() {
  const std::string stored = Prefs::GetString(kTextKey);
  // A logged-in player takes the session's text even when it is empty, which then clears the
  // stored one. Logged out, the text is the stored one and the function returns at the next check.
  const std::string text =
      CloudSave_UserSession::IsLoggedIn() ? CloudSave_UserSession::active_challangesOfTheDay_info : stored;
  if (text == stored) return text;
  if (text.empty()) {
    Prefs::DeleteKey(kTextKey);
  } else {
    Prefs::SetString(kTextKey, text);
  }
  Prefs::Save();
  return text;
}

/// How much the counter grows for each thing brought, sunk or found.
int CounterPerUnit(const ChallangeParams& challange) {
  // Cargo is counted by weight, as param1 of such a challenge is: 10 casks of rum add 300.
  return challange.type == ChallangeType::bringCargoToCity ? Cargo::GetWeight(eCargo(challange.param2)) : 1;
}

/// In all his ships here, for he may have shifted the goods from one to another before the sale.
int CountBrought(const Manifest& seller, eCargo good) {
  // The seller must have a copy, which OnSellCargoInShop checks; the other ships are skipped if
  // they have none.
  int count = seller.holdCopyAtStart->GetCount(good);
  for (const ManifestPtr& ship : Player::GetShipsManifestsInArea(Player::area)) {
    if (ship.get() != &seller && ship->holdCopyAtStart) count += ship->holdCopyAtStart->GetCount(good);
  }
  return count;
}

bool IsWantedParty(const Ship& ship, eParty wanted) {
  // A ship that has raised the white flag still counts for the party it had before.
  const eParty party = ship.party == eParty::whiteFlag ? ship.partyBeforeWhiteFlag : ship.party;
  // pirate1 stands for pirates of every kind, as the info text for it says.
  return party == wanted || (wanted == eParty::pirate1 && Party::IsPirate(party));
}

std::string Paragraphs(const std::vector<std::string>& texts) { return Str::Join(texts, "\n\n"); }

std::string LoginInvitation() {
  return Trl::Get(Platform::winStore ? "tLoginToGetChallangeOfTheDayMessage_NoMulti"
                                     : "tLoginToGetChallangeOfTheDayMessage");
}

/// Beginners and captains at sea are not disturbed.
bool MayShowNotice() { return Player::IsInBaseOrTown() && Player::task >= eTask::skill; }

Task UntilHudShows() {
  while (!IngameUI::IsVisible()) co_await Seconds(kNoticeRetrySeconds);
}

void ReportToServer(int id) {
  // Both answers are just logged. The completion is already recorded in Player and stays so if the
  // report fails.
  MultiplayerWWW::OnCompletedChallangeOfTheDay(
      id, [](bool result) { Log::Info("CallbackCompletedChallangeOfTheDayResult {}", result); },
      [](MultiplayerWWWErrorCode error) {
        Log::Warning("CallbackCompletedChallangeOfTheDayError {}", EnumName(error));
      });
}

}  // namespace

void ChallangeOfTheDay::OnCreated() {
  if (MultiplayerGame::instance) {
    // Code that reports events through `instance` finds null during a match.
    instance = nullptr;
    Enable(false);
    return;
  }
  instance = this;
  StartTask(Begin());
}

Task ChallangeOfTheDay::Begin() {
  co_await NextFrame();  // The career is loaded by then.
  // Has to run before the two notices, which decide by currentChallange and challangeWasRead
  // whether to show.
  ReadChallange();
  StartTask(ShowLoginNotice());
  StartTask(ShowNewChallangeNotice());
}

void ChallangeOfTheDay::Update() {
  RenewAfterMidnight();
  // Waits for the HUD so that the message does not open over another window.
  if (IsEarned() && IngameUI::IsVisible()) Complete();
}

bool ChallangeOfTheDay::IsEarned() const {
  // The percentage is also 100 for a completed challenge, so the flag must be tested separately. A
  // target reached at sea waits here until he is in port.
  return currentChallange && !currentChallangeIsCompleted && Player::IsInBaseOrTown() &&
         GetCurrentChallangeProgressPercent() >= 100;
}

void ChallangeOfTheDay::ReadChallange() {
  currentChallange.reset();
  currentChallangeIsCompleted = false;
  const std::string text = PublishedText();
  challangeWasRead = !text.empty();
  const std::vector<std::string> fields = Str::Split(text, ';');
  // The text is not made of whole triples, so none of it is used and the progress is dropped.
  if (fields.size() % 3 != 0) {
    Player::ResetCurrentChallangeOfTheDay();
    return;
  }
  // The first entry that parses and is dated today wins; broken entries and those of other days
  // are passed over.
  for (size_t i = 0; i < fields.size() && !currentChallange; i += 3) {
    const std::optional<ChallangeParams> challange = ChallangeParams::Parse(fields[i], fields[i + 1], fields[i + 2]);
    if (challange && challange->IsToday()) currentChallange = challange;
  }
  // Relies on ids that grow from one challenge to the next: after 41 has been completed, 41 and
  // below are done and 42 is open.
  currentChallangeIsCompleted = currentChallange && currentChallange->id <= Player::lastCompletedChallangeOfTheDayId;
  if (currentChallangeIsCompleted) Player::ResetCurrentChallangeOfTheDay();
}

void ChallangeOfTheDay::RenewAfterMidnight() {
  if (!currentChallange || currentChallange->IsToday()) return;
  // Must come before the reset, which wipes the counters that IsEarned reads.
  if (IsEarned()) Complete();  // An open window has kept it waiting.
  Player::ResetCurrentChallangeOfTheDay();
  ReadChallange();
}

bool ChallangeOfTheDay::IsCounting(ChallangeType type) {
  // Renewing first makes a deed just after midnight count for the new day's challenge and not for
  // yesterday's.
  RenewAfterMidnight();
  return currentChallange && !currentChallangeIsCompleted && currentChallange->type == type;
}

// Reads currentChallange without a check, as Counter does, so call it after IsCounting has
// returned true.
void ChallangeOfTheDay::Count(int amount) {
  Player::IncreaseCurrentChallangeOfTheDayCounter(currentChallange->id, kProgressCounter, amount);
}

int ChallangeOfTheDay::Counter() const {
  return Player::GetCurrentChallangeOfTheDayCounter(currentChallange->id, kProgressCounter);
}

void ChallangeOfTheDay::Complete() {
  // Set first, so that the next Update does not complete the same challenge again.
  currentChallangeIsCompleted = true;
  Player::OnCompletedChallangeOfTheDay(currentChallange->id);
  if (CloudSave_UserSession::IsLoggedIn()) ReportToServer(currentChallange->id);
  Mission_UI::MessageBox("tChallangeOfTheDayIsCompletedMessage");
  SoundManager::Play(eSoundFX::mission_succeed);
}

void ChallangeOfTheDay::OnShipSunk(const Ship& ship, eParty byParty) {
  if (byParty != eParty::player) return;
  if (IsCounting(ChallangeType::killShipsOfType)) {
    // The manifest's type id is turned into a ship class, so different ships of one class all
    // count.
    if (ShipData::GetTypeByID(ship.manifest->typeID) == eShipType(currentChallange->param2)) Count(1);
  } else if (IsCounting(ChallangeType::killShipsOfParty)) {
    if (IsWantedParty(ship, eParty(currentChallange->param2))) Count(1);
  }
}

void ChallangeOfTheDay::OnTreasureFound() {
  if (IsCounting(ChallangeType::findTreasure)) Count(1);
}

bool ChallangeOfTheDay::IsWantedHere(eCargo cargoType) {
  return IsCounting(ChallangeType::bringCargoToCity) && cargoType == eCargo(currentChallange->param2) &&
         Player::area == currentChallange->param3;
}

void ChallangeOfTheDay::OnSellCargoInShop(const Manifest& seller, eCargo cargoType, int amount) {
  if (!IsWantedHere(cargoType)) return;
  // Read after IsWantedHere, which may have replaced the challenge at midnight.
  const int id = currentChallange->id;
  // Say he bought 20 casks of rum here and now sells 50. The first 20 only cancel the purchase,
  // which leaves 30; if the ships' copies show 25 casks, 25 count, and the counter grows by 25 *
  // 30 = 750.
  const int broughtBack = std::min(amount, Player::GetCurrentChallangeOfTheDayCounter(id, kBoughtHereCounter));
  Player::IncreaseCurrentChallangeOfTheDayCounter(id, kBoughtHereCounter, -broughtBack);
  amount -= broughtBack;
  // Limits the sale to what the copies of the holds show, so goods picked up after those copies
  // were made do not count. A seller without a copy has no such limit.
  if (seller.holdCopyAtStart) amount = std::min(amount, CountBrought(seller, cargoType));
  Count(Cargo::GetWeight(cargoType, amount));
}

// Without this, selling a cask and buying it back over and over would fill the counter.
void ChallangeOfTheDay::OnBuyCargoInShop(eCargo cargoType, int amount) {
  if (!IsWantedHere(cargoType)) return;
  Player::IncreaseCurrentChallangeOfTheDayCounter(currentChallange->id, kBoughtHereCounter, amount);
}

int ChallangeOfTheDay::GetBringCargoChallangeAmountRounded(const ChallangeParams& challange) {
  // At least one unit, even if param1 is less than the weight of one.
  const int units = std::max(challange.param1 / Cargo::GetWeight(eCargo(challange.param2)), 1);
  // Rounds up to a full lot. For param1 = 1000 and rum at 30 there are 33 units, which become 35;
  // a single unit becomes 5.
  return (units + kLotSize - 1) / kLotSize * kLotSize;
}

int ChallangeOfTheDay::GetCurrentChallangeTotalCount() const {
  switch (currentChallange ? currentChallange->type : ChallangeType::none) {
    case ChallangeType::bringCargoToCity: return GetBringCargoChallangeAmountRounded(*currentChallange);
    case ChallangeType::killShipsOfParty:
    case ChallangeType::killShipsOfType:
    case ChallangeType::findTreasure: return currentChallange->param1;
    default: return 0;
  }
}

int ChallangeOfTheDay::GetCurrentChallangeProgressCount() const {
  // Whole units, capped at the target for display: a counter of 1000 is 33 casks of rum, and a
  // sale beyond the target still shows 35 of 35.
  return currentChallange ? std::min(Counter() / CounterPerUnit(*currentChallange), GetCurrentChallangeTotalCount())
                          : 0;
}

int ChallangeOfTheDay::GetCurrentChallangeProgressPercent() const {
  // ReadChallange wipes the counters of a completed challenge, so they can no longer tell that it
  // was done.
  if (currentChallangeIsCompleted) return 100;
  const int64_t total = GetCurrentChallangeTotalCount();
  // Uses the raw counter rather than whole units: 1040 of 35 * 30 = 1050 gives 99, so rounding
  // never completes a challenge early. A total of 0 also covers having no challenge, which must
  // not be dereferenced. The 64-bit total keeps the product from overflowing.
  return total == 0 ? 0 : int(Clamp(int64_t(Counter()) * 100 / (total * CounterPerUnit(*currentChallange)), 0, 100));
}

std::string ChallangeOfTheDay::GetCurrentChallangeInfoText() const {
  if (!currentChallange) return "";
  const int total = GetCurrentChallangeTotalCount();
  const int subject = currentChallange->param2;
  switch (currentChallange->type) {
    case ChallangeType::bringCargoToCity: {
      const std::string town = Map::GetLocationName(currentChallange->param3);
      return Trl::GetFormat("tChallangeOfTheDayInfo_bringCargoToCity", total, Cargo::GetCountedName(eCargo(subject)),
                            town.empty() ? "???" : town);
    }
    case ChallangeType::killShipsOfParty:
      // Pirates have a text of their own, since any pirate ship counts and not just those of one
      // party.
      if (eParty(subject) == eParty::pirate1) return Trl::GetFormat("tChallangeOfTheDayInfo_killShipsOfPirates", total);
      return Trl::GetFormat("tChallangeOfTheDayInfo_killShipsOfParty", total,
                            Trl::Get("tPartyOf_" + EnumName(eParty(subject))));
    case ChallangeType::killShipsOfType:
      return Trl::GetFormat("tChallangeOfTheDayInfo_killShipsOfType", total,
                            ShipData::GetClassName(eShipType(subject)));
    case ChallangeType::findTreasure: return Trl::GetFormat("tChallangeOfTheDayInfo_findTreasure", total);
    default: return "";
  }
}

std::string ChallangeOfTheDay::GetWindowChallangeInfo() const {
  std::vector<std::string> texts{Trl::Get("tChallangeOfTheDayLabel")};
  if (!currentChallange) {
    texts.push_back(Trl::Get("tChallangeOfTheDayInfoNone"));
    // Invites him to log in when there was no text at all, not when the text merely holds nothing
    // for today.
    if (!CloudSave_UserSession::IsLoggedIn() && !challangeWasRead) texts.push_back(LoginInvitation());
    return Paragraphs(texts);
  }

  const int percent = GetCurrentChallangeProgressPercent();
  texts.push_back(GetCurrentChallangeInfoText());
  texts.push_back(Trl::GetFormat("tChallangeOfTheDayProgressPercent", percent));
  if (percent < 100) {
    texts.back() += fmt::format("  ({} / {})", GetCurrentChallangeProgressCount(), GetCurrentChallangeTotalCount());
    texts.push_back(Trl::Get("tChallangeOfTheDayRewardInfo"));
  } else {
    // At 100 percent but not yet completed he is still at sea, or the HUD is hidden, and he is
    // told to sail to port.
    texts.push_back(Trl::Get(currentChallangeIsCompleted ? "tChallangeOfTheDayCompletedInfo"
                                                         : "tChallangeOfTheDayCompletedSailToPort"));
  }
  return Paragraphs(texts);
}

Task ChallangeOfTheDay::ShowLoginNotice() {
  if (!MayShowNotice() || CloudSave_UserSession::IsLoggedIn() || challangeWasRead) co_return;
  // A missing or unreadable date falls back to a default DateTime instead of failing.
  const DateTime lastNotice = DateTime::Parse(Prefs::GetString(kLoginNoticeKey)).value_or(DateTime());
  if (SecondsAgo(lastNotice) < kDaysBetweenLoginNotices * 24 * 3600) co_return;

  co_await UntilHudShows();
  // Stored after the wait, so a notice he never got to see does not use up the two days.
  Prefs::SetString(kLoginNoticeKey, DateTime::Now().ToString());
  Prefs::Save();
  Mission_UI::MessageBoxNoTranslate(LoginInvitation());
}

Task ChallangeOfTheDay::ShowNewChallangeNotice() {
  if (!MayShowNotice() || !currentChallange || currentChallangeIsCompleted) co_return;
  const int id = currentChallange->id;
  // Each challenge is announced once: with 42 stored, 42 stays silent and 43 is shown.
  if (Prefs::HasKey(kAnnouncedKey) && Prefs::GetInt(kAnnouncedKey) >= id) co_return;

  co_await UntilHudShows();
  // Stored once the HUD is there, so leaving the game during the wait does not lose the
  // announcement.
  Prefs::SetInt(kAnnouncedKey, id);
  Prefs::Save();
  Mission_UI::MessageBoxNoTranslate(Paragraphs(
      {Trl::Get("tChallangeOfTheDayLabel"), GetCurrentChallangeInfoText(), Trl::Get("tChallangeOfTheDayRewardInfo")}));
  SoundManager::Play(eSoundFX::check_out);
}
