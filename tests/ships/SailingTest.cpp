/*
 * Runs a launched ship through simulated seconds and compares speed, heading and height with
 * expected figures. The fixture's wind blows along +z, so heading 0 runs before it and 180 faces
 * it. The sailing tests that need a steady course first switch off aiShip, and each waits long
 * enough for her motion to settle.
 */
#include "ships/ShipTest.h"

using Sailing = ShipTest;

TEST_F(Sailing, SettlesAtHerNominalSpeedBeforeTheWind) {
  Ship* ship = Launch(eParty::spain);
  ship->aiShip->Enable(false);
  ship->FullSail();
  // GetSpeedKN reads ten times the unit of speed.x: with speed.x at 5, sail mode should settle at
  // 5 * 1.2 = 6, read as 60.
  for (auto [mode, share] : {std::pair{eShipMode::guns, 1.0f}, {eShipMode::sail, 1.2f}, {eShipMode::cargo, 0.4f}}) {
    ship->mode = mode;
    RunSeconds(40);
    EXPECT_NEAR(ship->GetSpeedKN() / 10, ship->speed.x * share, 0.05f) << EnumName(mode);
  }
  EXPECT_GT(ship->object->Position().z, 400);
  EXPECT_EQ(ship->object->Position().y, 0);
}

TEST_F(Sailing, DriftsAsternInIronsUnderBarePolesOnly) {
  Ship* ship = Launch(eParty::spain, kZero, 180);
  ship->aiShip->Enable(false);
  RunSeconds(40);
  EXPECT_EQ(ship->GetSpeedKNString(), "-1.5");
  ship->FullSail();
  RunSeconds(40);
  EXPECT_GT(ship->GetSpeedKN(), -5);

  ship->steamSpeed = 6;
  RunSeconds(60);
  EXPECT_NEAR(ship->GetSpeedKN(), 60, 0.5f);
}

TEST_F(Sailing, TurnsWithTheRudderWhichThenEasesBack) {
  Ship* ship = Launch(eParty::spain);
  // The order of -50 is cut to -38, the rudder's limit on this side.
  ship->SetStern(-50);
  EXPECT_EQ(ship->stern, -38);
  RunSeconds(6);
  EXPECT_LT(Ship::NormalizeAngle180(ship->object->EulerAngles().y), -3);
  EXPECT_NEAR(ship->stern, 0, 0.2f);
}

TEST_F(Sailing, LiesHeadToWindAtAnchor) {
  Ship* ship = Launch(eParty::spain);
  ship->anchored = true;
  ship->FullSail();
  Weather::windAngle = 30;
  RunSeconds(2);
  EXPECT_NEAR(ship->object->EulerAngles().y, 210, 0.01f);
  EXPECT_LT(Length(ship->object->Position()), 0.1f);
}

TEST_F(Sailing, RidesTheSwellEvenlyThroughPausesAndAtAnySpeed) {
  Weather::storm = true;
  const Ship* ship = Launch(eParty::spain);
  const auto height = [&] { return ship->hull->LocalPosition().y; };
  RunSeconds(100);
  for (const float speed : {3.0f, 0.0f, 3.0f, 0.0f, 1.0f, 5.0f, 1.0f}) {
    const float before = height();
    Time::SetScale(speed);
    // Two frames are enough to show a jump in the swell caused by the new time scale.
    RunFrames(2);
    EXPECT_NEAR(height(), before, 0.05f) << speed;
    float least = before, most = before;
    for (int frame = 0; frame < 450; ++frame) {
      RunFrames();
      least = std::min(least, height());
      most = std::max(most, height());
    }
    EXPECT_NEAR(most - least, speed > 0 ? 1 : 0, 0.05f) << "one wave in seven real seconds, at speed " << speed;
  }
}

TEST(ShipAngles, WrapAndKeepTheirEnds) {
  EXPECT_EQ(Ship::NormalizeAngle(-90), 270);
  EXPECT_EQ(Ship::NormalizeAngle(720), 360);
  EXPECT_EQ(Ship::NormalizeAngle180(-180), -180);
  EXPECT_EQ(Ship::NormalizeAngle180(190), -170);
  EXPECT_EQ(Ship::AngleDifference(10, 350), 20);
  EXPECT_EQ(Ship::AngleDifference(10, 190), -180);
  // Near the largest float, taking off 360 changes nothing, so repeated subtraction would not end.
  EXPECT_LE(std::abs(Ship::NormalizeAngle180(3e38f)), 180);
}

TEST_F(Sailing, OneKeyStepsThroughTheSails) {
  using enum eSailState;
  Ship* ship = Launch(eParty::spain);
  ship->SetSailState(none);
  // Each row starts from the state the row before left, so their order matters.
  for (auto [advanced, next] :
       {std::pair{true, front}, {false, full}, {true, back}, {true, none}, {false, full}, {false, none}}) {
    ship->ChangeSailState(advanced);
    EXPECT_EQ(ship->sailState, next);
  }
}
