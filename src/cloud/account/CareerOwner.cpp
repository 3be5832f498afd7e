#include "cloud/account/CareerOwner.h"

#include "cloud/account/CloudSave_UserSession.h"
#include "cloud/save/CloudSave_GameInterface.h"
#include "engine/Engine.h"
#include "engine/services/Prefs.h"
#include "state/Player.h"

namespace {

/// The account whose cloud held another career than this device when both were last compared.
constexpr const char* kRivalKey = "SaveGameRivalOf";
/// When its server was last heard of.
constexpr const char* kHeardKey = "SaveGameRivalSeen";
/// Whether what it sent then could not be read.
constexpr const char* kUnreadKey = "SaveGameRivalUnread";
/// A server that has not been heard of for longer may be gone for good, and nobody could ever choose.
constexpr double kLongestWaitSeconds = 14 * 24 * 3600;

bool RemembersRival() { return Prefs::GetString(kRivalKey) == CareerOwner::AccountKey(); }

/// Nothing while the device's clock stands before that moment, as it has been put back since.
std::optional<double> SecondsSinceHeard() {
  const std::optional<DateTime> heard = DateTime::Parse(Prefs::GetString(kHeardKey));
  const DateTime now = DateTime::UtcNow();
  return heard && *heard <= now ? std::optional(now.SecondsSince(*heard)) : std::nullopt;
}

/// That the other career cannot be read is news but once. He cannot choose then, and it may stay so for good.
bool HasNews() {
  return CareerOwner::IsLoggedIn() && (CloudSave_UserSession::cloudSaveReceived || Prefs::GetInt(kUnreadKey) == 0);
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
  if (!game || !IsLoggedIn() || !CloudSave_UserSession::cloudSaveReceived)
    return RemembersRival() && (HasNews() || SecondsSinceHeard().value_or(0) < kLongestWaitSeconds);
  // A career that has yet to be stored is new.
  return Player::HaveGameSave() ? game->CompareCloudSave(CloudSave_UserSession::cloudSave, Player::LoadGameSave()) ==
                                      CloudSave_GameInterface::CompareSaveResult::Conflict
                                : Player::initialized && game->HasCareer(CloudSave_UserSession::cloudSave);
}

void CareerOwner::RememberRival() {
  if (IsLoggedIn() && CloudSave_UserSession::cloudSaveReceived)
    Prefs::SetString(kRivalKey, HasRival() ? AccountKey() : "");
  // Once the clock has been put back, the wait begins anew, or it would last until that moment comes again.
  if (RemembersRival() && (HasNews() || !SecondsSinceHeard()))
    Prefs::SetString(kHeardKey, DateTime::UtcNow().ToString());
  if (IsLoggedIn()) Prefs::SetInt(kUnreadKey, int(!CloudSave_UserSession::cloudSaveReceived));
  Prefs::Save();
}

bool CareerOwner::SharesCloud() { return IsLoggedIn() && !CloudSave_UserSession::cloudSaveUnread && !HasRival(); }

std::string CareerOwner::AccountKey() {
  return IsLoggedIn() ? CloudSave_UserSession::AccountKey()
                      : fmt::format("{}_{}", Prefs::GetString(kServerKey), Account());
}
