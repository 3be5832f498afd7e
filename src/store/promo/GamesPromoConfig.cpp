/*
 * Loads a list of other games from a text file and keeps those that have a link to offer. GetGames
 * creates the loader when there is none, Start takes the text from Prefs or downloads it, and
 * ReadConfig turns it into games line by line. An ID line opens a game, later lines fill it, and
 * the next ID or the end of the text closes it. The language and the configuration come through
 * the functions given to Init, so that must be called first.
 */
#include "store/promo/GamesPromoConfig.h"

#include "engine/services/HttpRequest.h"
#include "engine/services/Prefs.h"
#include "frame/config/DownloadedText.h"
#include "frame/config/GameConfig.h"
#include "frame/platform/Platform.h"
#include "frame/server/CloudSave_Utils.h"

COMPONENT(GamesPromoConfig);

namespace {

using GameInfo = GamesPromoConfig::GameInfo;

constexpr std::string_view kKeyPrefix = "GamesPromo_";

/// The file comes from outside, so what is wrong with it is no fault of the game's.
void Complain(const std::string& problem) { Log::Warning("GamesPromo: {}", problem); }

bool NamesAGame(std::string_view key) {
  return Str::EqualsIgnoreCase(key, "ID") || Str::EqualsIgnoreCase(key, "NewGameID");
}

/// The first "/" begins a comment, unless it belongs to a web address.
std::string WithoutComment(const std::string& line) {
  // "Icon=a.png // small" becomes "Icon=a.png". Where the text before the first slash ends in
  // "https:", the whole line is kept, with whatever follows the address.
  const std::string before = line.substr(0, line.find('/'));
  const std::string lower = Str::ToLower(before);
  return Str::Trim(lower.ends_with("ftp:") || lower.ends_with("http:") || lower.ends_with("https:") ? line : before);
}

/// The file uses ISO codes, where the game has a few of its own.
bool IsLanguage(std::string_view code, std::string_view current) {
  static const std::map<std::string_view, std::string_view> aliases{
      {"DE", "GE"}, {"ID", "IN"}, {"UK", "UA"}, {"ZH", "CH"}};
  return Str::EqualsIgnoreCase(code, current) || (aliases.contains(code) && aliases.at(code) == current);
}

// Returns true for a known text in another language too, which is skipped without a complaint.
// English fills only an empty field, so it does not replace a text in the current language,
// whichever comes first.
bool ReadTranslatedKey(GameInfo& game, std::string_view key, const std::string& value, const std::string& language) {
  const std::pair<std::string_view, std::string*> texts[] = {
      {"Title_", &game.title}, {"Info_", &game.info}, {"Descr_", &game.descr}, {"NewLabel_", &game.newLabel}};
  for (const auto& [prefix, field] : texts) {
    if (!Str::EqualsIgnoreCase(key.substr(0, prefix.size()), prefix)) continue;
    const std::string_view code = key.substr(prefix.size());
    if (IsLanguage(code, language) || (Str::EqualsIgnoreCase(code, "EN") && field->empty())) {
      *field = Str::Replace(value, "\\n", "\n");
    }
    return true;
  }
  return false;
}

bool ReadStoreKey(GameInfo& game, std::string_view key, const std::string& value) {
  struct Store {
    const char *idKey, *linkKey;
    bool isThisBuild;
  };
  const Store stores[] = {{"GoogleBundleID", "GoogleLink", Platform::google},
                          {"AmazonAppstoreBundleID", "AmazonAppstoreLink", Platform::amazon},
                          {"UDPHuaweiBundleID", "UDPHuaweiLink", Platform::udp_huawei},
                          {"SteamAppId", "SteamLink", Platform::steam || Platform::winStandalone},
                          {"WinStoreBundleID", "WinStoreLink", Platform::winStore},
                          {"IOSBundleID", "IOSLink", Platform::iOS && !Platform::inappsForGold},
                          {"IOSBundleID", "IOSLinkCH", Platform::iOS && Platform::inappsForGold},
                          {"OSXBundleID", "OSXLink", Platform::macOsStandalone && !Platform::steam}};
  bool known = false;
  // The loop does not stop at a match, since IOSBundleID stands in two rows and only the one for
  // this build may store it. Keys of other stores are known but change nothing.
  for (const Store& store : stores) {
    const bool isId = Str::EqualsIgnoreCase(key, store.idKey);
    if (!isId && !Str::EqualsIgnoreCase(key, store.linkKey)) continue;
    known = true;
    if (store.isThisBuild) (isId ? game.boundleID : game.installLink) = value;
  }
  return known;
}

}  // namespace

std::optional<std::vector<GameInfo>> GamesPromoConfig::games;

void GamesPromoConfig::Init(std::function<std::string()> getCurrentLanguageCodeFunc,
                            std::function<void(bool)> setNewsletterSetting,
                            std::function<std::string(std::string_view)> getConfigValue,
                            std::function<TwoStringArrays(std::string_view)> getConfigKeysAndValuesStartingWith) {
  Trl_GetCurrentLanguageCode = std::move(getCurrentLanguageCodeFunc);
  WWWRequest_SetNewsletterSetting = std::move(setNewsletterSetting);
  GameConfig_GetConfigValue = std::move(getConfigValue);
  GameConfig_GetConfigKeysAndValuesStartingWith = std::move(getConfigKeysAndValuesStartingWith);
}

