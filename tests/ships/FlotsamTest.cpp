/*
 * Checks what floats or lies in a ship's way: crates, boats, wrecks, cargo pickups and reefs.
 * Tests place a ship near such an object and either call its method directly or let it react to
 * her presence, then compare crew, gold and hold before and after.
 */
#include "ships/ShipTest.h"
#include "ships/flotsam/CargoPickup.h"
#include "ships/flotsam/FloatingCrate.h"
#include "ships/flotsam/Reef.h"
#include "ships/flotsam/StopRing.h"
#include "ships/flotsam/Wreck.h"

using Flotsam = ShipTest;

TEST_F(Flotsam, IsWithinReachOnlyOfAShipThatIsNearAndSlow) {
  Ship* ship = Launch(eParty::player);
  // At 74 units the crate is inside a reach of 75 but outside one of 70.
  const auto& crate = Templates::Spawn("FloatingCrate", {74, 0, 0})->Require<FloatingCrate>();
  RunFrames();
  const auto inReach = [&](float reach) {
    return StopRing::Invite(*crate.circle, *crate.object, *ship, 300, reach, "tStopToPickupCrate");
  };
  EXPECT_TRUE(inReach(75));
  EXPECT_FALSE(inReach(70));
  ship->currentSpeed = 2.1f;
  EXPECT_FALSE(inReach(75));
  // Speed rules out the pickup, yet the ring still shows because she is well within 300.
  EXPECT_TRUE(crate.circle->IsActive());
}

TEST_F(Flotsam, CastawaysAndWrecksPayInHandsAndGold) {
  // Five places are left free: the first boat fills three, and the last may not push the crew past
  // full.
  Ship* ship = Launch(eParty::player, kZero, 0, [](Manifest& papers) { papers.crew -= 5; });
  const int crew = ship->GetCrewCount();
  const int gold = Player::GetGold();
  Templates::Spawn("FloatingBoat3", {50, 0, 0})->Require<FloatingCrate>().Loot(*ship);
  EXPECT_EQ(ship->GetCrewCount(), crew + 3);
  EXPECT_EQ(Player::GetGold(), gold);

  Templates::Spawn("Wreck", {90, 0, 0})->Require<Wreck>().Loot(*ship);
  EXPECT_GE(Player::GetGold(), gold + 22);
  Templates::Spawn("FloatingBoat4", {50, 0, 0})->Require<FloatingCrate>().Loot(*ship);
  EXPECT_EQ(ship->CrewCondition(), 1);
}

TEST_F(Flotsam, AShipThatIsNeverLostForGoodLeavesNoneOfHerCargoBehind) {
  constexpr int kFromTheEmporium = 281;
  for (const int type : {kKetch, kFromTheEmporium}) {
    Ship* ship = Launch(eParty::player);
    // The type is changed after launching, so the same hull serves for both cases.
    ship->manifest->typeID = type;
    ship->RemovePlayerShip();
    EXPECT_EQ(ship->dontCreateCargo, type == kFromTheEmporium);
  }
}

TEST_F(Flotsam, APickupGoesOnlyToAShipWithRoomAndCanBePutBack) {
  auto& pickup = CargoPickup::Prefab()->Clone(kZero)->Require<CargoPickup>();
  pickup.InitCargo(eCargo::rum, 2);
  // A hold of size 0 has no room, so the rum stays afloat beside her.
  Launch(eParty::player, {-5, 0, 0}, 0, [](Manifest& papers) { papers.hold->SetSize(0); });
  EXPECT_TRUE(pickup.object->IsActive());

  const Ship* roomy = Launch(eParty::player, {5, 0, 0});
  EXPECT_EQ(roomy->GetCargoCount(eCargo::rum), 2);
  EXPECT_FALSE(pickup.object->IsActive());
  // The pickup was hidden rather than destroyed, which is what lets it return.
  ShipsManager::RecreateCargoPickups();
  EXPECT_TRUE(pickup.object->IsActive());
}

TEST_F(Flotsam, OnlyShallowReefsShowBreakers) {
  int shown = 0;
  for (int i = 0; i < 40; ++i) {
    const Object* reef = Reef::Create(kZero);
    EXPECT_LE(reef->Position().y, -4);
    shown += reef->Require<Reef>().breakers->IsActive();
  }
  // Depth varies from reef to reef, so out of forty some must show breakers and some must not.
  EXPECT_GT(shown, 10);
  EXPECT_LT(shown, 35);
}
