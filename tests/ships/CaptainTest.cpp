/*
 * Lets ships' captains sail by themselves in a simulated sea and judges them by where they end up,
 * not by single decisions. Tests launch ships, give them orders and run the simulation until a
 * condition holds or the time is up. Shores, shoals and reefs are plain boxes built from markup,
 * placed so that the straight way to the goal is blocked. Tests with several cases remove their
 * ships before the next one, so the cases do not meet.
 */
#include "ships/ShipTest.h"

namespace {

class Captain : public ShipTest {
protected:
  static float Gap(const Ship* a, const Ship* b) { return Distance(a->object->Position(), b->object->Position()); }
};

}  // namespace

TEST_F(Captain, TwoEnemiesCloseAndFightToAFinish) {
  const Ref<Ship> first = Launch(eParty::british);
  const Ref<Ship> second = Launch(eParty::spain, {250, 0, 200}, 180);
  for (Ship* ship : {first.get(), second.get()}) ship->object->Send("SetBehaviour", eAI::attack);
  // Striking the flag counts as defeat just as sinking does.
  const auto beaten = [](const Ship* ship) { return ship->sinking || ship->party == eParty::whiteFlag; };
  EXPECT_TRUE(RunUntil([&] { return beaten(first) || beaten(second); }, 900));
}

TEST_F(Captain, BigShipsFightToAFinish) {
  struct Meeting {
    const char* what;
    int attacker, target;
    Vec3 place;
    float targetHeading;
    eAI targetOrders;
  };
  // The three meetings differ in ships, place and orders, and each name says what the attacker
  // must manage. Without it the fight would not be over within the 400 seconds.
  for (const Meeting& meeting :
       {Meeting{"keeps out of irons to leeward", 1285, 1285, {0, 0, 250}, 0, eAI::stay},
        Meeting{"does not turn back into the wind's eye before her enemy", 1183, 1285, {86, 0, 67}, 90, eAI::stay},
        Meeting{"does not run beside her enemy out of gunshot", 1951, 1951, {0, 0, 250}, 0, eAI::attack}}) {
    SCOPED_TRACE(meeting.what);
    const auto launch = [&](int typeID, eParty party, Vec3 position, float heading, eAI orders) {
      const ManifestPtr papers = Manifest::NewShip(typeID);
      papers->SpawnShip(position, heading);
      papers->ship->party = party;
      papers->ship->object->Send("SetBehaviour", orders);
      RunFrames(4);
      return Ref<Ship>(papers->ship);
    };
    const Ref<Ship> target =
        launch(meeting.target, eParty::british, kZero, meeting.targetHeading, meeting.targetOrders);
    const Ref<Ship> attacker = launch(meeting.attacker, eParty::spain, meeting.place, 180, eAI::attack);
    const auto beaten = [](const Ref<Ship>& ship) { return ship->sinking || ship->party == eParty::whiteFlag; };
    EXPECT_TRUE(RunUntil([&] { return beaten(target) || beaten(attacker); }, 400));
    for (const Ref<Ship>& ship : {target, attacker}) ship->Remove();
    RunFrames();
  }
}

TEST_F(Captain, BeatsUpwindToHisEnemyButHoldsFireWhenTold) {
  const Ship* ship = Launch(eParty::british, kZero, 180);
  const Ship* enemy = Launch(eParty::spain, {0, 0, -300});
  ship->aiShip->SetBehaviour(eAI::attack);
  // The flag is static and so binds all captains at once. The ship must still close to gunshot and
  // clear for action, but not fire in the minute that follows.
  ShipAI::holdFire = true;
  EXPECT_TRUE(RunUntil([&] { return Gap(ship, enemy) < 60; }, 400));
  RunSeconds(60);
  EXPECT_EQ(ship->mode, eShipMode::guns);
  EXPECT_EQ(ship->netFireDir, -1);
}

TEST_F(Captain, KeepsOffTheShoreWhateverHisOrders) {
  // The shore covers z from 170 to 230 and x from -300 to 300. One enemy drives the ship towards
  // it from behind, the other lures her from beyond it.
  Build(R"(<Object layer="Island" tag="Island" pos="0 0 200"><BoxCollider size="600 20 60"/></Object>)");
  struct Order {
    eAI behaviour;
    Vec3 enemy;
  };
  for (const auto& [behaviour, enemy] : {Order{eAI::escape, {0, 0, -150}}, Order{eAI::attack, {0, 0, 400}}}) {
    SCOPED_TRACE(EnumName(behaviour));
    const Ref<Ship> ship = Launch(eParty::spain), other = Launch(eParty::british, enemy);
    ship->aiShip->SetBehaviour(behaviour);
    RunSeconds(20);
    int still = 0, longest = 0;
    for (int second = 0; second < 120; ++second) {
      const Vec3 before = ship->object->Position();
      RunSeconds(1);
      // Counts the seconds in a row with less than half a unit of way; a single second of movement
      // starts the count anew. Brief stops are allowed, lying aground is not.
      still = Distance(before, ship->object->Position()) < 0.5f ? still + 1 : 0;
      longest = std::max(longest, still);
    }
    EXPECT_LE(longest, 5);
    ship->Remove();
    other->Remove();
    RunFrames();
  }
}

