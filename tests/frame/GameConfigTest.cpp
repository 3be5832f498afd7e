/*
 * Checks how GameConfig turns text into keys, numbers, versions and language entries, and which
 * source wins: the built-in file, a download stored in Prefs, or a developer's own lines. Parsing
 * tests hand text straight to static functions. The others put their sources in place before the
 * first getter runs, since that is when the configuration is loaded and old downloads are dropped.
 */
#include <fstream>

#include "engine/services/Prefs.h"
#include "frame/config/GameConfig.h"
#include "support/EngineTest.h"
#include "ui/keyboard/KeyboardShortcuts.h"

namespace {

using Strings = std::vector<std::string>;

class GameConfigTest : public EngineTest {
protected:
  void UseBuiltIn(std::string_view text) { AddContent("text/Localization/GameConfig.txt", text); }
};

TEST_F(GameConfigTest, ReadsLinesCommentsAndAddresses) {
  // Six entries come out: a twice, b, path, site and sum. The byte order mark, the carriage return
  // and outer spaces go. The note is skipped although it has a =, and stray is reported because it
  // has none.
  const ConfigList list = GameConfig::ReadConfigValues(
      "\uFEFFa=1\r\n \tB\t= two words \n  // note = 1\npath = b/c\nsite = HTTPS://host/x // kept\nsum = x=y\nstray\na "
      "= 2");
  EXPECT_TRUE(TakeError("incorrect line without = : stray"));
  EXPECT_EQ(list.size(), 6u);
  // Keys match whatever their case, and a repeated key gives its values in the order of the lines.
  EXPECT_EQ(GameConfig::GetConfigValues(list, "A"), (Strings{"1", "2"}));
  EXPECT_EQ(GameConfig::GetConfigValue(list, "b"), "two words");
  // Even a single slash ends a value, unless the value is a web address. An address keeps all that
  // follows, as the next check shows.
  EXPECT_EQ(GameConfig::GetConfigValue(list, "path"), "b");
  EXPECT_EQ(GameConfig::GetConfigValue(list, "site"), "HTTPS://host/x // kept");
  EXPECT_EQ(GameConfig::GetConfigValue(list, "sum"), "x=y");
  EXPECT_EQ(GameConfig::GetConfigKeysAndValuesStartingWith(list, "S").array1, (Strings{"site", "sum"}));
}

TEST_F(GameConfigTest, TypedGettersReadNumbersOnly) {
  UseBuiltIn("two = 2\nword = true\nhalf = 0.5\ncomma = 1,5");
  EXPECT_TRUE(GameConfig::GetConfigValueAsBool("two"));
  EXPECT_FALSE(GameConfig::GetConfigValueAsBool("word"));
  EXPECT_TRUE(TakeError("value is not int: true"));
  EXPECT_EQ(GameConfig::GetConfigValueAsFloat("half"), 0.5f);
  // A comma is dropped rather than read as a decimal point, so 1,5 becomes 15.
  EXPECT_EQ(GameConfig::GetConfigValueAsFloat("comma"), 15);
  EXPECT_EQ(GameConfig::GetConfigValueAsInt("missing"), 0);
}

TEST_F(GameConfigTest, VersionsAreWeighedAndBadOnesGiveZero) {
  // Each part weighs a hundred times the next: 1 * 1000000 + 2 * 10000 + 3 * 100 + 4.
  EXPECT_EQ(GameConfig::GetVersionNumber("1.2.3.4"), 1020304);
  // Parts above 99 carry over: 1000000 + 100 * 10000 is 2000000, the same as version 2. Absent
  // parts count as zero.
  EXPECT_EQ(GameConfig::GetVersionNumber("1.100"), GameConfig::GetVersionNumber(" 2 "));
  // Too many parts, a letter, an empty part, and two numbers that are too large: 9999 * 1000000
  // already exceeds a 32-bit integer.
  for (const char* bad : {"1.2.3.4.5", "1.x", "1..2", "9999", "99999999999"}) {
    EXPECT_EQ(GameConfig::GetVersionNumber(bad), 0) << bad;
    EXPECT_TRUE(TakeError(bad));
  }
  EXPECT_EQ(GameConfig::GetVersionNumberShort("1.2.3.4"), 1234);
  // The short form has one decimal digit for each part, so 33 would be 33000. It is capped at the
  // largest 16-bit value.
  EXPECT_EQ(GameConfig::GetVersionNumberShort("33"), 32767);
  EXPECT_TRUE(TakeError("too big"));
}

TEST_F(GameConfigTest, DeveloperLinesOverrideWhoeverAsksFirst) {
  UseBuiltIn("key = 0\nMultiplayerEnabled = 1");
  std::ofstream(DataFolder() + "/dev_mode") << "key = 1\nkey = 2\nMultiplayerEnabled = 0";
  KeyboardShortcuts::Init();
  // Each developer line goes in front of those before it, so the last one written comes first and
  // the built-in value last.
  EXPECT_EQ(GameConfig::GetConfigValues("key"), (Strings{"2", "1", "0"}));
  EXPECT_EQ(KeyboardShortcuts::GetCustomShortcutKeys().size(), 39u);
}

TEST_F(GameConfigTest, ANewerStoredCopyIsUsed) {
  UseBuiltIn("ConfigVersion = 1\nApplicationVersion = 1.0\nkey = built in");
  Prefs::SetString("GameConfig", "ConfigVersion = 1.1\nApplicationVersion = 7\nkey = stored");
  EXPECT_EQ(GameConfig::GetConfigValue("key"), "stored");
  // The application version describes the installed program, so it stays 1.0 even when the newer
  // stored configuration says 7.
  EXPECT_EQ(GameConfig::GetApplicationVersion(), "1.0");
}

TEST_F(GameConfigTest, AnUpdateOfTheGameDropsOldDownloads) {
  UseBuiltIn("ConfigVersion = 2\nkey = built in\nloc = locES.txt 1 Español ¿Sí?");
  // The versions are equal, so the stored copy is not newer and has to go, along with the
  // downloaded language.
  Prefs::SetString("GameConfig", "ConfigVersion = 2\nkey = stored");
  Prefs::SetString("locES", "tOld = viejo");
  // This first query does the clean-up, so it must come before the checks of Prefs.
  EXPECT_EQ(GameConfig::GetConfigValue("key"), "built in");
  EXPECT_FALSE(Prefs::HasKey("GameConfig"));
  EXPECT_FALSE(Prefs::HasKey("locES"));
}

TEST_F(GameConfigTest, MalformedLanguageEntriesAreSkipped) {
  // The first entry has no question, and the second a code of one letter. In the third, the
  // underscore stands for a space and double spaces shrink to one.
  const auto languages = GameConfig::GetLocalizationsInfo(GameConfig::ReadConfigValues(
      "loc = locFR.txt 1 Français\nloc = locF.txt 1 A B\nloc = locPT.txt  1.2 Do_Brasil Mudar  de idioma?"));
  EXPECT_TRUE(TakeError("not enough params"));
  EXPECT_TRUE(TakeError("invalid file name length"));
  ASSERT_EQ(languages.size(), 1u);
  EXPECT_EQ(languages[0].languageCode, "PT");
  EXPECT_EQ(languages[0].name, "Do Brasil");
  EXPECT_EQ(languages[0].changeLanguageQuestion, "Mudar de idioma?");
}

TEST_F(GameConfigTest, EveryListedLanguageIsBuiltIn) {
  // An empty list would let the loop below pass without checking anything.
  ASSERT_FALSE(GameConfig::GetLocalizationsInfo().empty());
  for (const LocalizationInfo& language : GameConfig::GetLocalizationsInfo()) {
    EXPECT_NE(GameConfig::GetLanguageData(language.languageCode), "") << language.name;
  }
}

}  // namespace
