/*
 * Logs in behind the menu and decides when the local save goes to the cloud. Login, upload and
 * download each have a Ref that is filled while the request is on its way; `OnEndCoroutine`
 * empties it, acts on the result and destroys the request, and `WatchTimeouts` gives up a login or
 * upload that takes too long. Uploads are weighed against the session's record of the cloud save,
 * so that record must be brought up to date before the next one is tried. `storeWaits` and
 * `deletedSaveWaits` remember uploads that had to be put off.
 */
#include "cloud/save/CloudSave_Controller.h"

#include <utility>

#include "cloud/account/CareerOwner.h"
#include "cloud/account/CloudSave_Config.h"
#include "cloud/account/CloudSave_StoreLogin.h"
#include "cloud/account/CloudSave_UserSession.h"
#include "cloud/requests/AccountRequests.h"
#include "cloud/requests/CloudSave_ServerCoroutine_Login.h"
#include "cloud/save/CloudSave_GameInterface.h"
#include "cloud/screens/CloudSave_Screen_Login.h"
#include "cloud/screens/CloudSave_Screen_Message.h"
#include "cloud/screens/CloudSave_Screen_ResetPassword.h"
#include "cloud/screens/CloudSave_Screen_TermsOfUse.h"
#include "engine/core/SecondsAgo.h"
#include "ui/UI.h"

COMPONENT(CloudSave_Controller, FIELDS(cloudInfoScreen, cloudInfoScreenLogin, loginScreen, autoLoginScreen,
                                       termsOfUseScreen, menuScreen, settingsScreen, changePasswordScreen,
                                       deleteAccountScreen, redeemCodeScreen, resetPasswordScreen, messageScreen));

namespace {

using Session = CloudSave_UserSession;
using enum CloudSave_GameInterface::CompareSaveResult;

constexpr double kSecondsPerMinute = 60;

CloudSave_GameInterface& Game() { return *CloudSave_GameInterface::instance; }

std::string LocalSave() {
  std::string save = Game().ExportGameSave();
  if (save.empty()) Log::Error("CloudSave ExportGameSave cannot be empty");
  return save;
}

bool CanUpload() { return Session::IsLoggedIn() && CloudSave_GameInterface::instance; }

}  // namespace

// ---- Life ----

CloudSave_Controller* CloudSave_Controller::Instance() {
  // `OnCreated` sets `instance`.
  if (!instance) Object::Create("CloudSave_Controller")->Add<CloudSave_Controller>();
  return instance;
}

void CloudSave_Controller::OnCreated() {
  if (instance) {
    // Copies only the screens. The requests, flags and times of the surviving controller stay as
    // they are, and its next `Update` opens the first screen.
    static_cast<AccountScreens&>(*instance) = *this;
    instance->startFirtScreen = true;
    return object->Destroy();
  }
  instance = this;
  object->KeepAcrossScenes();
  StartFirstScreen();
}

void CloudSave_Controller::Update() {
  if (std::exchange(startFirtScreen, false)) StartFirstScreen();
  if (std::exchange(showConflictMessageAfterLoadLevel, false)) ShowConflictMessage();
  WatchTimeouts();
}

void CloudSave_Controller::OnSceneLoaded(const std::string&) {
  // A later controller that has handed over its screens does nothing here.
  if (instance != this || !CloudSave_GameInterface::instance) return;
  statusLineObject = Game().GetCloudStatusLineObject();
  ShowLoginState();
  CareerOwner::RememberRival();
  if (!Game().CanSendChangedLocalSaveInCurrentLevel()) return;
  deletedSaveWaits ? TrySendDeletedSave() : TrySendChangedLocalSave();
}

// ---- Requests in the background ----

void CloudSave_Controller::StartBackgroundLogin() {
  auto* login = CloudSave_ServerCoroutine::Instantiate<CloudSave_ServerCoroutine_Login>(this, true);
  login->email = CloudSave_StoreLogin::GetString(prefsKeyEmail);
  login->password = CloudSave_StoreLogin::GetString(prefsKeyPassword);
  login->localSaveToCompare = LocalSave();
  backgroundLoginCoroutine = login;
  // The clock starts before the request is sent, so the wait in `LogInBehindMenu` counts towards
  // the time-out.
  backgroundLoginStartTime = Time::Real();
  StartTask(LogInBehindMenu());
}

/// A nearby server could answer before the menu stands, and its news would have nowhere to show.
Task CloudSave_Controller::LogInBehindMenu() {
  while (loginScreen) co_await NextFrame();
  // The Ref is empty if `WatchTimeouts` has given up the login during the wait.
  if (backgroundLoginCoroutine) co_await backgroundLoginCoroutine->Run();
}

void CloudSave_Controller::StartBackgroundStore(const std::string& save, bool isDeletion) {
  auto* store = CloudSave_ServerCoroutine::Instantiate<CloudSave_ServerCoroutine_StoreGameSave>(this, true);
  store->saveGame = save;
  store->isDeletion = isDeletion;
  backgroundStoreCoroutine = store;
  backgroundStoreStartTime = Time::Real();
  store->Begin();
}

