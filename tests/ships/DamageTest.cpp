/*
 * Checks what a hit costs a ship and what becomes of her once she is beaten, holed, aground or
 * burning. Tests launch ships, apply damage through Strike, HitCrew or a collision zone, and read
 * the result from her manifest, which keeps the two halves of the hull apart. Later stages such as
 * rolling over, sinking and releasing cargo need simulated time. Counters on Player and
 * ShipsManager are static and shared by the ships of a test.
 */
#include "sea/weapons/FireOnWater.h"
#include "ships/ShipTest.h"
#include "ships/Ship_Collision.h"

using Damage = ShipTest;

TEST_F(Damage, RoundShotCostsHullCanvasAndMenWhereItLands) {
  Ship* ship = Launch(eParty::spain);
  // Sail has to be set first, because furled canvas takes a tenth of the loss and the 2 expected
  // below would shrink to 0.2.
  ship->FullSail();
  RunFrames();
  const Manifest& papers = *ship->manifest;
  const int hull = papers.hull, sail = papers.sail, crew = papers.crew;
  Strike(*ship, 20, hpType::hull);
  EXPECT_EQ(papers.hull, hull - 20);
  EXPECT_EQ(papers.hullLeft, hull);
  EXPECT_EQ(papers.sail, sail - 2);
  EXPECT_EQ(papers.sailBack, sail);
  EXPECT_EQ(papers.crew, crew - 2);
  // The hit books 20 for the hull, 2 for the sail and 2 for the crew.
  EXPECT_EQ(Player::missionDamage, 24);
  EXPECT_EQ(ship->GetHP(hpType::hull), hull - 20);
  EXPECT_EQ(ship->GetHP(hpType::sail), sail - 2);
  EXPECT_EQ(ship->GetHP(hpType::crew), crew - 2);

  // Far more is offered than the 20 lost, and the repair stops at the full hull.
  ship->RepairHull(false, 1000);
  EXPECT_EQ(papers.hull, hull);
  Ship::SetImmune(true);
  Strike(*ship, 20, hpType::hull);
  EXPECT_EQ(papers.hull, hull);
}

TEST_F(Damage, NothingIsLearntFromAShipThatHeHasGivenUp) {
  Ship* ship = Launch(eParty::whiteFlag);
  ship->SetPartyBeforWhiteFlag(eParty::player);
  Strike(*ship, 20, hpType::hull);
  EXPECT_EQ(Player::missionDamage, 0);
}

TEST_F(Damage, ZonesFilterTheKindOfShot) {
  Ship* ship = Launch(eParty::spain);
  const int hull = ship->manifest->hull, sail = ship->manifest->sail;
  CannonBall::hitPos = {3, 1, 1};
  // A sail shot that meets the hull zone costs nothing at all, so the 3 lost below come from the
  // second hit alone: 300, then 30, then 3.
  ship->hull->Find("HullZone")->Require<Ship_Collision>().Hit(50, hpType::sail, eParty::british);
  // A tenth for canvas, and a tenth again because it is furled.
  ship->hull->Find("SailZone")->Require<Ship_Collision>().Hit(300, hpType::hull, eParty::british);
  EXPECT_EQ(ship->manifest->hull, hull);
  EXPECT_EQ(ship->manifest->sail, sail - 3);
}

TEST_F(Damage, FractionsAddUp) {
  int total = 0;
  // Each call returns a whole number, so the fraction has to be carried by the average: 2000 times
  // 2.3 is 4600, whereas plain rounding down would give 4000.
  for (int i = 0; i < 2000; ++i) total += Ship::ProcessDamage(2.3f);
  EXPECT_NEAR(total, 4600, 80);
}

TEST_F(Damage, ABeatenCrewStrikesOrBurnsHer) {
  const struct {
    eParty party;
    bool openWorld;
    bool burns;
  } cases[] = {{eParty::spain, false, false},
               {eParty::pirate3, false, true},
               {eParty::pirate3, true, false},
               {eParty::smugglers, true, true}};
  float x = 0;
  for (const auto& [party, openWorld, burns] : cases) {
    SCOPED_TRACE(EnumName(party));
    Player::openWorld = openWorld;
    Ship* ship = Launch(party, {x += 200, 0, 0});
    // This leaves one hand more than the minimum, so the next loss of a single man is the one that
    // beats her.
    ship->HitCrew(float(ship->manifest->crew - ShipData::GetMinCrew(kKetch) - 1), false, eParty::british);
    EXPECT_EQ(ship->party, party);
    ship->HitCrew(1, false, eParty::british);
    EXPECT_EQ(ship->sinking, burns);
    EXPECT_EQ(ship->party, burns ? party : eParty::whiteFlag);
    // The white flag hides her party but does not erase it.
    EXPECT_EQ(ship->TrueParty(), party);
  }
  EXPECT_EQ(ShipsManager::shipsSetFireAfterCrewDied, 2);
  EXPECT_EQ(Scene::FindComponents<FireOnWater>().size(), 2u);
  EXPECT_TRUE(Player::pirateFlags.HasFlag(eParty::pirate3));
}

