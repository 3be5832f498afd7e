/*
 * Keeps one configuration for the whole run in static fields and answers lookups from it.
 * Initialize reads the built-in list and any stored download, and the one with the higher
 * ConfigVersion becomes configValues. The lookups call Initialize themselves, so they work before
 * the component is created. The component then downloads the server's copy once;
 * TakeDownloadedConfig stores and adopts it if it is newer, listeners are told, and the check of
 * the device's language follows.
 */
#include "frame/config/GameConfig.h"

#include "cloud/account/CloudSave_Config.h"
#include "cloud/save/CloudSave_Game.h"
#include "engine/services/HttpRequest.h"
#include "engine/services/Prefs.h"
#include "frame/config/DownloadedText.h"
#include "frame/platform/Platform.h"
#include "frame/server/CloudSave_Utils.h"
#include "ui/text/Trl.h"

COMPONENT(GameConfig, FIELDS(serverUrl, serverUrl_iOS, serverUrl_OSX, serverUrl_WindowsStore, serverUrl_Steam));

namespace {

constexpr int kHttpNotFound = 404;

// A list without a ConfigVersion counts as version 0, so an empty one never replaces another.
int ConfigVersionOf(const ConfigList& list) {
  return GameConfig::GetVersionNumber(GameConfig::GetConfigValue(list, GameConfig::keyConfigVersion));
}

void DefaultToServerFolder(std::string& url, std::string_view folder) {
  if (url.empty()) url = fmt::format("{}/{}/{}", CloudSave_Config::ServerUrl(), CloudSave_Game::gameID, folder);
}

}  // namespace

void GameConfig::OnCreated() {
  // A second object leaves before it can take over the instance or start another download.
  if (instance) {
    Log::Error("GameConfig - duplicated object");
    object->Destroy();
    return;
  }
  instance = this;
  object->KeepAcrossScenes();
  // The addresses must be filled before DownloadConfig starts, because it builds its request from
  // GetServerUrl.
  DefaultToServerFolder(serverUrl, "Android");
  DefaultToServerFolder(serverUrl_iOS, "iOS");
  DefaultToServerFolder(serverUrl_OSX, "OSX");
  DefaultToServerFolder(serverUrl_WindowsStore, "WindowsStore");
  DefaultToServerFolder(serverUrl_Steam, "Steam");
  Initialize();
  StartTask(DownloadConfig());
}

std::string GameConfig::GetServerUrl() const {
  // The order matters when several flags hold: Steam, for example, comes before the macOS folder.
  if (Platform::iOS) return serverUrl_iOS;
  if (Platform::steam) return serverUrl_Steam;
  if (Platform::macOsStandalone) return serverUrl_OSX;
  if (Platform::winStore) return serverUrl_WindowsStore;
  return serverUrl;
}

void GameConfig::Initialize() {
  if (isInitialized) return;
  // Set before the work is done, because GetConfigValueAsBool at the end of this method calls
  // Initialize again and would otherwise recurse without end.
  isInitialized = true;
  // Whoever asks first, the developer's lines must be known before any list is parsed.
  Platform::CheckDevMode();
  Trl::UpdateChangedSystemLanguageID();

  const auto builtIn = Content::TextResource(languageLocalizationDir + "/" + configFile);
  resourcesConfigValues = builtIn ? ReadConfigValues(*builtIn) : ConfigList();
  applicationVersion = GetConfigValue(resourcesConfigValues, keyApplicationVersion);

  ConfigList stored = Prefs::HasKey(configFile) ? ReadConfigValues(Prefs::GetString(configFile)) : ConfigList();
  // On equal versions the built-in copy wins. If the built-in list has 1.3 and the stored one 1.2,
  // the stored configuration is dropped too.
  if (ConfigVersionOf(resourcesConfigValues) < ConfigVersionOf(stored)) {
    configValues = std::move(stored);
  } else {
    configValues = resourcesConfigValues;
    DeleteOldDownloads();
  }
  isMultiplayerEnabled = GetConfigValueAsBool("MultiplayerEnabled");
}

void GameConfig::DeleteOldDownloads() {
  if (Prefs::HasKey(configFile)) {
    Prefs::DeleteKey(configFile);
    Log::Info("GameConfig: GameConfig: Deleted old downloaded GameConfig");
  }
  // Stored packs go along with the stored configuration. GetLanguageData prefers a stored pack, so
  // an old one would hide the built-in text.
  for (const LocalizationInfo& language : GetLocalizationsInfo(resourcesConfigValues)) {
    const std::string key = StripExtFromLanguageFileName(language.fileName);
    if (!Prefs::HasKey(key) && !Prefs::HasKey(key + "_ver")) continue;
    Prefs::DeleteKey(key);
    Prefs::DeleteKey(key + "_ver");
    Log::Info("GameConfig: Deleted old downloaded localization {}", key);
  }
}

// A key with an empty value counts as present, which a comparison of GetConfigValue with "" could
// not show.
bool GameConfig::HaveConfigValue(std::string_view key) { return !GetConfigValues(key).empty(); }

std::string GameConfig::GetConfigValue(std::string_view key) {
  Initialize();
  return GetConfigValue(configValues, key);
}

