/*
 * Decides which account screen the player sees, from the first start to logout and account
 * deletion. StartFirstScreen weighs the session, the stored email and password and the count of
 * declined offers, then shows a screen or goes on to the main menu. Changes of screen run through
 * ShowScreen, which keeps one screen current, and the On_ handlers turn what a screen reports into
 * the next change. The flag manualFirstLoginScreen is carried along the way, since it helps decide
 * where a successful login leads.
 */
#include "cloud/account/CareerOwner.h"
#include "cloud/account/CloudSave_StoreLogin.h"
#include "cloud/account/CloudSave_UserSession.h"
#include "cloud/save/CloudSave_Controller.h"
#include "cloud/save/CloudSave_GameInterface.h"
#include "cloud/screens/CloudSave_Screen_Login.h"
#include "cloud/screens/CloudSave_Screen_Message.h"
#include "cloud/screens/CloudSave_Screen_ResetPassword.h"
#include "cloud/screens/CloudSave_Screen_TermsOfUse.h"
#include "engine/core/SecondsAgo.h"
#include "engine/services/Prefs.h"

namespace {

using Session = CloudSave_UserSession;
using Store = CloudSave_StoreLogin;

constexpr const char* kDeclinedOffersKey = "CloudInfoScreenCount";
constexpr int kOffersOfTheCloud = 2;

// The key alone counts. Logout keeps it and account deletion removes it, so a player who has
// logged out is not taken for a newcomer.
bool HasEmailEntry() { return Store::HasKey(CloudSave_Controller::prefsKeyEmail); }

// Both are needed: after a logout the email remains without a password, and that is not enough to
// log in unasked.
bool IsLoginRemembered() {
  return !Store::GetString(CloudSave_Controller::prefsKeyEmail).empty() &&
         !Store::GetString(CloudSave_Controller::prefsKeyPassword).empty();
}

/// The very first start notes its date.
bool IsDayOfFirstStart() {
  // Both the span and the day must fit. A first start at 23:00 on the 5th is over by 01:00 on the
  // 6th, after only 7200 seconds; the 5th of the next month has the same Day() but lies beyond
  // 86400 seconds. A missing or unreadable date is replaced by the present one and counts as the
  // first day.
  const DateTime now = DateTime::Now();
  const std::optional<DateTime> first = DateTime::Parse(Store::GetString(CloudSave_Controller::prefsKeyFirstTime));
  if (!first) Store::SetString(CloudSave_Controller::prefsKeyFirstTime, now.ToString());
  return !first || (SecondsAgo(*first, now) < 24 * 3600 && now.Day() == first->Day());
}

}  // namespace

// ---- The first screen ----

void CloudSave_Controller::StartFirstScreen() {
  if (!loginScreen) return;
  // The flag is cleared here, so later calls neither skip the screens nor offer the cloud: they
  // end on the menu or a login screen.
  const bool atStart = firstRun;
  firstRun = false;
  if (atStart && SkipsScreensAtStart()) return LeaveToMainMenu();

  CloudSave_GameInterface::instance->OnShowCloudScreens();
  if (Session::IsLoggedIn() && !Session::everyCloudEnterLoginsToServer) return ShowScreen(menuScreen);
  // At the start a remembered login has already gone to the background in SkipsScreensAtStart, so
  // that half of the test matters for later calls.
  if (Session::IsLoggedIn() || IsLoginRemembered()) return ShowLoginScreen(true, false);
  if (!atStart || HasEmailEntry()) return ShowLoginScreen(false, atStart);
  // On_CloudInfo_Back adds one per refusal: at 0 and 1 the offer is still made, at 2 it is not.
  if (Store::GetInt(kDeclinedOffersKey) >= kOffersOfTheCloud) return LeaveToMainMenu();
  // On_CloudInfo_Yes opens the login screen through ShowScreen, which leaves this flag alone, so
  // it still holds when the login succeeds.
  manualFirstLoginScreen = true;
  ShowScreen(cloudInfoScreen);
}

/// A newcomer is left in peace for a day, and a remembered login runs behind the main menu.
bool CloudSave_Controller::SkipsScreensAtStart() {
  // The date test comes first because it also stores the date; behind the email test it would not
  // run for a player with an email.
  if (IsDayOfFirstStart() && !HasEmailEntry()) return true;
  if (!IsLoginRemembered()) return Prefs::GetInt("OpenSettingsOnStart") > 0;
  StartBackgroundLogin();
  return true;
}

// ---- Showing ----

void CloudSave_Controller::ShowScreen(CloudSave_Screen* screen) {
  // This happens even when the same screen is shown again: its request is dropped, and
  // ActivateScreen then resets it.
  if (currentScreen) currentScreen->DeactivateScreen();
  currentScreen = screen;
  // A login screen ends the session, and the next account must not take that upload for its own cloud save.
  if (screen == loginScreen || screen == autoLoginScreen) {
    backgroundStoreCoroutine = nullptr;
    backgroundLoadCoroutine = nullptr;
    storeWaits = deletedSaveWaits = false;
  }
  if (screen) screen->ActivateScreen();
}

void CloudSave_Controller::ShowLoginScreen(bool autoLogin, bool manualFirstLogin) {
  manualFirstLoginScreen = manualFirstLogin && !autoLogin;
  ShowScreen(autoLogin ? autoLoginScreen : loginScreen);
}

void CloudSave_Controller::ShowTermsOfUseScreen(const AccountDetails& details) {
  // Init has to follow ShowScreen, here and in the next two methods, because ActivateScreen
  // empties the info line and the password fields.
  ShowScreen(termsOfUseScreen);
  termsOfUseScreen->Init(details);
}

