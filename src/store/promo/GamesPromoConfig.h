#pragma once

#include "engine/Engine.h"
#include "frame/config/ConfigList.h"

/// The list of the maker's other games. It comes from a "key = value" file on the server, which is downloaded once
/// for each version.
class GamesPromoConfig : public Component {
public:
  /// Texts are in the player's language, and the store is this build's.
  struct GameInfo {
    bool isNew = false;
    std::string ID;
    std::string title, info, descr, newLabel;
    std::string iconFile;
    std::vector<std::string> screensFiles;
    std::string boundleID, installLink;
    std::string openLink;  ///< A web page.
  };

  /// Built-in icons, which spare their download.
  static inline const std::string resourcesFolder = "GamesPromo";
  static inline std::function<void(bool)> WWWRequest_SetNewsletterSetting;

  static void Init(std::function<std::string()> getCurrentLanguageCodeFunc,
                   std::function<void(bool)> setNewsletterSetting,
                   std::function<std::string(std::string_view)> getConfigValue,
                   std::function<TwoStringArrays(std::string_view)> getConfigKeysAndValuesStartingWith);

  /// Null until the file has been read; asking starts its download.
  static const std::vector<GameInfo>* GetGames();
  static const std::string& GetNewGameID() { return newGameID; }
  static void ReadConfig(std::string data);
  /// For the texts of another language.
  static void ReadAgain();

private:
  void Start() override;
  static Task Download(std::string cacheKey);
  static std::string ConfigurationLines();
  static void ReadLine(const std::string& line, int number, std::optional<GameInfo>& game);
  static bool ReadGameKey(GameInfo& game, std::string_view key, const std::string& value);
  static void CloseGame(std::optional<GameInfo>& game);

  static inline std::function<std::string()> Trl_GetCurrentLanguageCode;
  static inline std::function<std::string(std::string_view)> GameConfig_GetConfigValue;
  static inline std::function<TwoStringArrays(std::string_view)> GameConfig_GetConfigKeysAndValuesStartingWith;

  static inline Ref<GamesPromoConfig> instance;
  static inline std::string configPath;
  static inline bool initialized = false;
  static std::optional<std::vector<GameInfo>> games;
  static inline std::string newGameID;
  static inline std::string lastRead;
};
