/*
 * Checks how a ship is put together from her template and her manifest. Most tests launch her,
 * some altering the papers beforehand through a callback, and then look at the batteries, values
 * and paint she ended up with. One spawns straight from a manifest to use a template of its own.
 */
#include "engine/render/Renderer.h"
#include "ships/ShipTest.h"

using FittingOut = ShipTest;

TEST_F(FittingOut, MirrorsTheHullAndTheStarboardBattery) {
  // She is launched off the origin and turned by 70, so comparing world positions by mistake would
  // not pass.
  const Ship* ship = Launch(eParty::spain, {50, 0, 20}, 70);
  EXPECT_EQ(ship->sizeV, Vec3(6, 4, 20));
  const CannonBattery& port = *ship->GetBattery(batteryDirection::left);
  EXPECT_EQ(port.object->name, "Battery_left");
  for (size_t i = 0; i < 4; ++i) {
    const Vec3 right = ship->hull->ToLocal(Starboard(*ship).cannon[i]->object->Position());
    const Vec3 left = ship->hull->ToLocal(port.cannon[i]->object->Position());
    // The port gun is the starboard one with x negated, within a thousandth.
    EXPECT_LT(Distance(left, WithX(right, -right.x)), 0.001f);
    EXPECT_GT(Dot(port.cannon[i]->object->Forward(), -ship->hull->Right()), 0.999f);
  }
}

TEST_F(FittingOut, ToleratesMissingBatteries) {
  // The template must be registered before the manifest asks for type 101.
  AddContent("templates/Ships/101.xml", R"(
    <Object><Ship hull="hull"/><Body gravity="0"/>
      <Object name="hull"><Object><CannonBattery dir="front"/></Object></Object>
    </Object>)");
  const ManifestPtr papers = Manifest::NewShip(101);
  papers->SpawnShip(kZero, 0);
  RunFrames(4);
  EXPECT_TRUE(TakeError("Ilosc baterii !=3"));
  EXPECT_TRUE(TakeError("Brak baterii"));
  EXPECT_EQ(papers->ship->GetBattery(batteryDirection::front)->ship, papers->ship);
  // A battery that was never built answers no instead of being dereferenced.
  EXPECT_FALSE(papers->ship->CanFire(batteryDirection::right));
}

TEST_F(FittingOut, MendsWhatASaveGotWrong) {
  const Ship* ship = Launch(eParty::spain, kZero, 0, [](Manifest& papers) {
    // The papers are spoilt before she is spawned, so the mending has to happen as she is fitted
    // out.
    papers.hull = 0;
    papers.hullLeft = -5;
    papers.color = 32;
    papers.batteryAmmoType[0] = 9;
  });
  EXPECT_TRUE(ship->IsAlive());
  EXPECT_EQ(ship->manifest->color, 0);
  EXPECT_EQ(Starboard(*ship).ammoType, eCargo::ball);
}

TEST_F(FittingOut, PaintsOneShipOnlyAndChargesByWhatChanged) {
  Ship* ship = Launch(eParty::spain);
  const Ship* sister = Launch(eParty::spain, {100, 0, 0});
  const std::vector<Color> stock = ship->GetCustomColors();
  ASSERT_EQ(stock.size(), 8u);

  std::vector<Color> colors = stock;
  colors[0] = Rgb(1, 0, 1);
  ship->SetCustomColors(colors);
  EXPECT_EQ(ship->GetCustomColors()[0], colors[0]);
  // The half used for her destruction has to wear the same paint, or she would change colour as
  // she breaks up.
  EXPECT_EQ(ship->hullForDestructionLeft->SharedMaterial()->GetColor("_Color1"), colors[0]);
  EXPECT_EQ(sister->GetCustomColors(), stock);
  // The price is 23 for identical colours with 2 and 1 as the last arguments, and 5 for one
  // changed colour with both at 0.
  EXPECT_EQ(ship->GetRepaintShipPrice(stock, stock, 2, 1), 23);
  EXPECT_EQ(ship->GetRepaintShipPrice(stock, colors, 0, 0), 5);
}
