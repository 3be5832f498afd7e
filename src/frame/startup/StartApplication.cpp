/*
 * This brings the game from launch to its first real scene. Creation settles the platform, the
 * display, the multiplayer settings and the shortcuts; a coroutine begun in `Start` then waits,
 * applies the command line and loads a scene. The command line comes before the choice of scene,
 * so a login given there is already stored when the cloud setting is asked for.
 */
#include "frame/startup/StartApplication.h"

#include "cloud/account/CloudSave_Config.h"
#include "cloud/account/CloudSave_StoreLogin.h"
#include "cloud/save/CloudSave_Game.h"
#include "engine/render/Screen.h"
#include "frame/config/GameConfig.h"
#include "frame/platform/Platform.h"
#include "frame/startup/LoadingLevel.h"
#include "net/session/MultiplayerConfig.h"
#include "state/Player.h"
#include "ui/keyboard/KeyboardShortcuts.h"
#include "ui/settings/DisplayChoice.h"
#include "world/quality/FPSSetup.h"

COMPONENT(StartApplication, FIELDS(console));

namespace {

constexpr float kBannerLoadSeconds = 2.5f;
constexpr int kSettleFrames = 10;

bool MenuShowsBanner() {
  return Platform::android && !Platform::noAds && !Player::HasRemovedAds() &&
         GameConfig::GetConfigValueAsBool("ShowBannerInMainMenu");
}

void ApplyResolution(std::string_view option) {
  const std::vector<std::string> pieces = Str::Split(option, 'x');
  // A value such as "1280x720" gives two pieces and is ignored; the full-screen number is
  // required.
  if (pieces.size() != 3) return;
  const auto width = Str::ParseInt(pieces[0]);
  const auto height = Str::ParseInt(pieces[1]);
  const auto fullScreen = Str::ParseInt(pieces[2]);
  // A piece that is not a number rejects the whole option, as does a size of zero or less. The
  // last number has no such limit: "1280x720x0" opens a window, and anything above 0 is full
  // screen.
  if (!width || !height || !fullScreen || *width <= 0 || *height <= 0) return;
  Screen::SetResolution(*width, *height, *fullScreen > 0);
  Log::Info("#StartApplication SetResolution {}x{} fullscreen={}", *width, *height, *fullScreen);
}

void ApplyLogin(const std::string& email, const std::string& password) {
  // The account's own save comes down from the cloud in its place.
  Player::DeleteGameSave(false);
  CloudSave_StoreLogin::SetString("CloudSave_email", email);
  CloudSave_StoreLogin::SetString("CloudSave_password", password);
  CloudSave_StoreLogin::Save();
  Log::Info("#StartApplication login {}", email);
}

}  // namespace

void StartApplication::OnCreated() {
  Platform::ChooseFlavour();
  Platform::CheckDevMode();
  SetActive(console, Platform::dev_mode);
  DisplayChoice::ApplyStored();
  MultiplayerConfig::StartupIninitialize();
  KeyboardShortcuts::Init();
}

Task StartApplication::OpenFirstScene() {
  co_await NextFrame();
  FPSSetup::Init();
  // The wait is 2.5 seconds when the menu will show a banner, and otherwise just ten frames.
  const Pause wait = MenuShowsBanner() ? Seconds(kBannerLoadSeconds) : Frames(kSettleFrames);
  co_await wait;
  ApplyCommandLine(App::Arguments());
  // Not through LoadingLevel: the game must not open with an ad.
  Scene::Load(CloudSave_Game::IsCloudEnabled() ? CloudSave_Config::cloudSaveSceneName : LoadingLevel::levelMainMenu);
}

void StartApplication::ApplyCommandLine(const std::vector<std::string>& arguments) {
  for (size_t i = 0; i < arguments.size(); ++i) {
    // Counts the arguments after this one, so that an option never reads past the end: of three
    // arguments, the first has two following. An option with too few values is passed over.
    const size_t following = arguments.size() - i - 1;
    if (Str::EqualsIgnoreCase(arguments[i], "-res") && following >= 1) {
      ApplyResolution(arguments[i + 1]);
      i += 1;
    } else if (Str::EqualsIgnoreCase(arguments[i], "-login") && following >= 2) {
      ApplyLogin(arguments[i + 1], arguments[i + 2]);
      // Steps over the values just used, so that a password spelled "-res" is not taken for an
      // option.
      i += 2;
    }
  }
}
