/*
 * Presses the tester tools' buttons in the running game and reads the effect from shared state
 * such as Time, Trl, Screen and Scene. OpenTools turns dev_mode on before it opens the menu, since
 * the menu has no button for the tools without it. The last three tests share the fixture but
 * leave the tools closed: they check a message box, the news calendar, camera points and a
 * steering wheel's crew.
 */
#include "SeaTest.h"
#include "engine/render/Screen.h"
#include "engine/services/Settings.h"
#include "frame/platform/Platform.h"
#include "harness/LoopbackServer.h"
#include "missions/info/Window_News.h"
#include "ships/crew/CrewManager.h"
#include "ui/layout/MUI_setup_Scaler.h"
#include "ui/text/Trl.h"
#include "ui/widgets/MUI_Fade.h"

namespace {

class TesterTools : public SeaTest {
protected:
  void OpenMenu() {
    PutToSea();
    RunUntil([] { return !MUI_Fade::IsFading(); });
    Part("Menu").SetActive(true);
    RunFrames(3);
  }
  void OpenTools() {
    Platform::dev_mode = true;
    OpenMenu();
    Click("TesterToolsButton");
    RunFrames(3);
  }
};

TEST_F(TesterTools, PlayersAreNotOfferedThem) {
  OpenMenu();
  EXPECT_FALSE(Part("Menu").Find("TesterToolsButton"));
}

TEST_F(TesterTools, TheyFreezeTheGameStepTheLanguageAndLeave) {
  OpenTools();
  Click("Freeze");
  EXPECT_EQ(Time::Scale(), 0);
  Click("Thaw");
  EXPECT_EQ(Time::Scale(), 1);

  Click("NextLanguage");
  EXPECT_EQ(Trl::GetLanguage(), "ES");
  Click("NextLanguage");
  EXPECT_EQ(Trl::GetLanguage(), "EN");

  const std::string plainSails = Flagship().manifest->GetSaveString();
  Click("RandomEmblems");
  EXPECT_NE(Flagship().manifest->GetSaveString(), plainSails);

  // Time stands still while leaving, so a delay counted in game time would never end. The scene
  // must change between 0.9 and 1.2 seconds after the click.
  Click("Freeze");
  Click("ToMainMenu");
  RunSeconds(0.9f);
  EXPECT_EQ(Scene::Name(), "sea");
  EXPECT_TRUE(RunUntil([] { return Scene::Name() == "mainmenu"; }, 0.3f));
}

TEST_F(TesterTools, ASeriesVisitsEverySizeAndPutsAllBack) {
  OpenTools();
  const Vec2 ownSize = Screen::Size();
  Click("PictureSeries");
  for (int index = 0; index < std::ssize(MUI_setup_Scaler::testResolutions); ++index) {
    ASSERT_TRUE(RunUntil([=] { return MUI_setup_Scaler::currTestResolutionsIndex == index; }));
    // The window is smaller than the listed size by the downscale factor, so its width is
    // multiplied back before comparing.
    EXPECT_EQ(Screen::Width() * MUI_setup_Scaler::testResolutionDownscale,
              MUI_setup_Scaler::testResolutions[index].width);
    EXPECT_EQ(Time::Scale(), 0);
  }
  // A negative index means that no series is running.
  ASSERT_TRUE(RunUntil([] { return MUI_setup_Scaler::currTestResolutionsIndex < 0; }));
  RunFrames(5);
  EXPECT_EQ(Screen::Size(), ownSize);
  EXPECT_EQ(Time::Scale(), 1);
  EXPECT_EQ(Trl::GetLanguage(), "EN");
}

TEST_F(TesterTools, TheConnectionTestLogsThePageAndQuitQuits) {
  LoopbackServer server;
  server.Trust();
  server.Serve("/ping", "all is well");
  // The address must be set before the click, so that the test fetches the page from the local
  // server.
  Settings::Set("connection_test_url", server.Url("/ping"));
  OpenTools();
  Click("ConnectionTest");
  EXPECT_TRUE(RunUntil([this] { return WasLogged("all is well"); }, 600));
  Click("QuitAtOnce");
  EXPECT_TRUE(App::IsQuitting());
}

TEST_F(TesterTools, TheCoastViewHasAWayBack) {
  OpenTools();
  Click("Coasts");
  RunFrames(3);
  ASSERT_EQ(Scene::Name(), "Shoreline");
  Scene::Find("Back")->Send("Click");
  RunFrames(3);
  EXPECT_EQ(Scene::Name(), "mainmenu");
}

TEST_F(TesterTools, AWelcomeBoxOpensLateAndOnlyForBeginners) {
  PutToSea();
  Build(R"(<Object><ShowMessaageBox text="tOK" maxLevel="0"/></Object>)");
  RunSeconds(1.5f);
  Build(R"(<Object><ShowMessaageBox text="tOK"/></Object>)");
  // The first box is now 2.3 seconds old and would be showing if its maxLevel of 0 let it. The
  // second is 0.8 seconds old and still waiting; it must open before it is 1.3 seconds old.
  RunSeconds(0.8f);
  EXPECT_FALSE(Shows("MessageBox"));
  RunSeconds(0.5f);
  EXPECT_TRUE(Shows("MessageBox"));
}

TEST_F(TesterTools, TheNewsCalendarStopsAtTheFirstDay) {
  PutToSea();
  Window_News& news = Part("Newspaper").Require<Window_News>();
  Player::day = 5;
  news.AddDay(30);
  EXPECT_EQ(Player::day, 35);
  // 35 - 100 would be -65, which is held at 0.
  news.AddDay(-100);
  EXPECT_EQ(Player::day, 0);
}

TEST_F(TesterTools, CameraPointsWrapRoundAndAWheelsStandGetsOneCrew) {
  PutToSea();
  CameraMovement& camera = *Scene::FindComponent<CameraMovement>();
  // The index runs from 0 to 2, so a step back from 0 gives 2 and a step on gives 0 again. One
  // object can serve for all three points because only the index is checked.
  camera.point.assign(3, Flagship().object);
  camera.index = 0;
  camera.NextCamera(-1);
  EXPECT_EQ(camera.index, 2);
  camera.NextCamera(1);
  EXPECT_EQ(camera.index, 0);

  Object* stand = Build("<Object><AddSteerWheel/><Object><SteerWheel/></Object></Object>");
  stand->Send("Work2");
  EXPECT_TRUE(stand->Get<CrewManager>());
  // The second message finds the crew of the first in place and adds 0 men.
  stand->Send("Work2");
  EXPECT_TRUE(WasLogged("added CrewMan: 0"));
}

}  // namespace
