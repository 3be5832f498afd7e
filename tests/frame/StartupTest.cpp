/*
 * Follows the game from its command line to a running scene: options, scene loads with a callback,
 * links and buttons, platform flavours and the developer console. Much of what is tested is static
 * state, such as the flavour or the console's lines, so a test sets what it needs before it acts.
 * Scene loads take several frames, and are therefore followed with RunUntil, RunFrames or
 * RunSeconds.
 */
#include <fstream>

#include "engine/render/Screen.h"
#include "engine/render/Text.h"
#include "engine/services/Device.h"
#include "engine/services/Prefs.h"
#include "engine/services/Settings.h"
#include "frame/dev/DevConsole.h"
#include "frame/platform/Platform.h"
#include "frame/startup/LoadingLevel.h"
#include "frame/startup/StartApplication.h"
#include "support/EngineTest.h"

namespace {

using StartupTest = EngineTest;

TEST_F(StartupTest, ResolutionOptionTakesThreeNumbersOrNothing) {
  // The option's name is accepted in capitals. This size must survive all the attempts below.
  StartApplication::ApplyCommandLine({"game", "-RES", "1024x768x0"});
  // In turn: a missing third number, capital separators, a word for a number, and an empty size.
  // The trailing -res has no value at all.
  for (const char* ignored : {"800x600", "800X600X0", "800xtallx0", "0x0x0"}) {
    StartApplication::ApplyCommandLine({"game", "-res", ignored, "-res"});
  }
  // The second -res is taken as the value of the first, which leaves 800x600x0 without an option.
  StartApplication::ApplyCommandLine({"game", "-res", "-res", "800x600x0"});
  EXPECT_EQ(Screen::Size(), Vec2(1024, 768));
}

TEST_F(StartupTest, OnlyACompleteLoginOptionDeletesTheSave) {
  Prefs::SetString("SaveGame", "a career");
  // Without a password the option is incomplete, and the career has to stay.
  StartApplication::ApplyCommandLine({"game", "-login", "anne@sea.test"});
  EXPECT_TRUE(Prefs::HasKey("SaveGame"));
  StartApplication::ApplyCommandLine({"game", "-login", "anne@sea.test", "secret"});
  EXPECT_EQ(Prefs::GetString("SaveGame"), "");
  EXPECT_FALSE(WasLogged("secret"));
}

TEST_F(StartupTest, TheCallbackOfALoadRunsOnce) {
  AddContent("scenes/cove.xml", "<Scene/>");
  int calls = 0;
  // With true, the load goes by way of the "loading" scene, and the callback waits until the cove
  // is there.
  LoadingLevel::LoadLevel("cove", true, [&] { ++calls; });
  ASSERT_TRUE(RunUntil([] { return Scene::Name() == "loading"; }));
  EXPECT_EQ(calls, 0);
  ASSERT_TRUE(RunUntil([] { return Scene::Name() == "cove"; }));
  EXPECT_EQ(calls, 1);

  LoadingLevel::LoadLevel("cove", false, [&] { ++calls; });
  // With false, the callback has already run when LoadLevel returns. Later frames must not run it
  // again.
  EXPECT_EQ(calls, 2);
  RunFrames(3);
  EXPECT_EQ(calls, 2);
}

TEST_F(StartupTest, AFadingButtonLoadsEvenInAPause) {
  AddContent("scenes/cove.xml", "<Scene/>");
  Object* button = Build(R"(<Object><MUI_click_LoadScene_Progress_Fade sceneName="cove"/></Object>)");
  // With game time standing still, the fade of about one second has to run on real time, or the
  // scene would never load.
  Time::SetScale(0);
  button->Send("Click");
  RunSeconds(0.9f);
  EXPECT_NE(Scene::Name(), "cove");
  RunSeconds(0.2f);
  EXPECT_EQ(Scene::Name(), "cove");
}

TEST_F(StartupTest, LinksOpenOnlyWebAndOwnStoreAddresses) {
  std::vector<std::string> opened;
  // Records the addresses instead of handing them to the system.
  Device::urlOpener = [&](const std::string& url) { opened.push_back(url); };
  Object* link = Build("<Object><MUI_click_OpenUrl/></Object>");
  for (const char* flavour : {"desktop", "android", "steam-linux"}) {
    Platform::SetFlavour(flavour);
    for (const char* url : {"file:///etc/passwd", "; reboot", "market://game", "https://localhost/"}) {
      link->Send("SetUrl", url);
      link->Send("Click");
    }
  }
  // Of twelve clicks, three reach the opener: the web address on desktop, then the store and web
  // addresses on android. On steam-linux nothing comes through here.
  EXPECT_EQ(opened, (std::vector<std::string>{"https://localhost/", "market://game", "https://localhost/"}));
}

TEST_F(StartupTest, FlavoursSetTheirFlagsAndAskTheDevice) {
  // The object stays active only if neither of the two excluded platforms applies.
  const auto phonesSee = [this] {
    return Build(R"(<Object><PlatformCondition showIfLinuxSteam="false" showIfGoogle_ChromeOS="false"/></Object>)")
        ->IsActive();
  };
  Platform::ChooseFlavour();
  EXPECT_TRUE(Platform::noAds && Platform::inappsForGold && Platform::keyboardAvailable());
  EXPECT_FALSE(phonesSee());

  Platform::SetFlavour("android");
  EXPECT_TRUE(Platform::mobile && Platform::google);
  // Flags that the earlier flavour had switched on, such as inappsForGold, must be cleared again.
  EXPECT_FALSE(Platform::noRewardAds || Platform::inappsForGold || Platform::linuxStandalone ||
               Platform::keyboardAvailable());
  EXPECT_TRUE(phonesSee());

  // The flags are worked out when the flavour is set, so it has to be set once more after this
  // change.
  Settings::Set("device_features", "org.chromium.arc");
  Platform::SetFlavour("android");
  EXPECT_TRUE(Platform::keyboardAvailable());
  EXPECT_FALSE(phonesSee());
  EXPECT_FALSE(Platform::SetFlavour("abacus"));
}

TEST_F(StartupTest, PlayersSeeNoConsole) {
  Scene::Load("start");
  RunFrames(3);
  EXPECT_FALSE(DevConsole::IsLogging());
}

TEST_F(StartupTest, DevelopersSeeTheConsole) {
  // The file's presence is enough, but it must be there before the scene starts.
  std::ofstream(Device::DataFolder() / "dev_mode") << '\n';
  Scene::Load("start");
  RunFrames(3);
  EXPECT_TRUE(DevConsole::IsLogging());
}

TEST_F(StartupTest, TheConsoleKeepsEarlyLinesAndDropsOldOnes) {
  // No console exists yet. The line is kept, and shown by the one built next.
  DevConsole::Log("net: early");
  // The dot makes the object's own Text the output. The prefix matches in any case, and "other" is
  // filtered out.
  Object* console = Build(R"(<Object><DevConsole textUI="." filterLogPrefixes="NET"/><Text size="20"/></Object>)");
  RunFrames();
  DevConsole::Log("other");
  DevConsole::Log("net: late");
  const Text& shown = console->Require<Text>();
  EXPECT_EQ(shown.text, "net: early\nnet: late\n");
  DevConsole::SetLogLine("earlier");
  // The set line replaces the first one, and needs no prefix.
  EXPECT_EQ(shown.text, "earlier\nnet: late\n");

  // Far more text than the screen can hold: older lines must make way, and the long one must be
  // broken to fit the width.
  DevConsole::Log("net:" + Str::Join(std::vector<std::string>(1500, "word"), " "));
  EXPECT_FALSE(Str::Contains(shown.text, "earlier"));
  EXPECT_LE(shown.Measure(shown.text), Screen::Size().x);
}

}  // namespace
