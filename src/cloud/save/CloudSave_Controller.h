#pragma once

#include "cloud/requests/CloudSave_CoroutineCallback.h"
#include "engine/Engine.h"
#include "engine/core/DateTime.h"

struct AccountDetails;
class CloudSave_Screen;
class CloudSave_Screen_Login;
class CloudSave_Screen_Message;
class CloudSave_Screen_ResetPassword;
class CloudSave_Screen_TermsOfUse;
class CloudSave_ServerCoroutine_Login;
class CloudSave_ServerCoroutine_LoadGameSave;
class CloudSave_ServerCoroutine_StoreGameSave;

/// The screens of the account scene; all empty while another scene runs.
struct AccountScreens {
  Ref<CloudSave_Screen> cloudInfoScreen, cloudInfoScreenLogin;
  Ref<CloudSave_Screen_Login> loginScreen, autoLoginScreen;
  Ref<CloudSave_Screen_TermsOfUse> termsOfUseScreen;
  Ref<CloudSave_Screen> menuScreen, settingsScreen, changePasswordScreen, deleteAccountScreen, redeemCodeScreen;
  Ref<CloudSave_Screen_ResetPassword> resetPasswordScreen;
  Ref<CloudSave_Screen_Message> messageScreen;
};

/// Logs in behind the menu, keeps the cloud copy of the save up to date, and leads from one account
/// screen to the next. The first one outlives every scene; a later one hands it the new screens and goes.
class CloudSave_Controller : public Component, public CloudSave_CoroutineCallback, public AccountScreens {
public:
  using Answer = std::function<void(bool)>;

  static inline const std::string prefsKeyEmail = "CloudSave_email";
  static inline const std::string prefsKeyPassword = "CloudSave_password";
  /// Those that were asked for without an answer from the server, a line each, the latest last.
  static inline const std::string prefsKeyNewPassword = "CloudSave_newPassword";
  static inline const std::string prefsKeyNoAutologinNextTime = "CloudSave_noAutoLoginNextTime";
  static inline const std::string prefsKeyFirstTime = "CloudSave_FirstTime";

  /// Created on first use.
  static CloudSave_Controller* Instance();

  // ---- The cloud save ----

  /// Lets the next upload go without waiting for the least time between two.
  static void ResetLastSendTime();
  void SetLastStoreTime() { lastStoreTime = DateTime::Now(); }
  bool IsLoggingIn() const { return bool(backgroundLoginCoroutine); }
  /// Whatever is on its way may bring news of a rival career. What is handed out waits for it.
  static bool AwaitsNews() {
    return instance && (instance->backgroundLoginCoroutine || instance->backgroundStoreCoroutine ||
                        instance->backgroundLoadCoroutine);
  }
  /// Uploads the local save if it is ahead of the cloud's and the last upload is long enough ago. One at a time: while
  /// another is on its way, this waits.
  void TrySendChangedLocalSave();
  /// Replaces the career that this session knows, but not one that another device has stored since.
  void TrySendDeletedSave();
  void OnReceivedCloudSave(const CloudSave_Screen* onScreen, const std::string& cloudSave, bool compareAndImport);
  void OnSendSaveToCloud(const std::string& localSave);
  static void RememberLogin();
  /// After the server has refused the password, puts one in its place that may be the right one. False when there is
  /// none.
  static bool TakeNewPassword();

  // ---- From screen to screen (CloudSave_ControllerScreens.cpp) ----

  /// False when the account scene is only passed through, on the way to the main menu.
  bool WillShowScreen() const { return currentScreen || startFirtScreen; }
  void ShowScreen(CloudSave_Screen* screen);
  void ShowLoginScreen(bool autoLogin, bool manualFirstLogin);
  void ShowTermsOfUseScreen(const AccountDetails& details);
  void ShowResetPasswordScreen(bool backToSettings);
  /// Asks OK or Cancel, then shows `backToScreen`, which may be null, and calls back.
  void ShowMessageScreen(const std::string& text, bool warning, CloudSave_Screen* backToScreen, Answer resultCallback);
  void LeaveToMainMenu();

  // What the screens report.
  void On_CloudInfo_Yes();
  void On_LoginScreen_Back();
  void On_LoginScreen_ShowInfo();
  void On_LoginScreen_ResetPassword();
  void On_TermsOfUseScreen_No();
  void On_TermsOfUseScreen_Completed();
  void On_MenuScreen_Back();
  void On_MenuScreen_Settings();
  void On_MenuScreen_SetPassword();
  void On_SettingsScreen_Back();
  void On_SettingsScreen_ChangePassword();
  void On_SettingsScreen_ResetPassword();
  void On_SettingsScreen_DeleteAccount();
  void On_SettingsScreen_RedeemCode();
  void On_ChangePasswordScreen_Back();
  void On_DeleteAccountScreen_Back();
  void On_RedeemCodeScreen_Back();
  void On_ResetPasswordScreen_Back(bool backToSettings);
  void On_CloudInfo_Back();
  void On_LoginScreen_FailedAutoLogin(bool refused);
  void On_LoginScreen_LoggedIn();
  void OnSelectScreen_ShowLogin(bool showRegister);
  void On_MenuScreen_Logout();
  void On_DeleteAccountScreen_Deleted();

  /// Writes who is logged in on the main menu's status line.
  void ShowLoginState();

private:
  void OnCreated() override;
  void Update() override;
  void OnSceneLoaded(const std::string& scene) override;
  void OnStartCoroutine(CloudSave_ServerCoroutine*) override {}
  void OnEndCoroutine(CloudSave_ServerCoroutine* request) override;
  void InfoMessage(const std::string& strMsg, bool warning) override;

  void StartFirstScreen();
  bool SkipsScreensAtStart();
  void StartBackgroundLogin();
  Task LogInBehindMenu();
  void FinishBackgroundLogin(const CloudSave_ServerCoroutine_Login& login);
  void StartBackgroundStore(const std::string& save, bool isDeletion);
  void StartNextStore();
  void LookAtCloudAgain();
  void TakeNewerCloudSave(const std::string& save);
  void FinishBackgroundStore(const CloudSave_ServerCoroutine_StoreGameSave& store);
  void WatchTimeouts();
  void ShowConflictMessage();

  static inline Ref<CloudSave_Controller> instance;
  static inline bool firstRun = true;

  Ref<CloudSave_ServerCoroutine_Login> backgroundLoginCoroutine;
  Ref<CloudSave_ServerCoroutine_StoreGameSave> backgroundStoreCoroutine;
  /// Fetches the cloud save that another device has stored meanwhile.
  Ref<CloudSave_ServerCoroutine_LoadGameSave> backgroundLoadCoroutine;
  bool storeWaits = false;
  bool deletedSaveWaits = false;
  // In real seconds, whatever the speed of the game.
  double backgroundLoginStartTime = 0;
  double backgroundStoreStartTime = 0;
  std::optional<DateTime> lastStoreTime;

  Ref<CloudSave_Screen> currentScreen;
  Ref<Object> statusLineObject;
  bool startFirtScreen = false;
  /// The start-up opened the login screen, so a login leads on to the main menu.
  bool manualFirstLoginScreen = false;
  bool showConflictMessageAfterLoadLevel = false;
};
