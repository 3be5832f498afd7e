/*
 * Checks the speed of game time, which the HUD's buttons, pause windows, fades and the window's
 * focus all act upon. Tests build the buttons or bare pause windows, send keys or focus changes,
 * and read Time::Scale afterwards. The rule behind most of them is that a pause remembers the
 * speed it interrupted, and returns to it once nothing holds the game any more.
 */
#include "engine/input/Input.h"
#include "engine/scene/Hooks.h"
#include "engine/services/Settings.h"
#include "frame/platform/Platform.h"
#include "match/MultiplayerGame.h"
#include "state/CareerTest.h"
#include "state/Player.h"
#include "ui/widgets/MUI_Fade.h"
#include "world/openworld/OpenWorld.h"

namespace {

class TimeManagerTest : public CareerTest {
protected:
  // Buttons vanish in a port, so the tests start at a place between ports.
  TimeManagerTest() { Player::area = kSpotBetween; }

  Ref<Object> BuildButtons() {
    const Ref<Object> buttons = Build(R"(<Use template="hud/TimeButtons"/>)");
    // By now the buttons have either started or removed themselves, in which case the returned Ref
    // is empty.
    RunFrames(2);
    return buttons;
  }

  float SpeedAfter(Key key) {
    Input::PostKey(key, true);
    Input::PostKey(key, false);
    RunFrames(2);
    return Time::Scale();
  }
};

TEST_F(TimeManagerTest, KeysCycleTheSpeedAndPauseReturnsToIt) {
  BuildButtons();
  // O in a pause goes on from the remembered 3 to 1, not from 0.
  const std::pair<Key, float> steps[] = {{Key::O, 3}, {Key::P, 0}, {Key::P, 3}, {Key::P, 0}, {Key::O, 1}};
  for (const auto& [key, speed] : steps) EXPECT_EQ(SpeedAfter(key), speed);

  MUI_Fade::Out(1);
  // While the screen fades out, the pause key has no effect.
  EXPECT_EQ(SpeedAfter(Key::P), 1);
}

TEST_F(TimeManagerTest, ASlowDeviceFallsBackFromFiveToFour) {
  // With an open world the fast speed is 5 instead of 3.
  OpenWorld::instance = Object::Create("OpenWorld");
  BuildButtons();
  EXPECT_EQ(SpeedAfter(Key::O), 5);
  // Six seconds at twelve frames a second, slow enough to give up speed 5.
  for (int frame = 0; frame < 6 * 12; ++frame) App::Step(1.0 / 12);
  EXPECT_EQ(Time::Scale(), 4);
  EXPECT_EQ(SpeedAfter(Key::O), 1);
  RunSeconds(3);
  // After three seconds at the usual frame rate, 5 is offered again.
  EXPECT_EQ(SpeedAfter(Key::O), 5);
}

TEST_F(TimeManagerTest, ThereIsNoControlInPortOrInAMatch) {
  Player::area = kBritishTown;
  EXPECT_FALSE(BuildButtons());

  // Back between ports, so that the match alone is the reason for the missing buttons.
  Player::area = kSpotBetween;
  Object* match = Object::Create("Match");
  match->SetActive(false);
  MultiplayerGame::instance = match->Add<MultiplayerGame>();
  MultiplayerGame::instance->gameConfig.speed2x = true;
  EXPECT_FALSE(BuildButtons());
  // The match sets its own double speed, although no buttons exist.
  EXPECT_EQ(Time::Scale(), 2);
}

TEST_F(TimeManagerTest, AWindowPausesOnceTheFadeIsOver) {
  Time::SetScale(3);
  MUI_Fade::Out(0.5f);
  Object* window = Build("<Object><PauseWindow/></Object>");
  EXPECT_EQ(Time::Scale(), 3);
  EXPECT_TRUE(RunUntil([] { return Time::Scale() == 0; }));
  window->SetActive(false);
  EXPECT_EQ(Time::Scale(), 3);
}

TEST_F(TimeManagerTest, AChromebookHoldsTheGameWhileItsWindowIsBehindAnother) {
  Settings::Set("device_features", "org.chromium.arc");
  Platform::SetFlavour("android");
  const Ref<Object> buttons = BuildButtons();
  SpeedAfter(Key::O);
  Hooks::FocusChanged(false);
  EXPECT_EQ(Time::Scale(), 0);
  Hooks::FocusChanged(true);
  EXPECT_EQ(Time::Scale(), 3);

  // A message comes meanwhile, and hides the HUD.
  Hooks::FocusChanged(false);
  buttons->SetActive(false);
  Hooks::FocusChanged(true);
  // The hidden buttons missed the return of the focus, and must make up for it when they are shown
  // again.
  buttons->SetActive(true);
  EXPECT_EQ(Time::Scale(), 3);
}

TEST_F(TimeManagerTest, TheGameStandsStillUntilTheLastWindowClosesOrTheSceneEnds) {
  BuildButtons();
  Object* menu = Build("<Object><PauseWindow/></Object>");
  Object* guide = Build("<Object><PauseWindow/></Object>");
  // While a window is open, neither key may start the game.
  for (const Key key : {Key::P, Key::O, Key::P}) EXPECT_EQ(SpeedAfter(key), 0);
  menu->SetActive(false);
  EXPECT_EQ(Time::Scale(), 0);
  guide->SetActive(false);
  EXPECT_EQ(Time::Scale(), 1);

  menu->SetActive(true);
  EXPECT_EQ(Time::Scale(), 0);
  AddContent("scenes/cove.xml", "<Scene/>");
  // The menu is still open here. Its pause must end with the scene, or the next one would stand
  // still.
  Scene::Load("cove");
  RunFrames(2);
  EXPECT_EQ(Time::Scale(), 1);
}

}  // namespace