TEST_F(Damage, SheRollsOverSinksAndLeavesHerCargo) {
  // A Ref turns empty when its object is destroyed, which is how the waits below notice that wreck
  // and cargo are gone.
  const Ref<Ship> ship = Launch(eParty::spain);
  Strike(*ship, 1000, hpType::expl);
  EXPECT_FALSE(ShipsManager::IsEnemyShipInArea());
  RunSeconds(5.5f);
  EXPECT_LT(ship->hull->Right().y, -0.2f) << "the holed side goes down";
  EXPECT_FALSE(ShipsManager::FindNearestShip(kZero, 100));

  RunSeconds(1);
  // The floating cargo is itself a ship under the white flag, so the ordinary search finds it.
  const Ref<Ship> cargo = ShipsManager::FindNearestShip(kZero, 100);
  ASSERT_TRUE(cargo);
  EXPECT_EQ(cargo->party, eParty::whiteFlag);
  EXPECT_EQ(cargo->manifest->hold->GetFreeSpace(), 500);
  EXPECT_TRUE(RunUntil([&] { return !ship; }, 40));
  EXPECT_TRUE(RunUntil([&] { return !cargo; }, 300));
}

TEST_F(Damage, ThePlayersBeatenShipLeavesTheFleet) {
  Ship* ship = Launch(eParty::player);
  Player::AddManifest(ship->manifest);
  ship->HitCrew(1000, false, eParty::spain);
  EXPECT_EQ(ship->party, eParty::whiteFlag);
  // A negative index means the manifest is no longer in the fleet.
  EXPECT_LT(Player::FindManifestIndex(ship->manifest), 0);
}

TEST_F(Damage, AReefHolesHerAndDoesNotHoldUpTheWreck) {
  Build(R"(<Object tag="ColReef" layer="Reefs" pos="2 -5 60"><BoxCollider size="40 6 10"/></Object>)");
  const Ref<Ship> ship = Launch(eParty::spain);
  ship->aiShip->Enable(false);
  ship->FullSail();
  // Each half counts 1 when whole, so a sum below 2 means that either side has been holed.
  ASSERT_TRUE(RunUntil([&] { return ship->HullCondition(true) + ship->HullCondition(false) < 2; }, 40));
  // The holed side has lost five times 0.07 and stands near 0.65.
  EXPECT_NEAR(std::min(ship->HullCondition(true), ship->HullCondition(false)), 1 - 5 * 0.07f, 0.05f);
  EXPECT_TRUE(RunUntil([&] { return ship->IsAground(); }, 5));

  // The second reef tops out at -9 and spreads wide beneath her, so the wreck meets it on the way
  // down.
  Build(R"(<Object tag="ColReef" layer="Reefs" pos="0 -12 40"><BoxCollider size="200 6 200"/></Object>)");
  Strike(*ship, 1000, hpType::expl);
  EXPECT_TRUE(RunUntil([&] { return !ship; }, 45));
}

TEST_F(Damage, RammingHurts) {
  Ship* rammer = Launch(eParty::british);
  const Ship* victim = Launch(eParty::spain, {0, 0, 70}, 90);
  rammer->aiShip->Enable(false);
  rammer->FullSail();
  const auto hullLeft = [&] {
    // All four halves are added up because it does not matter which ship or side suffers.
    return rammer->manifest->hull + rammer->manifest->hullLeft + victim->manifest->hull + victim->manifest->hullLeft;
  };
  const int before = hullLeft();
  EXPECT_TRUE(RunUntil([&] { return hullLeft() < before; }, 40));
}

TEST_F(Damage, TheCargoOfABurntShipSurfacesClearOfTheFire) {
  Launch(eParty::smugglers)->HitCrew(1000, false, eParty::british);
  RunSeconds(45);
  const Ship* cargo = ShipsManager::FindNearestShip(kZero, 100);
  ASSERT_TRUE(cargo);
  // A cargo that had surfaced in the flames would already have lost some of its hull.
  EXPECT_EQ(cargo->HullCondition(true) + cargo->HullCondition(false), 2);
}

TEST_F(Damage, ShipsThatMeetBowToBowComeFreeByThemselves) {
  Ship* ship = Launch(eParty::player, kZero, 90);
  // Headings 90 and -90 point the two at each other across 30 units; with their steering off,
  // nothing but the collision handling can part them.
  Ship* other = Launch(eParty::player, {30, 0, 0}, -90);
  for (Ship* each : {ship, other}) {
    each->aiShip->Enable(false);
    each->FullSail();
  }
  RunSeconds(15);
  EXPECT_GT(ship->currentSpeed, 2);
  EXPECT_GT(other->currentSpeed, 2);
}
