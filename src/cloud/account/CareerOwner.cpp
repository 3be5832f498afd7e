#include "cloud/account/CareerOwner.h"

#include "cloud/account/CloudSave_UserSession.h"
#include "cloud/save/CloudSave_GameInterface.h"
#include "engine/Engine.h"
#include "engine/core/SecondsAgo.h"
#include "engine/services/Prefs.h"
#include "state/Player.h"

namespace {

/// The account whose cloud held another career than this device when both were last compared.
constexpr const char* kRivalKey = "SaveGameRivalOf";
constexpr const char* kComparedKey = "SaveGameRivalSeen";
/// A server that has not been heard of for longer may be gone for good, and nobody could ever choose.
constexpr double kLongestWaitSeconds = 14 * 24 * 3600;

bool HadRivalLately() {
  const std::optional<DateTime> compared = DateTime::Parse(Prefs::GetString(kComparedKey));
  return Prefs::GetString(kRivalKey) == CareerOwner::AccountKey() && compared &&
         SecondsAgo(*compared, DateTime::UtcNow()) < kLongestWaitSeconds;
}

uint32_t Account() {
  return Player::initialized ? uint32_t(Player::startGameCloudSaveUserID) : Player::GetSaveCloudUserId();
}

}  // namespace

bool CareerOwner::IsLoggedIn() {
  return CloudSave_UserSession::IsLoggedIn() &&
         (Account() == 0 || Account() == CloudSave_UserSession::logged_account_id);
}

bool CareerOwner::HasRival() {
  const CloudSave_GameInterface* game = CloudSave_GameInterface::instance;
  if (!game || !IsLoggedIn() || !CloudSave_UserSession::cloudSaveReceived) return HadRivalLately();
  // A career that has yet to be stored is new.
  return Player::HaveGameSave() ? game->CompareCloudSave(CloudSave_UserSession::cloudSave, Player::LoadGameSave()) ==
                                      CloudSave_GameInterface::CompareSaveResult::Conflict
                                : Player::initialized && game->HasCareer(CloudSave_UserSession::cloudSave);
}

void CareerOwner::RememberRival() {
  if (!IsLoggedIn() || !CloudSave_UserSession::cloudSaveReceived) return;
  const std::string holder = HasRival() ? AccountKey() : "";
  if (holder.empty() && Prefs::GetString(kRivalKey).empty()) return;
  Prefs::SetString(kRivalKey, holder);
  Prefs::SetString(kComparedKey, DateTime::UtcNow().ToString());
  Prefs::Save();
}

bool CareerOwner::SharesCloud() { return IsLoggedIn() && !HasRival(); }

std::string CareerOwner::AccountKey() {
  return IsLoggedIn() ? CloudSave_UserSession::AccountKey()
                      : fmt::format("{}_{}", Prefs::GetString(kServerKey), Account());
}
