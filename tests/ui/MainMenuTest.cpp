/*
 * Checks the main menu's version text, its ways out and its update notice, then the placing of
 * language buttons and the choice of window size. The menu tests load the real menu scene and send
 * its objects the messages a player would cause, while the others call the functions directly with
 * tables of input and expected output. Platform flavour, configuration and resolution are global,
 * so a test sets them before the step that reads them.
 */
#include "ui/menu/MainMenu.h"

#include "engine/render/Text.h"
#include "engine/render/gl/Window.h"
#include "engine/services/Device.h"
#include "frame/config/GameConfig.h"
#include "frame/platform/Platform.h"
#include "support/EngineTest.h"
#include "ui/menu/LanguageLayout.h"
#include "ui/settings/DisplayChoice.h"

namespace {

class MainMenuTest : public EngineTest {
protected:
  // Three frames pass between loading and the lookup, so the returned menu has had time to start.
  // The reference belongs to the scene and lasts no longer than it.
  MainMenu& OpenMenu() {
    Scene::Load("mainmenu");
    RunFrames(3);
    return *Scene::FindComponent<MainMenu>();
  }
};

TEST_F(MainMenuTest, VersionLinesFollowTheDevice) {
  // An untagged line stays on both devices, while the kbd and android lines take turns. The tag
  // itself is cut off, and the carriage return goes too.
  const std::string info = "all\r\n<kbd>keys\n<android>tilt\n<net>online";
  EXPECT_EQ(MainMenu::FilterVersionInfo(info), "all\nkeys\nonline");
  Platform::SetFlavour("android");
  EXPECT_EQ(MainMenu::FilterVersionInfo(info), "all\ntilt\nonline");
}

TEST_F(MainMenuTest, OnlyTheFirstWayOutIsTaken) {
  AddContent("scenes/sea.xml", "<Scene/>");
  MainMenu& menu = OpenMenu();
  menu.object->Send("OnExit");
  // The exit is already under way and wins, though a sea scene is there to be loaded. Quitting
  // comes between 0.9 and 1.1 seconds after the first message.
  menu.object->Send("OnStartGame");
  RunSeconds(0.9f);
  EXPECT_EQ(Scene::Name(), "mainmenu");
  EXPECT_FALSE(App::IsQuitting());
  EXPECT_TRUE(RunUntil(App::IsQuitting, 0.2f));
}

TEST_F(MainMenuTest, TheUpdateNoticeLeadsToTheStore) {
  std::string opened;
  // Catches the address in place of opening it, so that it can be compared with the configured
  // link for the flavour set below.
  Device::urlOpener = [&](const std::string& url) { opened = url; };
  Platform::SetFlavour("amazon");
  MainMenu& menu = OpenMenu();
  EXPECT_FALSE(menu.updateAvailableInfo->object->IsActive());

  GameConfig::newerApplicationVersionAvailable = "2.0";
  GameConfig::isDownloadConnectionSucceeded = true;
  RunFrames();
  EXPECT_TRUE(Str::Contains(menu.updateAvailableInfo->text, "2.0"));
  menu.updateAvailableInfo->object->Send("Click");
  EXPECT_EQ(opened, GameConfig::GetConfigValue("UpdatesLink_AmazonAppstore"));
}

TEST(LanguageLayoutTest, TheLastRowIsCentredAndBackComesLast) {
  // Up to 12 languages, the back button stands centred 1.35 below the last row, as in 2 - 1.35 =
  // 0.65. With 13 or 14 it takes the right-hand place in the last row, so that row fills from the
  // left and is not centred.
  const struct {
    int languages;
    Vec2 last, back;
  } cases[] = {{1, {0, 2}, {0, 0.65f}},
               {4, {1.1f, 0.75f}, {0, -0.6f}},
               {5, {0, -0.5f}, {0, -1.85f}},
               {8, {1.1f, -0.5f}, {0, -1.85f}},
               {10, {0, -1.25f}, {0, -2.6f}},
               {12, {2.1f, -1.25f}, {0, -2.6f}},
               {13, {-2.1f, -2.5f}, {2.1f, -2.5f}},
               {14, {0, -2.5f}, {2.1f, -2.5f}}};
  for (const auto& [languages, last, back] : cases) {
    const std::vector<Vec2> positions = LanguageButtonPositions(languages);
    ASSERT_EQ(positions.size(), size_t(languages + 1));
    EXPECT_LT(Distance(positions[languages - 1], last), 1e-4f) << languages;
    EXPECT_LT(Distance(positions[languages], back), 1e-4f) << languages;
  }
}

TEST(ScreenTest, TheFirstWindowSuitsItsDisplay) {
  // A window stays smaller than its display both ways: a width of 1280 gets 1024 by 768 and not
  // 1280 by 720. The smallest display gets its own size less 16 and 48.
  const std::pair<Resolution, Resolution> displays[] = {{{3840, 2160}, {2560, 1440}},
                                                        {{1920, 1040}, {1600, 900}},
                                                        {{1366, 768}, {1280, 720}},
                                                        {{1280, 1024}, {1024, 768}},
                                                        {{1024, 600}, {1008, 552}}};
  for (const auto& [room, window] : displays) EXPECT_EQ(Window::SizeFor(room, false), window) << room.width;
  EXPECT_EQ(Window::SizeFor({3840, 2160}, true), (Resolution{1280, 720}));
}

TEST(DisplayChoiceTest, AnUprightWindowIsKeptWithItsBars) {
  const Resolution upright{1030, 1500}, before = Screen::Room();
  Screen::SetResolution(upright.width, upright.height, false);
  // The picture is lower than the window, which leaves bars. The choice must report the window's
  // size, or applying it again would lose them.
  EXPECT_LT(Screen::Height(), upright.height);
  EXPECT_EQ(DisplayChoice::Current().size, upright);
  // The resolution is global and this test has no fixture, so it restores what it changed.
  Screen::SetResolution(before.width, before.height, false);
}

TEST(DisplayChoiceTest, AWindowAsLargeAsItsMonitorBecomesFullScreen) {
  const Resolution monitor{1920, 1080};
  DisplayChoice small{.size = {1280, 720}};
  small.FitTo(monitor);
  EXPECT_FALSE(small.fullScreen);

  // The first is a window exactly as large as the monitor, the second is full screen but too
  // large; both end at the monitor's own size.
  for (DisplayChoice large :
       {DisplayChoice{.size = monitor}, DisplayChoice{.fullScreen = true, .size = {2560, 1440}}}) {
    large.FitTo(monitor);
    EXPECT_TRUE(large.fullScreen);
    EXPECT_EQ(large.size, monitor);
  }
}

}  // namespace
