// A downloaded configuration. The input's lines come before the built-in ones, and so override them.
#include "frame/config/GameConfig.h"
#include "fuzz/GameTarget.h"
#include "match/MultiplayerGame.h"
#include "net/session/MultiplayerConfig.h"
#include "state/Player.h"
#include "state/fleet/Manifest.h"

namespace {

// Take parses the input into a list of its own and tries the lookups and parsers on it; an input
// that yields no entry is refused. Play hands the same text to the game as a download, then visits
// the menus, the fairness rating and the independent missions with it in force.
class ConfigTarget : public GameTarget {
public:
  ConfigTarget() : GameTarget(Author::ourselves) {}

  bool Take(std::string_view input) override {
    const ConfigList list = GameConfig::ReadConfigValues(input);
    for (const ConfigEntry& entry : list) {
      // The parser and the lookup must agree on every key, even an odd or repeated one.
      Require(!GameConfig::GetConfigValues(list, entry.key).empty(), "a key cannot be found: " + entry.key);
      GameConfig::GetVersionNumber(entry.value);
      GameConfig::GetVersionNumberShort(entry.value);
    }
    for (const LocalizationInfo& language : GameConfig::GetLocalizationsInfo(list)) {
      GameConfig::StripExtFromLanguageFileName(language.fileName);
      GameConfig::GetLanguageVersionFromConfig(list, language.languageCode);
    }
    return !list.empty();
  }

  void Play(std::string_view input) override {
    GameConfig::Initialize();
    GameConfig::TakeDownloadedConfig(fmt::format("GameID = Galleonix\nConfigVersion = 100.0.0.{}\n{}\n{}", ++version,
                                                 input, *Content::TextResource("Localization/GameConfig")));
    Require(GameConfig::GetConfigValue("ConfigVersion").ends_with(std::to_string(version)),
            "a newer configuration was not taken");
    MultiplayerConfig::StartupIninitialize();
    StartCareer();
    LoadScene("mainmenu");
    LoadScene("MultiStart");
    MultiplayerGame::ShutdownNetwork();
    Arrive(kTown);
    SendShipsAway();
    Player::UpdateFairnessRatingOnStartMultiplayerGame();
    Player::UpdateFairnessRatingOnEndMultiplayerGame(true);
    Player::StepMultiplayerFairnessRating();
    EmptyScene();
  }

private:
  // Needs a manifest in kTown, since at(0) throws on an empty list: start the career and arrive
  // there first.
  static void SendShipsAway() {
    const ManifestPtr ketch = Player::GetShipsManifestsInArea(kTown).at(0);
    for (const eIndependentMissionType type : EnumValues<eIndependentMissionType>()) {
      Player::GetIndependentMissionEarningsWeekly(*ketch, type);
      Player::GetIndependentMissionEarningsDays(type);
      Player::GetIndependentMissionReturnDays(type);
    }
    // Without a ship object none is sent, but the days pass and the step runs all the same.
    if (ketch->ship) Player::SendShipToIndependentMission(ketch->ship, EnumValues<eIndependentMissionType>().back());
    Player::day += 100;
    Player::StepShipsOnIndependentMissions();
  }

  int version = 0;
};

const bool kRegistered = FuzzTarget::Add<ConfigTarget>("config");

}  // namespace
