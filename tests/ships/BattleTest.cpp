// Gunnery and captains with the ships' real models.
#include "ships/ShipTest.h"

namespace {

class Battle : public ShipTest {
protected:
  // The shot is put into the hold before the ship is spawned from her papers; party and orders
  // follow, since they need the ship to exist.
  static Ship* LaunchModel(int typeID, eParty party, Vec3 position, float heading, eAI orders) {
    const ManifestPtr papers = Manifest::NewShip(typeID);
    papers->hold->Init(5000);
    for (eCargo shot : {eCargo::ball, eCargo::chainball}) papers->hold->Add(shot, 1000);
    papers->SpawnShip(position, heading);
    papers->ship->party = party;
    papers->ship->aiShip->SetBehaviour(orders);
    return papers->ship;
  }

  // Clears the battery's delay after the shot is chosen, so that the broadside does not wait for
  // loading.
  void FireAtOnce(Ship& ship, eCargo shot) {
    ship.SetAmmo(batteryDirection::right, shot);
    Starboard(ship).delay = 0;
    ship.Fire(batteryDirection::right);
  }
};

}  // namespace

TEST_F(Battle, LowAndHighShipsHitTheirSistersHullsAndSails) {
  for (const ShipDataElement& row : ShipData::Rows()) {
    // The lowest and the highest decks are the hard cases.
    if (row.guns[0] == 0 || (row.barrelPosY > 1.6f && row.guns[0] < 50)) continue;
    SCOPED_TRACE(row.id);
    Ship* ship = LaunchModel(row.id, eParty::british, kZero, 0, eAI::stay);
    const Ref<Ship> sister = LaunchModel(row.id, eParty::spain, {90, 0, 0}, 0, eAI::stay);
    sister->dontCreateCargo = true;
    RunFrames(8);
    // The sister lies 90 to starboard on the same heading, so the gun's line must meet her before
    // a shot is worth firing.
    EXPECT_EQ(ship->CastFire(batteryDirection::right, 0), sister);

    FireAtOnce(*ship, eCargo::ball);
    RunSeconds(5.5f);
    EXPECT_LT(sister->HullCondition(false), 1);
    // Measured after the first broadside, because the balls may have torn sails too.
    const float canvas = sister->SailCondition();
    // Her captain would otherwise take in sail. Full canvas gives the chain shot a target, and the
    // tiny speed limit holds her in place.
    sister->aiShip->Enable(false);
    sister->FullSail();
    sister->clampSpeed = 0.001f;
    FireAtOnce(*ship, eCargo::chainball);
    RunSeconds(5.5f);
    EXPECT_LT(sister->SailCondition(), canvas);
    ship->Remove();
    sister->Remove();
    RunFrames();
  }
}
