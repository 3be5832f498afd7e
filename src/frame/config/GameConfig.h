#pragma once

#include "engine/Engine.h"
#include "frame/config/ConfigList.h"

/// The game's tuning and switches: "key = value" lines that everything reads through the typed
/// getters, where a missing key gives "", 0 or false. The developer file overrides a downloaded
/// copy, which overrides the built-in one when its version is higher. The object itself lives for
/// the whole run and fetches the newest copy and the language packs from the game-file server.
class GameConfig : public Component {
public:
  static inline const std::string languageLocalizationDir = "Localization";
  static inline const std::string languageFilePrefix = "loc";
  static inline const std::string languagePlayerProfileKey = "Language";
  static inline const std::string configFile = "GameConfig";
  static inline const std::string keyGameID = "GameID";
  static inline const std::string keyConfigVersion = "ConfigVersion";
  static inline const std::string keyApplicationVersion = "ApplicationVersion";

  static inline Ref<GameConfig> instance;
  static inline std::string newerApplicationVersionAvailable;
  static inline bool newConfigValuesDownloaded = false;
  static inline bool isDownloadAttemptFinished = false;
  static inline bool isDownloadConnectionSucceeded = false;

  /// The folders of the game-file server, one for each store. Empty ones are filled from the
  /// server's address when the object is created.
  std::string serverUrl;
  std::string serverUrl_iOS;
  std::string serverUrl_OSX;
  std::string serverUrl_WindowsStore;
  std::string serverUrl_Steam;

  void OnCreated() override;
  std::string GetServerUrl() const;

  // Values. The first use reads the configuration.
  static void Initialize();
  static bool HaveConfigValue(std::string_view key);
  static std::string GetConfigValue(std::string_view key);
  static int GetConfigValueAsInt(std::string_view key);
  static bool GetConfigValueAsBool(std::string_view key);
  static float GetConfigValueAsFloat(std::string_view key);
  /// Reads a whole number into the field, or leaves it alone when the configuration lacks the key.
  template <class Field>
  static void Override(std::string_view key, Field& field) {
    if (HaveConfigValue(key)) field = Field(GetConfigValueAsInt(key));
  }
  static std::vector<std::string> GetConfigValues(std::string_view key);
  static TwoStringArrays GetConfigKeysAndValuesStartingWith(std::string_view prefix);
  static std::string GetApplicationVersion();
  static std::string GetNewerApplicationVersionAvailable();
  static bool IsMultiplayerEnabled();

  // The download.
  static bool IsConfigDownloadAttemptFinished() { return isDownloadAttemptFinished; }
  static bool IsCurrentConfigDownloadConnectionSucceeded() { return isDownloadConnectionSucceeded; }
  /// Keeps it if it is this game's, and newer than the one in use.
  static void TakeDownloadedConfig(const std::string& text);
  /// `callback` runs after a newer copy has arrived, until its `owner` unregisters.
  static void RegisterConfigValuesDownloadedCallback(const void* owner, std::function<void()> callback);
  static void UnregisterConfigValuesDownloadedCallback(const void* owner);

  // The text format.
  static ConfigList ReadConfigValues(std::string_view text);
  static std::string GetConfigValue(const ConfigList& list, std::string_view key);
  static std::vector<std::string> GetConfigValues(const ConfigList& list, std::string_view key);
  static TwoStringArrays GetConfigKeysAndValuesStartingWith(const ConfigList& list, std::string_view prefix);
  /// "1.2.3.4" as 1020304; 0 for a text that is no version.
  static int GetVersionNumber(std::string_view ver);
  /// "1.2.3.4" as 1234, for packets.
  static int16_t GetVersionNumberShort(std::string_view ver);

  // Language packs.
  static std::vector<LocalizationInfo> GetLocalizationsInfo();
  static std::vector<LocalizationInfo> GetLocalizationsInfo(const ConfigList& list);
  static int FindLanguageInConfig(const std::vector<LocalizationInfo>& infos, std::string_view code);
  static std::string StripExtFromLanguageFileName(const std::string& fileName);
  static bool HaveLanguageData(const std::string& code);
  static std::string GetLanguageData(const std::string& code);
  static std::string GetLanguageDataVersion(const std::string& code);
  static std::string GetLanguageVersionFromConfig(const ConfigList& list, std::string_view code);
  void CheckDownloadNewerLanguage(const std::string& lan, bool setLanguageAfterDownload, bool setLanguageInPrefs);
  void CheckUpdateChangedLanguage(const std::string& lan);

  // The offer to switch to the device's language, which the main menu shows once.
  static bool HaveNewLanguageInfo() { return !newLanguageInfoCode.empty(); }
  static std::string GetNewLanguageInfoMessage();
  void OnApplyNewLanguageChange();

private:
  struct Listener {
    const void* owner;
    std::function<void()> callback;
  };

  static void DeleteOldDownloads();
  Task DownloadConfig();
  static void FinishDownload(const HttpRequest& request);
  void CheckDeviceLanguage();
  Task DownloadLanguageFromServer(std::string locCode, std::string locVer, bool setLanguageAfterDownload,
                                  bool setLanguageInPrefs);

  static inline bool isInitialized = false;
  static inline bool isMultiplayerEnabled = false;
  static inline std::string applicationVersion;
  static inline ConfigList resourcesConfigValues;
  static inline ConfigList configValues;
  static inline std::vector<Listener> configUpdatedEvents;
  static inline std::string newLanguageInfoCode;
  static inline std::string newLanguageInfoVersion;
  static inline std::string newLanguageInfoMessage;
  static inline std::string applyNewLanguageInfoCode;
};
