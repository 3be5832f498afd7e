/*
 * Drives the sea camera with posted input and checks where it ends up. A typical test puts ships
 * to sea, posts wheel, pointer or key events, lets frames or simulated seconds pass, and then
 * reads the camera's position, zoom and angles or projects a ship onto the screen. Time has to
 * pass between input and check because the camera moves gradually. Much of the camera's state is
 * static, and the tests reach the rest through Lens, which looks the component up on each call.
 */
#include "SeaTest.h"
#include "engine/physics/Physics.h"
#include "engine/render/Camera.h"
#include "engine/render/Screen.h"
#include "sea/ambience/Seagull.h"
#include "sea/camera/CameraFollow.h"
#include "sea/camera/FightView.h"
#include "sea/camera/LockGameInput.h"
#include "sea/hud/Radar_on_sea.h"
#include "ui/input/MUI_Input.h"

namespace {

class SeaCamera : public SeaTest {
protected:
  static CameraMovement& Lens() { return CameraMovement::t->Require<CameraMovement>(); }

  void TurnWheel(float notches) {
    Input::PostWheel(notches);
    RunFrames(3);
  }

  void Drag(Vec2 pixels) {
    const Vec2 start(600, 400);
    Input::PostPointer(start);
    // Press, move and release each get a frame of their own, so the movement is seen while the
    // button is down.
    Input::PostKey(Key::Mouse0, true);
    RunFrames();
    Input::PostPointer(start + pixels);
    RunFrames();
    Input::PostKey(Key::Mouse0, false);
    RunFrames();
  }
};

TEST_F(SeaCamera, ShiftsTheWorldBackUnderItself) {
  PutToSea();
  Object* buoy = Object::Create("Buoy");
  buoy->SetPosition({1000, 0, 0});
  const Object* notice = Build(R"(<Use template="SaveTrouble"/>)");
  const Vec3 beforeTheLens = notice->Position();
  // Just short of 350 nothing is shifted; at exactly 350, as below, the world moves.
  CameraMovement::t->SetPosition({349.9f, 20, 0});
  Lens().ResetWorldToZero();
  EXPECT_EQ(CameraMovement::worldOffset, kZero);

  CameraMovement::t->SetPosition({-350, 20, 10});
  Lens().ResetWorldToZero();
  EXPECT_EQ(CameraMovement::t->Position(), Vec3(0, 20, 0));
  // The offset is what the shift added to the world: the camera went from -350 to 0 in x and from
  // 10 to 0 in z, while its height stayed. Subtracting the offset from a shifted position gives
  // back the original one, as the buoy shows.
  EXPECT_EQ(CameraMovement::worldOffset, Vec3(350, 0, -10));
  EXPECT_EQ(buoy->Position() - CameraMovement::worldOffset, Vec3(1000, 0, 0));
  // The interface camera and the notice in front of it do not belong to the shifted world and must
  // stay put.
  EXPECT_EQ(Scene::Find("MUI_Camera")->Position(), kZero);
  EXPECT_EQ(notice->Position(), beforeTheLens);
}

TEST_F(SeaCamera, NothingJumpsInViewOnALongRun) {
  PutToSea();
  Press(Key::Space);
  RunSeconds(3);
  const std::vector<Object*> watched{Flagship().object, Command().rangeIcon, Scene::FindComponent<Seagull>()->object};
  // Positions relative to the camera cancel out a shift that moves both alike. An object left
  // behind would jump by about 350 in one frame, far over the limit of 3.
  const auto inView = [](const Object* object) { return object->Position() - CameraMovement::t->Position(); };
  std::vector<Vec3> before(watched.size());
  for (int frame = 0; frame < 800; ++frame) {
    std::ranges::transform(watched, before.begin(), inView);
    Flagship().object->Move(kForward);
    RunFrames();
    for (size_t i = 0; i < watched.size(); ++i)
      ASSERT_LT(Distance(inView(watched[i]), before[i]), 3) << watched[i]->name;
  }
  // The ship is pushed 800 units forward, enough for two shifts of about 350 each.
  EXPECT_LT(CameraMovement::worldOffset.z, -690);
}

TEST_F(SeaCamera, ZoomsOntoTheDeckAndOutAgain) {
  PutToSea();
  TurnWheel(100);
  EXPECT_TRUE(CameraMovement::firstPerson);
  RunSeconds(4);
  EXPECT_LT(Distance(CameraMovement::t->Position(), Flagship().head->Position()), 1);
  TurnWheel(-3);
  EXPECT_FALSE(CameraMovement::firstPerson);
}

TEST_F(SeaCamera, DragLowersTheOrbitThenLooksUpUnlessAWindowHoldsIt) {
  PutToSea();
  Drag({0, 300});
  // The orbit stops at 0 and the rest of the drag goes into view2. The opposite drag further down
  // first has to bring view2 back to 0 before view rises.
  EXPECT_EQ(Lens().view, 0);
  EXPECT_LT(Lens().view2, -20);

  Object* window = Object::Create("Window");
  window->Add<LockGameInput>();
  // An active window with LockGameInput swallows the drag; once it is inactive, the same drag
  // works.
  Drag({0, -300});
  EXPECT_EQ(Lens().view, 0);
  window->SetActive(false);
  Drag({0, -300});
  EXPECT_GT(Lens().view, 10);
  EXPECT_EQ(Lens().view2, 0);
}

TEST_F(SeaCamera, ShowsBothShipsWhenTheGunsAreMannedAndReturnsAfterwards) {
  for (const Resolution screen : {Resolution{1024, 768}, {1280, 720}}) {
    Screen::SetResolution(screen.width, screen.height, false);
    PutToSea();
    Ship* enemy = LaunchStranger(eParty::spain, kZero);
    const auto expectInView = [](Vec3 place) {
      const Vec3 seen = Camera::Main()->WorldToScreen(place);
      // A positive z lies in front of the camera; without this check a point behind it could pass
      // the tests below.
      EXPECT_GT(seen.z, 0);
      // The smaller distance to either side must exceed 15 percent of the width. At 1024 pixels, x
      // = 900 gives min(0.879, 0.121) and fails.
      EXPECT_GT(std::min(seen.x / Screen::Width(), 1 - seen.x / Screen::Width()), 0.15f);
      EXPECT_GT(std::min(seen.y / Screen::Height(), 1 - seen.y / Screen::Height()), 0.2f);
    };
    Press(Key::Space);
    for (const batteryDirection side : {batteryDirection::right, batteryDirection::left}) {
      SCOPED_TRACE(fmt::format("{} at {} x {}", EnumName(side), screen.width, screen.height));
      const Object& ship = *Flagship().object;
      enemy->object->SetPosition(ship.Position() + ship.Right() * (side == batteryDirection::right ? 100.0f : -100.0f));
      Command().OnClickBattery(side);
      RunSeconds(6);
      expectInView(ship.Position());
      expectInView(enemy->object->Position());
    }
    Press(Key::Z);
    RunSeconds(6);
    // A dot product of 0.85 allows about 32 degrees between the camera's view and the ship's
    // heading.
    EXPECT_GT(Dot(CameraMovement::t->Forward(), Flagship().object->Forward()), 0.85f);
  }
}

TEST_F(SeaCamera, StaysWhereItIsWithNobodyBeforeTheGunsAndWhereThePlayerHasTurnedIt) {
  PutToSea();
  Ship* enemy = LaunchStranger(eParty::spain, kZero);
  // The first round leaves the camera unturned with the enemy to the left; the second turns it by
  // 300 pixels and puts the enemy to the right.
  for (const float pixels : {0.0f, 300.0f}) {
    Drag({pixels, 0});
    enemy->object->SetPosition(Flagship().object->Position() +
                               Flagship().object->Right() * (pixels > 0 ? 70.0f : -70.0f));
    RunSeconds(3);
    const Vec3 sight = CameraMovement::t->Forward();
    for (const Key key : {Key::Space, Key::Z}) {
      Press(key);
      RunSeconds(4);
      // Allows a drift of roughly 2.6 degrees.
      EXPECT_GT(Dot(CameraMovement::t->Forward(), sight), 0.999f) << pixels;
    }
  }
}

TEST_F(SeaCamera, TurnsToTheEnemyBeforeTheGunsPastANearerOneAndYieldsToTheSlowestDrag) {
  PutToSea();
  const Object& ship = *Flagship().object;
  // The nearer ship lies 70 units to the left and the farther one 130 to the right. The camera
  // must end within 60 degrees of the right side, so distance alone does not decide.
  LaunchStranger(eParty::spain, ship.Position() - ship.Right() * 70.0f);
  LaunchStranger(eParty::spain, ship.Position() + ship.Right() * 130.0f);
  Press(Key::Space);
  RunSeconds(4);
  EXPECT_GT(Dot(CameraMovement::t->Forward(), ship.Right()), 0.5f);
  const float yaw = Lens().freeCameraRotator->LocalEuler().y;
  Input::PostKey(Key::Mouse0, true);
  // Half a pixel per frame over 200 frames makes 100 pixels, so steps this small must add up to a
  // turn and not be dropped one by one.
  for (float x = 600; x > 500; x -= 0.5f) {
    Input::PostPointer({x, 400});
    RunFrames();
  }
  EXPECT_GT(std::abs(DeltaAngle(yaw, Lens().freeCameraRotator->LocalEuler().y)), 5);
}

TEST_F(SeaCamera, TheArrowToAnEnemyNeverHidesBehindTheHud) {
  const auto arrow = [] {
    for (const Object* part : Scene::FindComponent<Radar_on_sea>()->object->Children()) {
      if (part->name == "Arrow" && part->IsActive()) return part->Position();
    }
    return kZero;
  };
  for (const Resolution screen : {Resolution{1024, 768}, {1280, 720}}) {
    Screen::SetResolution(screen.width, screen.height, false);
    PutToSea();
    Ship* enemy = LaunchStranger(eParty::spain, {0, 0, 90});
    Press(Key::Space);
    for (const batteryDirection side : {batteryDirection::right, batteryDirection::left}) {
      Command().OnClickBattery(side);
      RunSeconds(6);
      // Twelve bearings around the ship at a distance of 90, so the arrow is tried towards each
      // side of the screen.
      for (int bearing = 0; bearing < 360; bearing += 30) {
        SCOPED_TRACE(fmt::format("{} degrees, {} at {} x {}", bearing, EnumName(side), screen.width, screen.height));
        enemy->object->SetPosition(Flagship().object->Position() + Euler(0, float(bearing), 0) * kForward * 90.0f);
        RunFrames(2);
        const Vec3 seen = Camera::Main()->WorldToScreen(arrow());
        EXPECT_GT(seen.z, 0);
        EXPECT_TRUE((Rect{0, 0, Screen::Size().x, Screen::Size().y}.Contains(seen)));
        // Probe must find no control of the interface at the arrow's place.
        EXPECT_FALSE(MUI_Input::Probe(seen));
      }
    }
  }
}

TEST_F(SeaCamera, InPortTheNextShipOfTheRowStaysAtTheEdge) {
  EnterPort();
  PutToSea(2);
  Command().ships[1]->object->SetPosition(Flagship().object->Position() + Flagship().object->Right() * 40.0f);
  RunSeconds(6);
  const auto across = [](const Ship& ship) {
    return Camera::Main()->WorldToScreen(ship.object->Position()).x / float(Screen::Width());
  };
  // One line at three quarters of the width divides the two: the flagship stays left of it and its
  // neighbour right of it.
  EXPECT_LT(across(Flagship()), 0.75f);
  EXPECT_GT(across(*Command().ships[1]), 0.75f);
}

TEST_F(SeaCamera, ComesCloseToAFightOnDeckAndGoesBackToWhereThePlayerHadIt) {
  PutToSea();
  const Ship& enemy =
      *LaunchStranger(eParty::spain, Flagship().object->Position() - Flagship().object->Right() * 10.0f);
  // Moves zoom and angles away from their starting values, so a return to the defaults would not
  // pass as a return to the player's view.
  TurnWheel(-3);
  Drag({200, -60});
  const float yaw = Lens().freeCameraRotator->LocalEuler().y;
  const float zoom = Lens().zoom, pitch = Lens().view;
  CameraMovement::SwitchTopView();
  ASSERT_TRUE(CameraMovement::IsTopViewOn());
  // The stance returned here carries the view from before the fight and has to be handed to
  // EndBoarding, which restores it, top view included.
  const FightView::Stance before = FightView::BeginBoarding(Flagship(), enemy);
  EXPECT_LT(Lens().zoom, zoom / 2);
  EXPECT_GT(Lens().view, pitch);
  EXPECT_FALSE(CameraMovement::IsTopViewOn()) << "the masthead sees nothing of the decks";
  FightView::EndBoarding(before);
  EXPECT_TRUE(CameraMovement::IsTopViewOn());
  EXPECT_FLOAT_EQ(Lens().zoom, zoom);
  EXPECT_FLOAT_EQ(Lens().view, pitch);
  EXPECT_NEAR(Lens().freeCameraRotator->LocalEuler().y, yaw, 0.01f);
}

TEST_F(SeaCamera, TownViewResetsAFarZoomAndEndsWithAChoiceOfShip) {
  PutToSea();
  TurnWheel(-100);
  CameraMovement::town = Object::Create("TownCenter");
  RunFrames();
  // With a town set, a zoom of 3 is brought back to 1 by the next frame.
  Lens().zoom = 3;
  RunFrames();
  EXPECT_EQ(Lens().zoom, 1);
  Command().NextShip();
  EXPECT_FALSE(CameraMovement::town);
}

TEST_F(SeaCamera, NextSceneStartsWithTheSpyglassDown) {
  PutToSea();
  Press(Key::F);
  ASSERT_TRUE(CameraMovement::spyglass);
  PutToSea();
  // The spyglass flag is static and would outlast the scene unless it is reset.
  EXPECT_FALSE(CameraMovement::spyglass);
}

TEST_F(SeaCamera, IslandCameraNamesTheAxisItLooksAlong) {
  // The nearest of the four axes is expected: 30 is closer to 0 than to 90, 60 is closer to 90,
  // 170 to 180 and 280 to 270.
  for (auto [yaw, axis] : {std::pair{30, kForward}, {60, kRight}, {170, -kForward}, {280, -kRight}}) {
    const Object* pivot = Build(fmt::format(R"(<Object rot="0 {} 0"><CameraFollow target="."/></Object>)", yaw));
    RunFrames();
    EXPECT_EQ(pivot->Require<CameraFollow>().dir, axis) << yaw;
  }
}

TEST_F(SeaCamera, GullsLeaveForAMinuteAfterAShot) {
  PutToSea();
  const Seagull& gull = *Scene::FindComponent<Seagull>();
  Seagull::dark = false;
  Command().Fire(batteryDirection::right);
  RunSeconds(6);
  // Six seconds after the shot the gull's target is at height 200; a minute later it must be back
  // below 35.
  EXPECT_EQ(gull.tPos.y, 200);
  RunSeconds(60);
  EXPECT_LT(gull.tPos.y, 35);
}

}  // namespace
