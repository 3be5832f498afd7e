/*
 * Checks two small fittings by building them from markup and letting frames run.
 */
#include "ships/ShipTest.h"

using Fittings = ShipTest;

TEST_F(Fittings, ATurnedYardStandsClearOfItsMast) {
  const Ship* ship = Launch(eParty::british);
  // Yard is disabled so that it cannot turn the object away from the angle set below.
  Object* yard = Build(R"(<Object><Yard enabled="false"/><YardCorrectPos/><RigPivot/></Object>)");
  yard->SetParent(ship->object);
  yard->SetLocalPosition(kZero);
  for (const auto& [turn, shift] : {std::pair{30.0f, 1.3f}, {-15.0f, -1.0f}}) {
    yard->SetLocalEuler({0, turn, 0});
    RunFrames(2);
    EXPECT_NEAR(yard->LocalPosition().x, shift, 0.01f);
  }
  EXPECT_TRUE(WasLogged("RigPivot started"));
}

TEST_F(Fittings, AboutOneGallowsInFourIsEmpty) {
  int empty = 0;
  for (int i = 0; i < 200; ++i) {
    const Ref<Object> body =
        Build(R"(<Object><Renderer mesh="quad"/><RandomSailorMaterial gallowsBody="true"/></Object>)");
    RunFrames();
    empty += !body;
  }
  // A quarter of 200 is 50; the margin of 20 absorbs chance.
  EXPECT_NEAR(empty, 50, 20);
}
