#include "cloud/account/CareerOwner.h"

#include "cloud/account/CloudSave_UserSession.h"
#include "engine/Engine.h"
#include "engine/services/Prefs.h"
#include "state/Player.h"

namespace {

uint32_t Account() {
  return Player::initialized ? uint32_t(Player::startGameCloudSaveUserID) : Player::GetSaveCloudUserId();
}

}  // namespace

bool CareerOwner::IsLoggedIn() {
  return CloudSave_UserSession::IsLoggedIn() &&
         (Account() == 0 || Account() == CloudSave_UserSession::logged_account_id);
}

std::string CareerOwner::AccountKey() {
  return IsLoggedIn() ? CloudSave_UserSession::AccountKey()
                      : fmt::format("{}_{}", Prefs::GetString(kServerKey), Account());
}
