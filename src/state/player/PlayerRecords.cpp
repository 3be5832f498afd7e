// Small records for online play, the store and the paint shop.
//
// The fairness rating falls by one when a match starts and rises by two when it is played out, so a player who keeps
// leaving sinks to the low level, where he meets only his like. During a match the lowered rating is also kept in the
// preferences, so that closing the game does not undo it.
#include <utility>

#include "cloud/account/CloudSave_UserSession.h"
#include "engine/core/SecondsAgo.h"
#include "engine/services/Prefs.h"
#include "frame/config/GameConfig.h"
#include "frame/dev/DevConsole.h"
#include "frame/dev/TestingHelper.h"
#include "frame/server/CloudSave_Utils.h"
#include "net/session/MultiplayerConfig.h"
#include "state/Player.h"
#include "store/shop/GameIAPShop.h"
#include "store/shop/GameIAPShop_Callbacks.h"

namespace {

// Keeps the fairness rating, banned players, the purchase log, bonus items, promo products and
// ship colours. A match start lowers the rating and copies it to the preferences; a match end
// settles it and deletes the copy, and ReadFairnessRatingFromPrefs takes up a copy that was left
// over. Questions about purchases are answered by decoding the log each time, with product names
// brought to one form before they are compared.
constexpr const char* kRatingKey = "FairnessRatingVal";
constexpr const char* kRatingTimeKey = "FairnessRatingUpdateTime";
constexpr const char* kRatingCareerKey = "FairnessRatingCareer";  ///< Whose it is, for another may be loaded next.
constexpr const char* kPromoKey = "PromoSku";

int LowLimit() { return GameConfig::GetConfigValueAsInt("MultiplayerFairnessRatingLowLimit"); }

void SetFairness(int rating, std::string_view reason) {
  Player::netFairnessRatingVal = rating;
  // StepMultiplayerFairnessRating measures its waiting time from here, so a change of any kind
  // restarts the wait.
  Player::netFairnessRatingUpdateTime = DateTime::Now();
  Player::netFairnessRatingChanged = true;
  DevConsole::Log(fmt::format("Fairness {} -> {}", reason, rating));
}

// Logged and requested products both pass through here, so neither letter case nor the form of the
// name can keep them from matching.
std::string ProductKey(const std::string& sku) { return Str::ToLower(GameIAPShop::GetSkuForTrl(sku)); }

/// A log entry is the Base64 of "product|store|receipt" or, for a delivery, of "|what".
bool IsDelivery(const std::string& entry) { return CloudSave_Utils::DecodeBase64(entry).starts_with('|'); }

std::vector<std::string> PurchasedProducts() {
  std::vector<std::string> products;
  for (const std::string& entry : Player::inAppPurchasesLog) {
    const std::string record = CloudSave_Utils::DecodeBase64(entry);
    const size_t end = record.find('|');
    // A bar at position 0 marks a delivery and a record without a bar names no product, so both
    // are left out.
    if (end != record.npos && end > 0) products.push_back(ProductKey(record.substr(0, end)));
  }
  return products;
}

}  // namespace

bool Player::IsUsingMultiplayerFairnessRating() {
  // Only version numbers that end in two zeros count: 1200 does, 1203 does not.
  const bool isRelease = GameConfig::GetVersionNumber(GameConfig::GetApplicationVersion()) % 100 == 0;
  return isRelease && !TestingHelper::IsTestAccountLogged() &&
         GameConfig::GetConfigValueAsBool("MultiplayerUseFairnessRating");
}

void Player::UpdateFairnessRatingOnStartMultiplayerGame() {
  if (!IsUsingMultiplayerFairnessRating()) return;
  netFairnessRatingStartedGame = true;
  SetFairness(std::max(netFairnessRatingVal - 1, GameConfig::GetConfigValueAsInt("MultiplayerFairnessRatingMinVal")),
              "Start");
  SaveFairnessRatingToPrefs();
}

void Player::UpdateFairnessRatingOnEndMultiplayerGame(bool disconnected) {
  // The flag is read and cleared in one step, so an end without a start, or a second report of the
  // same end, changes nothing.
  if (!IsUsingMultiplayerFairnessRating() || !std::exchange(netFairnessRatingStartedGame, false)) return;
  const int raised =
      std::min(netFairnessRatingVal + 2, GameConfig::GetConfigValueAsInt("MultiplayerFairnessRatingMaxVal"));
  // From 6, the start gives 5 and a finished match 7, a net gain of one. After a disconnection it
  // stays at 5, but the time is still renewed.
  SetFairness(disconnected ? netFairnessRatingVal : raised, "End");
  // A copy left behind would later be read back over a newer rating.
  ResetFairnessRatingFromPrefs();
}

void Player::SaveFairnessRatingToPrefs() {
  Prefs::SetInt(kRatingKey, netFairnessRatingVal);
  Prefs::SetString(kRatingTimeKey, netFairnessRatingUpdateTime.ToString());
  Prefs::SetString(kRatingCareerKey, netName);
  Prefs::Save();
}

void Player::ResetFairnessRatingFromPrefs() {
  // Spares a write to the preferences when there is nothing to delete.
  if (!Prefs::HasKey(kRatingKey) && !Prefs::HasKey(kRatingTimeKey)) return;
  Prefs::DeleteKey(kRatingKey);
  Prefs::DeleteKey(kRatingTimeKey);
  Prefs::DeleteKey(kRatingCareerKey);
  Prefs::Save();
}