void CloudSave_Controller::StartNextStore() {
  // A deletion goes first and leaves `storeWaits` set, so the ordinary upload gets its turn once
  // the deletion is stored.
  if (deletedSaveWaits) return TrySendDeletedSave();
  if (std::exchange(storeWaits, false)) TrySendChangedLocalSave();
}

// Each Ref is emptied before its handler runs, because a handler may start the next request of the
// same kind, and a filled Ref would pass for one still on its way. The request is destroyed last,
// since the handlers read from it.
void CloudSave_Controller::OnEndCoroutine(CloudSave_ServerCoroutine* request) {
  if (request == backgroundLoginCoroutine) FinishBackgroundLogin(*std::exchange(backgroundLoginCoroutine, nullptr));
  if (request == backgroundStoreCoroutine) FinishBackgroundStore(*std::exchange(backgroundStoreCoroutine, nullptr));
  if (request == backgroundLoadCoroutine) {
    const auto& load = *std::exchange(backgroundLoadCoroutine, nullptr);
    if (load.GetResult()) TakeNewerCloudSave(load.GetResultLoadedSave());
  }
  request->Destroy();
}

void CloudSave_Controller::FinishBackgroundLogin(const CloudSave_ServerCoroutine_Login& login) {
  if (!login.GetResult()) {
    // This ends by itself: each round takes one password off the list of unanswered ones.
    if (login.WasRefused() && TakeNewPassword()) StartBackgroundLogin();
    return;
  }
  // `FillSession` leaves these two out. They must be set before the lines below, which show the
  // e-mail and may start an upload that needs the login.
  Session::logged_email = login.email;
  Session::logged_password = login.password;
  ShowLoginState();
  if (login.GetLoadSaveResult()) OnReceivedCloudSave(nullptr, login.GetLoadedSave(), true);
}

void CloudSave_Controller::FinishBackgroundStore(const CloudSave_ServerCoroutine_StoreGameSave& store) {
  // Cleared only on success, so a deletion that failed or timed out is sent again on a later
  // occasion.
  if (store.isDeletion && store.GetResult()) deletedSaveWaits = false;
  // An upload that failed must not hold back the next.
  if (!store.GetResult()) {
    ResetLastSendTime();
    if (store.WasOvertaken()) LookAtCloudAgain();
    // The reset above also lets this second attempt pass the least delay between two uploads.
    if (store.WasRefused() && TakeNewPassword()) deletedSaveWaits ? TrySendDeletedSave() : TrySendChangedLocalSave();
    return;
  }
  // Records what was sent, not what the game holds by now. If the player has got further
  // meanwhile, the next comparison finds the local save ahead.
  OnSendSaveToCloud(store.saveGame);
  ShowLoginState();
  StartNextStore();
}

/// It is not imported under a running game. The player finds it at his next login.
void CloudSave_Controller::TakeNewerCloudSave(const std::string& save) {
  // Only recorded, so that the comparison in `TrySendChangedLocalSave` below is made against the
  // newer cloud save. The local one then goes up only if it is ahead of that.
  OnReceivedCloudSave(nullptr, save, false);
  const auto verdict = Game().CompareCloudSave(save, LocalSave());
  if (verdict == Better || verdict == Conflict) InfoMessage("tCloudErrorSaveChanged", true);
  TrySendChangedLocalSave();
}

void CloudSave_Controller::LookAtCloudAgain() {
  if (backgroundLoadCoroutine) return;
  backgroundLoadCoroutine = CloudSave_ServerCoroutine::Instantiate<CloudSave_ServerCoroutine_LoadGameSave>(this, true);
  backgroundLoadCoroutine->Begin();
}

// Tries the latest first. With "A" stored and "B" and "C" unanswered, a refusal of "A" puts "C" in
// its place, a refusal of "C" puts "B", and after "B" it returns false. The password goes into the
// session for the next upload and into the store, from which `StartBackgroundLogin` reads it.
bool CloudSave_Controller::TakeNewPassword() {
  std::vector<std::string> unanswered = Str::Words(CloudSave_StoreLogin::GetString(prefsKeyNewPassword), "\n");
  if (unanswered.empty()) return false;
  Session::logged_password = unanswered.back();
  unanswered.pop_back();
  CloudSave_StoreLogin::SetString(prefsKeyPassword, Session::logged_password);
  CloudSave_StoreLogin::SetString(prefsKeyNewPassword, Str::Join(unanswered, "\n"));
  return true;
}

void CloudSave_Controller::RememberLogin() {
  CloudSave_StoreLogin::SetString(prefsKeyEmail, Session::logged_email);
  CloudSave_StoreLogin::SetString(prefsKeyPassword, Session::logged_password);
  CloudSave_StoreLogin::DeleteKey(prefsKeyNewPassword);  // Those were for another account, or wrong.
  CloudSave_StoreLogin::Save();
}