TEST_F(Captain, HaulsHisShipOffTheLand) {
  Build(R"(<Object layer="Island" tag="Island"><BoxCollider size="120 20 120"/></Object>)");
  // The island reaches 60 from its middle, so the ship starts on top of it and has to get clear by
  // herself.
  const Ship* ship = Launch(eParty::spain, {20, 0, 10});
  Launch(eParty::british, {0, 0, 500})->aiShip->SetBehaviour(eAI::stay);
  ship->aiShip->SetBehaviour(eAI::attack);
  EXPECT_TRUE(RunUntil([&] { return Length(ship->object->Position()) > 150; }, 120));
}

TEST_F(Captain, TurnsForAShipInHisWayThoughThereIsAShoalAbeam) {
  // The shoal covers x from 28 to 68 along the whole passage and closes that side, while the
  // moored ship lies across the course.
  Build(R"(<Object layer="Island" tag="Island" pos="48 0 150"><BoxCollider size="40 20 700"/></Object>)");
  const Ship* ship = Launch(eParty::spain);
  const Ship* moored = Launch(eParty::spain, {-10, 0, 140}, 90);
  const Ship* enemy = Launch(eParty::british, {0, 0, 450});
  for (const Ship* still : {moored, enemy}) still->aiShip->SetBehaviour(eAI::stay);
  ship->aiShip->SetBehaviour(eAI::attack);
  float nearest = Gap(ship, moored);
  EXPECT_TRUE(RunUntil(
      [&] {
        nearest = std::min(nearest, Gap(ship, moored));
        return ship->object->Position().z > 180;
      },
      200));
  // Measured between the middles of the ships: half the moored ship's length and a whole beam of
  // the other must fit between them.
  EXPECT_GT(nearest, moored->sizeV.z / 2 + ship->sizeV.x);
}

TEST_F(Captain, SteersClearOfTheLonePeakOfAReef) {
  struct Passage {
    int typeID;
    Vec3 peak;
  };
  constexpr int kShallow = 304, kDeep = 1251;
  // The first peak ends just under the surface, the second deeper, at -3.3, and each stands
  // slightly beside the straight course to the enemy.
  for (const auto& [typeID, peak] : {Passage{kShallow, {2.5f, -0.5f, 203}}, Passage{kDeep, {0.8f, -3.3f, 203}}}) {
    SCOPED_TRACE(typeID);
    Object* reef = Build(R"(<Object layer="Reefs" tag="ColReef"><BoxCollider size="0.6 7 0.6"/></Object>)");
    // The box is 7 high and placed by its middle, so it is lowered by half of that to bring its
    // top to the peak.
    reef->SetPosition(peak - Vec3(0, 3.5f, 0));
    const ManifestPtr papers = Manifest::NewShip(typeID);
    papers->SpawnShip(kZero, 0);
    const Ref<Ship> ship(papers->ship), enemy = Launch(eParty::british, {0, 0, 600});
    ship->party = eParty::spain;
    enemy->aiShip->SetBehaviour(eAI::stay);
    ship->aiShip->SetBehaviour(eAI::attack);
    // Only the distance across the water counts, so the depth of the peak is taken out.
    const auto offPeak = [&] { return Length(WithY(ship->object->Position() - peak, 0)); };
    float nearest = offPeak();
    EXPECT_TRUE(RunUntil(
        [&] {
          nearest = std::min(nearest, offPeak());
          return ship->object->Position().z > 260;
        },
        200));
    // At less than half her beam the peak would have been under the hull.
    EXPECT_GT(nearest, ship->sizeV.x / 2);
    for (const Ref<Ship>& each : {ship, enemy}) each->Remove();
    reef->Destroy();
    RunFrames();
  }
}

TEST_F(Captain, AMerchantFleesUnderLittleSailAndTurnsHomeWhenFarOff) {
  const Ship* merchant = Launch(eParty::spain);
  const Ship* raider = Launch(eParty::british, {0, 0, -150});
  merchant->aiShip->SetBehaviour(eAI::cargo);
  RunSeconds(100);
  // Even with an enemy near she stays under cargo sail, and still the gap has to grow beyond 280.
  EXPECT_EQ(merchant->mode, eShipMode::cargo);
  EXPECT_GT(Gap(merchant, raider), 280);
  EXPECT_TRUE(RunUntil([&] { return merchant->aiShip->backToStartPoint; }, 400));
  // She may turn for home only when she is far out, not as soon as the raider falls behind.
  EXPECT_GT(Length(merchant->object->Position()), 700);
}