void Player::ReadFairnessRatingFromPrefs() {
  // The default is this career's own name, so a copy that names no career is accepted, while one
  // of another career is ignored and stays where it is.
  if (Prefs::GetString(kRatingCareerKey, netName) != netName) return;
  if (Prefs::HasKey(kRatingKey)) {
    netFairnessRatingVal = Prefs::GetInt(kRatingKey);
    DevConsole::Log(fmt::format("Fairness read from prefs -> {}", netFairnessRatingVal));
  }
  if (Prefs::HasKey(kRatingTimeKey)) {
    // A time that cannot be parsed becomes a default DateTime instead of stopping the load.
    netFairnessRatingUpdateTime = DateTime::Parse(Prefs::GetString(kRatingTimeKey)).value_or(DateTime());
  }
}

int Player::GetMultiplayerFairnessRating() { return IsUsingMultiplayerFairnessRating() ? netFairnessRatingVal : 0; }

bool Player::IsLowLevelMultiplayerFairnessRating() {
  return IsUsingMultiplayerFairnessRating() && netFairnessRatingVal <= LowLimit();
}

void Player::StepMultiplayerFairnessRating() {
  const int minutesPerPoint = GameConfig::GetConfigValueAsInt("MultiplayerFairnessRatingRaiseLowLimitTimeMin");
  // Zero minutes per point switches the rise off, and would otherwise be a divisor below.
  if (!IsLowLevelMultiplayerFairnessRating() || minutesPerPoint == 0) return;
  // Only whole points count: at 10 minutes a point, 35 minutes give 3.
  const int64_t points = int64_t(SecondsAgo(netFairnessRatingUpdateTime) / 60) / minutesPerPoint;
  // Waiting lifts the rating to one above the low limit at most, just enough to leave the low
  // level. With no whole point earned the time must stay untouched, or frequent calls would keep
  // restarting the wait.
  if (points > 0) SetFairness(int(std::min<int64_t>(netFairnessRatingVal + points, LowLimit() + 1)), "time low rise");
}

bool Player::IsNetBannedPlayerID(uint32_t uid) {
  // While bans are switched off the list is kept but has no effect.
  return MultiplayerConfig::usePlayerBans && std::ranges::count(netBannedPlayersIDs, uid) > 0;
}

void Player::AddNetBannedPlayerID(uint32_t uid, const std::string& name) {
  // Ids and names are parallel lists, so an entry must be added to both in the same order.
  netBannedPlayersIDs.push_back(uid);
  netBannedPlayersNames.push_back(name);
  netBannedPlayersChanged = true;
  RaiseChangesCounter();
  StoreNetBans();
}

void Player::ClearNetBannedPlayersIDs(bool saveChanges) {
  if (netBannedPlayersIDs.empty() && netBannedPlayersNames.empty()) return;
  netBannedPlayersIDs.clear();
  netBannedPlayersNames.clear();
  netBannedPlayersChanged = true;
  RaiseChangesCounter();
  // Without saveChanges the cleared list is only in memory, and storing it is left to the caller.
  if (saveChanges) SaveMultiplayerChanges();
}

void Player::AddInAppPurchaseLog(const std::string& inAppLog) {
  inAppPurchasesLog.push_back(inAppLog);
  RaiseChangesCounter();
}

// Deliveries alone are not purchases, and an empty log also gives false, since all_of holds for an
// empty list.
bool Player::HaveAnyInAppPurchases() { return !std::ranges::all_of(inAppPurchasesLog, IsDelivery); }

// The product part before the bar is left empty, which is how IsDelivery and PurchasedProducts
// tell it apart.
void Player::LogDelivery(const std::string& what) { AddInAppPurchaseLog(CloudSave_Utils::EncodeBase64('|' + what)); }

int Player::CountPurchasedInApps(const std::string& countSku) {
  return int(std::ranges::count(PurchasedProducts(), ProductKey(countSku)));
}

int Player::CountPurchasedInAppShips() {
  // The prefix needs the same treatment as the logged names, or its letter case could keep it from
  // matching.
  const std::string prefix = ProductKey(GameIAPShop_Callbacks::prefix_ship);
  return int(
      std::ranges::count_if(PurchasedProducts(), [&](const std::string& sku) { return sku.starts_with(prefix); }));
}

bool Player::HaveUsedFreeBonusItem(int id) { return std::ranges::count(usedFreeBonusItems, id) > 0; }

void Player::SetUsedFreeBonusItem(int id) { usedFreeBonusItems.push_back(id); }

void Player::AddPromoSku(const std::string& sku) {
  // For the career of whoever redeemed it, not for the one that happens to be on this device.
  const std::string key = CloudSave_UserSession::IsLoggedIn()
                              ? fmt::format("{}_{}", kPromoKey, CloudSave_UserSession::AccountKey())
                              : kPromoKey;
  const std::string waiting = Prefs::GetString(key);
  // Products that wait are joined by semicolons: "a" and then "b" give "a;b". A sku must therefore
  // hold no semicolon itself.
  Prefs::SetString(key, waiting.empty() ? sku : waiting + ';' + sku);
  Prefs::Save();
}

Color Player::GetCustomizedShipColor(int index) {
  // A negative index turns into a huge unsigned number, so this one comparison rejects both ends
  // of the range.
  return size_t(index) < customizedShipColors.size() ? customizedShipColors[size_t(index)] : kWhite;
}

void Player::SetCustomizedShipColor(int index, Color color) {
  // An index outside the list is ignored and does not count as a change.
  if (size_t(index) >= customizedShipColors.size()) return;
  customizedShipColors[size_t(index)] = color;
  RaiseChangesCounter();
}