void CloudSave_Controller::ShowResetPasswordScreen(bool backToSettings) {
  ShowScreen(resetPasswordScreen);
  resetPasswordScreen->Init(backToSettings);
}

void CloudSave_Controller::ShowMessageScreen(const std::string& text, bool warning, CloudSave_Screen* backToScreen,
                                             Answer resultCallback) {
  ShowScreen(messageScreen);
  messageScreen->Init(text, true, warning, backToScreen, std::move(resultCallback));
}

void CloudSave_Controller::LeaveToMainMenu() {
  manualFirstLoginScreen = false;
  CloudSave_GameInterface::instance->BackToMainMenuScene();
}

// ---- What the screens report ----

void CloudSave_Controller::On_CloudInfo_Yes() { ShowScreen(loginScreen); }
void CloudSave_Controller::On_LoginScreen_Back() { LeaveToMainMenu(); }
void CloudSave_Controller::On_LoginScreen_ShowInfo() { ShowScreen(cloudInfoScreenLogin); }
void CloudSave_Controller::On_LoginScreen_ResetPassword() { ShowResetPasswordScreen(false); }
// Goes back through ShowScreen and not ShowLoginScreen, so that the detour does not reset
// manualFirstLoginScreen.
void CloudSave_Controller::On_TermsOfUseScreen_No() { ShowScreen(loginScreen); }
void CloudSave_Controller::On_TermsOfUseScreen_Completed() { ShowScreen(loginScreen); }
void CloudSave_Controller::On_MenuScreen_Back() { LeaveToMainMenu(); }
void CloudSave_Controller::On_MenuScreen_Settings() { ShowScreen(settingsScreen); }
void CloudSave_Controller::On_MenuScreen_SetPassword() { ShowScreen(changePasswordScreen); }
void CloudSave_Controller::On_SettingsScreen_Back() { ShowScreen(menuScreen); }
void CloudSave_Controller::On_SettingsScreen_ChangePassword() { ShowScreen(changePasswordScreen); }
void CloudSave_Controller::On_SettingsScreen_ResetPassword() { ShowResetPasswordScreen(true); }
void CloudSave_Controller::On_SettingsScreen_DeleteAccount() { ShowScreen(deleteAccountScreen); }
void CloudSave_Controller::On_SettingsScreen_RedeemCode() { ShowScreen(redeemCodeScreen); }
void CloudSave_Controller::On_ChangePasswordScreen_Back() { ShowScreen(settingsScreen); }
void CloudSave_Controller::On_DeleteAccountScreen_Back() { ShowScreen(settingsScreen); }
void CloudSave_Controller::On_RedeemCodeScreen_Back() { ShowScreen(settingsScreen); }

void CloudSave_Controller::On_ResetPasswordScreen_Back(bool backToSettings) {
  ShowScreen(backToSettings ? settingsScreen.get() : loginScreen.get());
}

void CloudSave_Controller::On_CloudInfo_Back() {
  Store::SetInt(kDeclinedOffersKey, Store::GetInt(kDeclinedOffersKey) + 1);
  LeaveToMainMenu();
}

void CloudSave_Controller::On_LoginScreen_FailedAutoLogin(bool refused) {
  // A refused login is tried again by itself for as long as TakeNewPassword returns true;
  // otherwise the player must log in by hand.
  if (refused && TakeNewPassword()) return ShowLoginScreen(true, false);
  ShowLoginScreen(false, false);
  // Copied only now, since activating loginScreen clears its info line. The hidden autoLoginScreen
  // still holds its text.
  loginScreen->CopyInfoMessage(*autoLoginScreen);
}

void CloudSave_Controller::On_LoginScreen_LoggedIn() {
  // A manual first login goes on to the main menu. The stored key, left by a logout or a deletion,
  // overrides that once and is then removed.
  if (!manualFirstLoginScreen || Store::HasKey(prefsKeyNoAutologinNextTime)) {
    ShowScreen(menuScreen);
  } else {
    LeaveToMainMenu();
  }
  Store::DeleteKey(prefsKeyNoAutologinNextTime);
}

void CloudSave_Controller::OnSelectScreen_ShowLogin(bool showRegister) {
  ShowScreen(loginScreen);
  loginScreen->SetMode(showRegister ? CloudSave_Screen_Login::Mode::Register : CloudSave_Screen_Login::Mode::Login);
}

void CloudSave_Controller::On_MenuScreen_Logout() {
  Store::SetInt(prefsKeyNoAutologinNextTime, 1);
  Session::clearUserAndSession();
  // Otherwise IsLoginRemembered would stay true and the next StartFirstScreen would log the player
  // in again.
  Store::DeleteKey(prefsKeyPassword);
  ShowLoginScreen(false, false);
}

// The test for a logged-in owner must come before clearUserAndSession ends the login. Unlike a
// logout, this removes the email too, so HasEmailEntry turns false.
void CloudSave_Controller::On_DeleteAccountScreen_Deleted() {
  // Or the career could never go to another account.
  if (CareerOwner::IsLoggedIn()) CloudSave_GameInterface::instance->ReleaseSave();
  Store::SetInt(prefsKeyNoAutologinNextTime, 1);
  Session::clearUserAndSession();
  Store::DeleteKey(prefsKeyEmail);
  Store::DeleteKey(prefsKeyPassword);
  Store::Save();
  manualFirstLoginScreen = false;
  if (!messageScreen) return ShowLoginState();
  ShowScreen(messageScreen);
  // ShowMessageScreen would pass true as the second argument, so Init is called directly.
  messageScreen->Init(CloudSave_Screen::TranslateText("tCloudInfoAccountDeleted"), false, false, loginScreen, nullptr);
}
