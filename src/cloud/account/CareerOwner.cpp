#include "cloud/account/CareerOwner.h"

#include "cloud/account/CloudSave_UserSession.h"
#include "cloud/save/CloudSave_GameInterface.h"
#include "engine/Engine.h"
#include "engine/services/Prefs.h"
#include "state/Player.h"

namespace {

/// The account whose cloud held another career than this device when both were last compared.
constexpr const char* kRivalKey = "SaveGameRivalOf";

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
    return Prefs::GetString(kRivalKey) == AccountKey();
  // A career that has yet to be stored is new.
  return Player::HaveGameSave() ? game->CompareCloudSave(CloudSave_UserSession::cloudSave, Player::LoadGameSave()) ==
                                      CloudSave_GameInterface::CompareSaveResult::Conflict
                                : Player::initialized && game->HasCareer(CloudSave_UserSession::cloudSave);
}

void CareerOwner::RememberRival() {
  if (!IsLoggedIn() || !CloudSave_UserSession::cloudSaveReceived) return;
  const std::string holder = HasRival() ? AccountKey() : "";
  if (holder == Prefs::GetString(kRivalKey)) return;
  Prefs::SetString(kRivalKey, holder);
  Prefs::Save();
}

bool CareerOwner::SharesCloud() { return IsLoggedIn() && !HasRival(); }

std::string CareerOwner::AccountKey() {
  return IsLoggedIn() ? CloudSave_UserSession::AccountKey()
                      : fmt::format("{}_{}", Prefs::GetString(kServerKey), Account());
}
