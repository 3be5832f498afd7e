/*
 * Checks how a GameConfig component fetches a newer configuration and language files over HTTP,
 * with a loopback server in place of the real one. The fixture's constructor installs small
 * built-in files and points the server setting at the loopback address. A test then serves its own
 * files, calls Download, and looks at what GameConfig, Prefs and Trl hold afterwards. Files have
 * to be served before Download, because the requests start and end within it. The second fixture
 * adds a French device locale and a French download.
 */
#include <cstdlib>

#include "engine/services/HttpRequest.h"
#include "engine/services/Prefs.h"
#include "engine/services/Settings.h"
#include "frame/config/GameConfig.h"
#include "harness/LoopbackServer.h"
#include "support/EngineTest.h"
#include "ui/text/Trl.h"

namespace {

constexpr const char* kFrench = "loc = locFR.txt 1.0 Français Changer de langue ?\n";

class DownloadTest : public EngineTest {
protected:
  DownloadTest() {
    AddContent("text/Localization/GameConfig.txt",
               "ConfigVersion = 1\nApplicationVersion = 1.0\nkey = old\nloc = locEN.txt 1.0 English Switch?");
    AddContent("text/Localization/locEN.txt", "tAhoy = Ahoy");
    server.Trust();
    Settings::Set("server_url", server.Url(""));
  }

  void Serve(const std::string& file, const std::string& text) { server.Serve("/Galleonix/Android/" + file, text); }

  /// Runs until the configuration and any language that it asks for have arrived.
  void Download() {
    Build("<Object><GameConfig/></Object>");
    FinishRequests();
    // A language file is asked for only once the configuration has been handled, so a single round
    // could return too early.
    FinishRequests();
  }

  void FinishRequests() {
    while (HttpRequest::RunningCount() > 0) RunFrames();
    // The count may reach zero before the waiting code has dealt with the reply. This frame gives
    // it the chance.
    RunFrames();
  }

  LoopbackServer server;
};

TEST_F(DownloadTest, ANewerCopyTakesOverAndIsKept) {
  Serve("GameConfig.txt", "GameID = Galleonix\nConfigVersion = 1.1\nkey = new");
  std::string heard;
  GameConfig::RegisterConfigValuesDownloadedCallback(this, [&] { heard += GameConfig::GetConfigValue("key"); });
  // The first argument identifies the owner, and the removal below must take away this callback
  // alone.
  GameConfig::RegisterConfigValuesDownloadedCallback(&heard, [&] { heard += "unwanted"; });
  GameConfig::UnregisterConfigValuesDownloadedCallback(&heard);
  Download();
  // Exactly one call, made after the new values are in place: a second would give "newnew", an
  // early one "old".
  EXPECT_EQ(heard, "new");
  Prefs::Reload();
  EXPECT_TRUE(Prefs::HasKey("GameConfig"));
}

TEST_F(DownloadTest, AnEqualCopyOnlyAnnouncesItsApplication) {
  // Both configurations have version 1, so the served key is not taken over. The application
  // version is compared on its own: 1.2 against the built-in 1.0.
  Serve("GameConfig.txt", "GameID = Galleonix\nConfigVersion = 1\nApplicationVersion = 1.2\nkey = new");
  Download();
  EXPECT_EQ(GameConfig::GetConfigValue("key"), "old");
  EXPECT_EQ(GameConfig::GetNewerApplicationVersionAvailable(), "1.2");
}

TEST_F(DownloadTest, AnotherGamesCopyIsIgnored) {
  // Version 9 would beat the built-in 1, which leaves the foreign GameID as the reason for the
  // refusal.
  Serve("GameConfig.txt", "GameID = Rowboat\nConfigVersion = 9\nkey = new");
  Download();
  EXPECT_TRUE(TakeError("invalid gameID=Rowboat"));
  EXPECT_EQ(GameConfig::GetConfigValue("key"), "old");
}

TEST_F(DownloadTest, AMissingFileStillProvesTheConnection) {
  Download();
  EXPECT_TRUE(GameConfig::IsCurrentConfigDownloadConnectionSucceeded());
}

TEST_F(DownloadTest, AnErrorThatOnlyMentions404IsAFailure) {
  // The port puts "404" into the address, and so possibly into the error text, although no server
  // has answered with that status.
  Settings::Set("server_url", "https://127.0.0.1:404");
  Download();
  EXPECT_TRUE(GameConfig::IsConfigDownloadAttemptFinished());
  EXPECT_FALSE(GameConfig::IsCurrentConfigDownloadConnectionSucceeded());
}

TEST_F(DownloadTest, ALanguageFileWithoutTextsDoesNotHideTheBuiltInOne) {
  Serve("GameConfig.txt", "GameID = Galleonix\nConfigVersion = 2\nloc = locEN.txt 1.1 English Switch?");
  // A page such as a network's login portal sends in place of the file. It has = signs, yet no
  // texts. As 1.1 is newer than 1.0 it does get fetched, and must then be dropped together with
  // its version.
  Serve("locEN.txt", "<html lang=en>\n<a href=login>Welcome to our network</a>");
  Download();
  EXPECT_TRUE(WasLogged("no texts"));
  EXPECT_EQ(GameConfig::GetLanguageDataVersion("EN"), "1.0");
  EXPECT_EQ(Trl::Get("tAhoy"), "Ahoy");
}

class DeviceLanguageTest : public DownloadTest {
protected:
  DeviceLanguageTest() {
    // The final 1 replaces any value that the tests were started with.
    setenv("LC_ALL", "fr_FR.UTF-8", 1);
    Serve("GameConfig.txt", std::string("GameID = Galleonix\nConfigVersion = 2\n") + kFrench);
    Serve("locFR.txt", "tAhoy = Ohé");
  }
};

TEST_F(DeviceLanguageTest, ANewPlayerIsSwitchedWithoutAQuestion) {
  Download();
  EXPECT_EQ(Trl::Get("tAhoy"), "Ohé");
  EXPECT_FALSE(GameConfig::HaveNewLanguageInfo());
  // The switch follows the device and is not stored as the player's choice. After an explicit
  // change, the next test finds "FR" here.
  EXPECT_NE(Prefs::GetString("Language"), "FR");
  Trl::Test("EN");  // Which leaves no language loaded, as when the game is started again.
  EXPECT_EQ(Trl::Get("tAhoy"), "Ohé");
}

TEST_F(DeviceLanguageTest, AnOldPlayerIsAskedOnce) {
  // With this flag stored, the check of the device's language counts as done, so the game asks
  // instead of switching.
  Prefs::SetInt("locFR_syschecked", 1);
  Download();
  EXPECT_EQ(Trl::Get("tAhoy"), "Ahoy");
  EXPECT_EQ(GameConfig::GetNewLanguageInfoMessage(), "Changer de langue ?");
  // Taking the message above uses it up, so the order of these two lines matters.
  EXPECT_FALSE(GameConfig::HaveNewLanguageInfo());
  EXPECT_TRUE(Prefs::HasKey("locFR_available"));

  GameConfig::instance->OnApplyNewLanguageChange();
  FinishRequests();
  EXPECT_EQ(Trl::Get("tAhoy"), "Ohé");
  EXPECT_EQ(Prefs::GetString("Language"), "FR");
}

}  // namespace