int GameConfig::GetConfigValueAsInt(std::string_view key) {
  const std::string value = GetConfigValue(key);
  // A missing or empty value is a normal case and gives 0 silently. Only text that is no number is
  // logged.
  if (value.empty()) return 0;
  if (const auto number = Str::ParseInt(value)) return *number;
  Log::Error("GetConfigValueAsInt({}) - value is not int: {}", key, value);
  return 0;
}

bool GameConfig::GetConfigValueAsBool(std::string_view key) { return GetConfigValueAsInt(key) != 0; }

// Decimals need a point, since commas are removed before parsing: "1,250.5" reads as 1250.5, but
// "0,5" as 5.
float GameConfig::GetConfigValueAsFloat(std::string_view key) {
  const std::string value = GetConfigValue(key);
  if (value.empty()) return 0;
  // A comma separates thousands here, whatever the device's language.
  if (const auto number = Str::ParseFloat(Str::Replace(value, ",", ""))) return *number;
  Log::Error("GetConfigValueAsFloat({}) - value is not float: {}", key, value);
  return 0;
}

std::vector<std::string> GameConfig::GetConfigValues(std::string_view key) {
  Initialize();
  return GetConfigValues(configValues, key);
}

TwoStringArrays GameConfig::GetConfigKeysAndValuesStartingWith(std::string_view prefix) {
  Initialize();
  return GetConfigKeysAndValuesStartingWith(configValues, prefix);
}

std::string GameConfig::GetApplicationVersion() {
  Initialize();
  return applicationVersion;
}

std::string GameConfig::GetNewerApplicationVersionAvailable() { return newerApplicationVersionAvailable; }

bool GameConfig::IsMultiplayerEnabled() {
  Initialize();
  return isMultiplayerEnabled;
}

void GameConfig::RegisterConfigValuesDownloadedCallback(const void* owner, std::function<void()> callback) {
  // The owner serves only as an identity to compare, and unregistering removes all its callbacks.
  // It must unregister before anything its callback uses goes away. A callback registered after
  // the download is not called for it.
  configUpdatedEvents.push_back({owner, std::move(callback)});
}

void GameConfig::UnregisterConfigValuesDownloadedCallback(const void* owner) {
  std::erase_if(configUpdatedEvents, [owner](const Listener& listener) { return listener.owner == owner; });
}

Task GameConfig::DownloadConfig() {
  const std::string address = CloudSave_Utils::GetUrlWithSecureProtocol(GetServerUrl() + "/" + configFile + ".txt");
  Log::Info("GameConfig: Downloading GameConfig from: {}", address);
  const HttpRequest request = HttpRequest::Get(address);
  while (!request.IsDone()) co_await NextFrame();
  FinishDownload(request);
  // This runs after a failed download too, and comes second so that it sees the language list of a
  // newly adopted configuration.
  CheckDeviceLanguage();
}

void GameConfig::FinishDownload(const HttpRequest& request) {
  // A 404 means that the server answered, so it counts as a working connection although there is
  // nothing to take.
  const bool noFile = request.Status() == kHttpNotFound;
  if (request.Succeeded()) {
    Log::Info("GameConfig: Download GameConfig succeeded.");
    TakeDownloadedConfig(request.Body());
  } else if (noFile) {
    Log::Info("GameConfig: Download GameConfig connection succeeded but there is no file on server.");
  } else {
    Log::Info("GameConfig: Download GameConfig failed with error: {}", request.Error());
  }
  isDownloadConnectionSucceeded = request.Succeeded() || noFile;
  isDownloadAttemptFinished = true;

  if (!newConfigValuesDownloaded) return;
  // A listener may unregister while it is called.
  for (const Listener& listener : std::vector(configUpdatedEvents)) {
    // Unregistering changes the list and not this copy, so a listener removed by an earlier one in
    // the same round is still called.
    if (listener.callback) listener.callback();
  }
}

void GameConfig::TakeDownloadedConfig(const std::string& text) {
  // The raw text is checked before parsing, because ReadConfigValues would log an error for each
  // line of a web page that has no equals sign, and would mix in the developer's lines.
  if (!SetsKnownKey(text, [](std::string_view key) { return Str::EqualsIgnoreCase(key, keyGameID); })) return;
  const ConfigList downloaded = ReadConfigValues(text);
  const std::string gameID = GetConfigValue(downloaded, keyGameID);
  if (gameID != CloudSave_Game::gameID) {
    if (!gameID.empty()) Log::Error("GameConfig: !!! invalid gameID={} on server !!!!", gameID);
    return;
  }
  if (ConfigVersionOf(downloaded) > ConfigVersionOf(configValues)) {
    Log::Info("GameConfig: Downloaded newer GameConfig with version={}", GetConfigValue(downloaded, keyConfigVersion));
    // The text is stored as it came, without the developer's lines. On the next start Initialize
    // parses it and compares the versions again.
    Prefs::SetString(configFile, text);
    Prefs::Save();
    configValues = downloaded;
    newConfigValuesDownloaded = true;
  }
  // This stands outside the version check, so a configuration that is not newer can still announce
  // an application. "1.2.10" weighs 1'021'000 and beats "1.2.9" with 1'020'900, where comparing
  // the texts would fail.
  const std::string announced = GetConfigValue(downloaded, keyApplicationVersion);
  if (GetVersionNumber(announced) > GetVersionNumber(applicationVersion)) newerApplicationVersionAvailable = announced;
}