// Null means that nothing has been read yet, so callers must ask again; an empty list means that
// no game qualified. References to its games do not survive the next ReadConfig.
const std::vector<GameInfo>* GamesPromoConfig::GetGames() {
  if (!instance) instance = Object::Create("GamesPromoConfig")->Add<GamesPromoConfig>();
  return games ? &*games : nullptr;
}

void GamesPromoConfig::Start() {
  if (!GameConfig_GetConfigValue) return Log::Error("GamesPromo: Init not called");
  configPath = GameConfig_GetConfigValue("GamesPromoFile");
  if (configPath.empty()) return Complain("no configPath");
  // A bare file name lies beside the configuration, wherever the server is.
  if (!Str::Contains(configPath, "/")) {
    if (!GameConfig::instance) return;
    configPath = GameConfig::instance->serverUrl + "/" + configPath;
  }
  if (initialized) return;

  // The version is part of the key, so a new GamesPromoVer finds nothing stored and leads to a
  // download.
  const std::string cacheKey = "GamesPromoConfig_" + GameConfig_GetConfigValue("GamesPromoVer");
  if (Prefs::HasKey(cacheKey)) {
    ReadConfig(Prefs::GetString(cacheKey));
    initialized = true;
  } else {
    StartTask(Download(cacheKey));
  }
}

// A failed request also sets initialized, and leaves games as it was. An answer that names no game
// gives a list from the configuration's entries alone and is not stored.
Task GamesPromoConfig::Download(std::string cacheKey) {
  const HttpRequest configRequest = HttpRequest::Get(CloudSave_Utils::GetUrlWithSecureProtocol(configPath));
  co_await configRequest.Done();
  initialized = true;
  if (!configRequest.Succeeded()) co_return Complain("Finished downloading config - error " + configRequest.Error());
  // What is stored is never asked for again, and is written anew with every save.
  if (!SetsKnownKey(configRequest.Body(), NamesAGame)) co_return ReadConfig("");
  ReadConfig(configRequest.Body());
  Prefs::SetString(cacheKey, configRequest.Body());
}

void GamesPromoConfig::ReadConfig(std::string data) {
  newGameID.clear();
  games.emplace();
  // A byte order mark must go before the entries are put in front, or it would end up inside the
  // text and stick to the file's first key.
  data = std::string(WithoutByteOrderMark(data));
  lastRead = data;
  std::optional<GameInfo> game;
  for (int number = 1; const std::string& line : Str::Split(ConfigurationLines() + data, '\n')) {
    ReadLine(WithoutComment(line), number++, game);
  }
  CloseGame(game);
}

// Texts are chosen by language as the lines are read, so a new language needs another reading;
// this one uses the text in memory and no network.
void GamesPromoConfig::ReadAgain() {
  if (games) ReadConfig(lastRead);
}

/// Entries of the game's configuration act as lines at the top of the file.
std::string GamesPromoConfig::ConfigurationLines() {
  const auto [keys, values] = GameConfig_GetConfigKeysAndValuesStartingWith(kKeyPrefix);
  std::string lines;
  for (size_t i = 0; i < keys.size(); ++i)
    lines += fmt::format("\n{}={}", keys[i].substr(kKeyPrefix.size()), values[i]);
  return lines + "\n";
}

// Keys above the first ID are checked against a throwaway game and their values dropped. The split
// is at the first "=", so a value may contain others.
void GamesPromoConfig::ReadLine(const std::string& line, int number, std::optional<GameInfo>& game) {
  if (line.empty()) return;
  const size_t equals = line.find('=');
  if (equals == line.npos) return Complain(fmt::format("Incorrect config line num {} without = : {}", number, line));
  const std::string key = Str::Trim(line.substr(0, equals)), value = Str::Trim(line.substr(equals + 1));

  if (Str::EqualsIgnoreCase(key, "NewGameID")) {
    // The first one counts, so an entry of the configuration outranks the file. It must stand
    // above the games, whose isNew is settled at their ID line.
    if (newGameID.empty()) newGameID = value;
  } else if (Str::EqualsIgnoreCase(key, "ID")) {
    CloseGame(game);
    game = GameInfo{.isNew = Str::EqualsIgnoreCase(value, newGameID), .ID = value};
  } else if (GameInfo nobody; !ReadGameKey(game ? *game : nobody, key, value)) {
    Complain("Unknown config key " + line);
  }
}

bool GamesPromoConfig::ReadGameKey(GameInfo& game, std::string_view key, const std::string& value) {
  const auto is = [&](std::string_view name) { return Str::EqualsIgnoreCase(key, name); };
  const std::string folder = configPath.substr(0, configPath.rfind('/') + 1);
  if (is("Title")) {
    game.title = value;
  } else if (is("Icon")) {
    game.iconFile = folder + value;
  } else if (is("Screen")) {
    game.screensFiles.push_back(folder + value);
  } else if (is("OpenLink")) {
    game.openLink = value;
  } else {
    return is("Logo") || ReadTranslatedKey(game, key, value, Trl_GetCurrentLanguageCode()) ||
           ReadStoreKey(game, key, value);
  }
  return true;
}

// Drops a game with no link for this build, and the running game itself. An openLink of "null"
// passes the first test and is cleared afterwards; that order lets a game be listed without a
// link.
void GamesPromoConfig::CloseGame(std::optional<GameInfo>& game) {
  if (!game || (game->installLink.empty() && game->openLink.empty())) return;
  if (Str::EqualsIgnoreCase(game->ID, GameConfig_GetConfigValue("GameID"))) return;
  // The way to list a game that has no link yet.
  if (game->openLink == "null") game->openLink.clear();
  games->push_back(std::move(*game));
}