// `Destroy` brings no `OnEndCoroutine`, so what that would have done is done here: the Ref is
// emptied, and after an upload the delay is lifted, so that the next one need not wait.
void CloudSave_Controller::WatchTimeouts() {
  if (backgroundLoginCoroutine && Time::Real() - backgroundLoginStartTime > CloudSave_Config::backgroundLoginTimeout) {
    std::exchange(backgroundLoginCoroutine, nullptr)->Destroy();
    InfoMessage("tCloudErrorConnectionTimeout", true);
  }
  if (backgroundStoreCoroutine && Time::Real() - backgroundStoreStartTime > CloudSave_Config::backgroundStoreTimeout) {
    std::exchange(backgroundStoreCoroutine, nullptr)->Destroy();
    ResetLastSendTime();
    InfoMessage("tCloudErrorStoreTimeout", true);
  }
}

// ---- The cloud save ----

void CloudSave_Controller::ResetLastSendTime() {
  if (instance) instance->lastStoreTime.reset();
}

void CloudSave_Controller::TrySendChangedLocalSave() {
  // In the account scene the player moves the saves himself.
  if (!CanUpload() || loginScreen || Session::cloudSaveUnread || !CareerOwner::IsLoggedIn()) return;
  // The download counts as well: until it ends, the record of the cloud save is out of date.
  if (backgroundStoreCoroutine || backgroundLoadCoroutine) {
    storeWaits = true;
    return;
  }
  const std::string local = LocalSave();
  // The verdict is about the cloud save, so `Worse` means that the local one is ahead. Any other
  // verdict stops the upload, a conflict included, which is for the player to decide. Before the
  // session knows a cloud save, nothing is compared.
  if (Session::cloudSaveReceived && Game().CompareCloudSave(Session::cloudSave, local) != Worse) return;
  const double delay = Session::minimumDelayBetweenSavesInMinutes * kSecondsPerMinute;
  // With a least delay of 5 minutes, a call 200 seconds after the last upload falls short of 300
  // and is dropped. `storeWaits` stays as it is, so a later call has to try again.
  if (lastStoreTime && SecondsAgo(*lastStoreTime) < delay) return;
  SetLastStoreTime();
  StartBackgroundStore(local, false);
}

void CloudSave_Controller::TrySendDeletedSave() {
  if (!CanUpload()) return;
  // Set before the look at a running upload, so that `StartNextStore` finds it when that one is
  // stored. The least delay does not apply to a deletion.
  deletedSaveWaits = true;
  if (backgroundStoreCoroutine) return;
  // `LocalSave` would report an empty save as an error, but after a career has been given up it is
  // to be expected. A single space then goes up in its place.
  const std::string local = Game().ExportGameSave();
  StartBackgroundStore(local.empty() ? " " : local, true);
}

// Serves downloads too: either way, this text is what the cloud is now known to hold.
void CloudSave_Controller::OnSendSaveToCloud(const std::string& localSave) {
  Session::cloudSaveReceived = true;
  Session::cloudSaveUnread = false;
  Session::cloudSave = localSave;
}

// `onScreen` is null when no screen asked for the save. With `compareAndImport` false the save is
// only recorded. Otherwise a better cloud save is imported, a worse one leads to an upload, and a
// conflict is put to the player.
void CloudSave_Controller::OnReceivedCloudSave(const CloudSave_Screen* onScreen, const std::string& cloudSave,
                                               bool compareAndImport) {
  OnSendSaveToCloud(cloudSave);
  deletedSaveWaits = false;  // It was for what had been there before.
  if (!compareAndImport) return;

  const auto verdict = Game().CompareCloudSave(cloudSave, Game().ExportGameSave());
  if (verdict == Better) Game().ImportGameSave(cloudSave);
  if (verdict == Worse) TrySendChangedLocalSave();
  if (verdict != Conflict) return;
  // The test for null matters: a background login passes null, which would equal an empty
  // `loginScreen`.
  const bool mainMenuFollows = onScreen && onScreen == loginScreen && manualFirstLoginScreen &&
                               !CloudSave_StoreLogin::HasKey(prefsKeyNoAutologinNextTime);
  if (mainMenuFollows) {
    showConflictMessageAfterLoadLevel = true;
  } else {
    ShowConflictMessage();
  }
}

void CloudSave_Controller::ShowConflictMessage() { Game().ShowCloudSavesConflictMessageBox(); }

// ---- The main menu's status line ----

void CloudSave_Controller::ShowLoginState() {
  // Nothing is uploaded then, so he must not think that all is well.
  if (Session::IsLoggedIn() && Session::cloudSaveUnread) return InfoMessage("tCloudErrorSaveDamaged", true);
  UI::SetText(statusLineObject, Session::IsLoggedIn()
                                    ? Game().TranslateText("tCloudLoggedAsInfo") + " " + Session::logged_email
                                    : Game().TranslateText("tCloudNotLoggedInInfo"));
}

// The prefix depends on the text and not on the warning flag: "tCloudErrorStoreTimeout" gets it,
// "tCloudInformationSend" does not.
void CloudSave_Controller::InfoMessage(const std::string& strMsg, bool) {
  const std::string prefix =
      Str::Contains(strMsg, "Error") ? Game().TranslateText("tCloudMainMenuMessagePrefix") + " " : "";
  UI::SetText(statusLineObject, prefix + CloudSave_Screen::TranslateTextWithErrorParse(strMsg));
}
