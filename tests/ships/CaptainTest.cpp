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
  const auto beaten = [](const Ship* ship) { return ship->sinking || ship->party == eParty::whiteFlag; };
  EXPECT_TRUE(RunUntil([&] { return beaten(first) || beaten(second); }, 900));
}

TEST_F(Captain, ShipsOfAKindFightToAFinish) {
  struct Meeting {
    const char* what;
    int typeID;
    eAI targetOrders;
  };
  for (const Meeting& meeting : {Meeting{"a big ship keeps out of irons to leeward", 1285, eAI::stay},
                                 Meeting{"neither runs beside the other out of gunshot", 1951, eAI::attack}}) {
    SCOPED_TRACE(meeting.what);
    const auto launch = [&](eParty party, Vec3 position, float heading, eAI orders) {
      const ManifestPtr papers = Manifest::NewShip(meeting.typeID);
      papers->SpawnShip(position, heading);
      papers->ship->party = party;
      papers->ship->object->Send("SetBehaviour", orders);
      RunFrames(4);
      return Ref<Ship>(papers->ship);
    };
    const Ref<Ship> target = launch(eParty::british, kZero, 0, meeting.targetOrders);
    const Ref<Ship> attacker = launch(eParty::spain, {0, 0, 250}, 180, eAI::attack);
    const auto beaten = [](const Ref<Ship>& ship) { return ship->sinking || ship->party == eParty::whiteFlag; };
    EXPECT_TRUE(RunUntil([&] { return beaten(target) || beaten(attacker); }, 600));
    for (const Ref<Ship>& ship : {target, attacker}) ship->Remove();
    RunFrames();
  }
}

TEST_F(Captain, BeatsUpwindToHisEnemyButHoldsFireWhenTold) {
  const Ship* ship = Launch(eParty::british, kZero, 180);
  const Ship* enemy = Launch(eParty::spain, {0, 0, -300});
  ship->aiShip->SetBehaviour(eAI::attack);
  ShipAI::holdFire = true;
  EXPECT_TRUE(RunUntil([&] { return Gap(ship, enemy) < 60; }, 400));
  RunSeconds(60);
  EXPECT_EQ(ship->mode, eShipMode::guns);
  EXPECT_EQ(ship->netFireDir, -1);
}

TEST_F(Captain, AMerchantFleesUnderLittleSailAndTurnsHomeWhenFarOff) {
  const Ship* merchant = Launch(eParty::spain);
  const Ship* raider = Launch(eParty::british, {0, 0, -150});
  merchant->aiShip->SetBehaviour(eAI::cargo);
  RunSeconds(100);
  EXPECT_EQ(merchant->mode, eShipMode::cargo);
  EXPECT_GT(Gap(merchant, raider), 280);
  EXPECT_TRUE(RunUntil([&] { return merchant->aiShip->backToStartPoint; }, 400));
  EXPECT_GT(Length(merchant->object->Position()), 700);
}
