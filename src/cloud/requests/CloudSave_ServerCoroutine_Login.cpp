/*
 * Sends a login or registration and spreads the reply over the static fields of the session. A
 * login that is given a local save sends its digest along, so the server can answer with the cloud
 * save or with the same digest alone, and `ReadSave` turns either into `loadedSave`. `Accept` must
 * keep the reply and read the save before it calls `FillSession`, which works from both.
 */
#include "cloud/requests/CloudSave_ServerCoroutine_Login.h"

#include <utility>

#include "cloud/account/CloudSave_UserSession.h"
#include "cloud/requests/AccountForm.h"
#include "cloud/requests/Outbox.h"
#include "cloud/save/CloudSave_GameInterface.h"
#include "engine/core/Encoding.h"
#include "engine/services/Device.h"
#include "frame/platform/Platform.h"
#include "frame/server/CloudSave_Utils.h"
#include "lobby/menu/PlayerNames.h"

COMPONENT(CloudSave_ServerCoroutine_Login);

namespace {

// A value that the reply lacks leaves the field as it was.
template <class Field, class Value>
void Take(Field& field, const std::optional<Value>& value) {
  if (value) field = Field(*value);
}

}  // namespace

HttpFields CloudSave_ServerCoroutine_Login::BuildForm() {
  HttpFields form = AccountForm::Signed(registering ? "Register" : "Login", email, password);
  if (registering) form.emplace_back("Newsletter", newsletter ? "1" : "0");
  if (!Platform::iOS) form.emplace_back("DeviceId", Device::Id());
  // Used up when the form is built, not when an answer comes, so a failed attempt counts as the
  // first login too.
  if (std::exchange(firstLogin, false)) form.emplace_back("FirstLogin", "1");
  AccountForm::AddCareer(form);
  if (AsksForSave()) {
    form.emplace_back("SaveName", CloudSave_GameInterface::instance->GetSaveName());
    form.emplace_back("DataMD5", CloudSave_Utils::MD5_encryptWithSalt(localSaveToCompare));
  }
  return form;
}

bool CloudSave_ServerCoroutine_Login::Accept(const AccountReply& received) {
  reply = received;
  if (AsksForSave()) loadedSave = ReadSave();
  FillSession();
  AccountForm::ForgetNumbers();  // He sees how his account stands now.
  return true;
}

std::optional<std::string> CloudSave_ServerCoroutine_Login::ReadSave() const {
  if (reply.Has("<SAVE_DATA>")) return reply.ParseSaveFromServer();
  // The digest alone says that the cloud holds the same save.
  const std::optional<std::string> digest = reply.Block("DATA_MD5");
  // A missing digest equals no string, so it falls through to the warning below.
  if (digest == CloudSave_Utils::MD5_encryptWithSalt(localSaveToCompare)) return localSaveToCompare;
  Log::Warning("{}", digest ? "server replied only md5 -should be the same as local"
                            : "server should reply with save / saveMD5");
  return std::nullopt;
}

void CloudSave_ServerCoroutine_Login::FillSession() const {
  using Session = CloudSave_UserSession;
  AccountForm::FreeCareer(reply);
  // Unlike the fields that go through `Take`, this one is emptied when the reply names no server.
  Session::server_id = reply.Value("SERVER_ID").value_or("");
  // Also true after a login that was given no local save and so never asked for the cloud's. While
  // it is set, `TrySendChangedLocalSave` uploads nothing, so a cloud save that nobody has read is
  // not overwritten by it.
  Session::cloudSaveUnread = !registering && !loadedSave;
  Take(Session::minimumDelayBetweenSavesInMinutes, reply.Int("MIN_SAVE_DELAY"));
  // Zero or less switches it off; a missing number changes nothing.
  if (const auto every = reply.Int("EVERY_ENTER_LOGINS")) Session::everyCloudEnterLoginsToServer = *every > 0;
  Take(Session::logged_account_id, reply.Int("ACCOUNT_ID"));
  Take(Session::newsletter_agree, reply.Int("NEWSLETTER"));
  if (const auto name = reply.Value("PLAYER_NAME")) Take(Session::logged_player_name, Encoding::FromBase64(*name));
  Take(Session::logged_clan_id, reply.Int("CLAN_ID"));
  if (const auto tag = reply.Value("CLAN_TAG")) Session::logged_clan_tag = PlayerNames::OneLine(*tag);
  Take(Session::logged_ban_info, reply.Value("BAN_INFO"));
  Take(Session::add_sku_items, reply.Block("ADD_SKU_ITEMS"));
  Take(Session::add_player_gifts, reply.Block("ADD_PLAYER_GIFTS"));
  if (const auto tournament = reply.Block("TOURNAMENT")) {
    Session::active_tournament_info = "<TOURNAMENT>" + *tournament + "</TOURNAMENT>";
    Session::active_tournament_info_saved = Session::active_tournament_info;
  }
  Take(Session::active_challangesOfTheDay_info, reply.Block("CHALLANGE"));
  // This only ends the pause. The errands go out from `Outbox::Update`, once the session counts as
  // logged in.
  Outbox::Resume();
}
