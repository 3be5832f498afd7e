/*
 * Checks the guns, mortar, barrels and oil from loading to the effect on the target. A typical
 * test launches a ship, reloads, fires, and lets time run until shots or fires have done their
 * work. Shot is taken from the ship's stores when batteries load, so the ammunition counts depend
 * on the order of loading and firing.
 */
#include "sea/weapons/BarrelTrap.h"
#include "sea/weapons/FireOnWater.h"
#include "sea/weapons/Mortar.h"
#include "ships/ShipTest.h"

namespace {

class Gunnery : public ShipTest {
protected:
  /// How far from the origin the first shot to appear comes down.
  float WatchFallOfShot() {
    // The distance is renewed each frame, so the last value before the shot vanishes is the
    // result; if none appears it stays 0. The firing ship must stand at the origin.
    Ref<Projectile> shot;
    RunUntil([&] { return bool(shot = Scene::FindComponent<Projectile>()); });
    float distance = 0;
    for (; shot; RunFrames()) distance = Length(WithY(shot->object->Position(), 0));
    return distance;
  }
};

}  // namespace

TEST_F(Gunnery, ASalvoRipplesAndPassesThroughFriendsToHitTheEnemy) {
  Ship* ship = Launch(eParty::british);
  const Ship* consort = Launch(eParty::british, {30, 0, -5});
  const Ship* enemy = Launch(eParty::spain, {80, 0, -5});
  const CannonBattery& guns = Starboard(*ship);
  EXPECT_EQ(guns.size, 9);
  EXPECT_LT(guns.cannon[0]->delay + 0.4f, guns.cannon[3]->delay);
  // The cast reports the consort, who is the nearest in line, although the balls themselves fly
  // past her.
  EXPECT_EQ(ship->CastFire(batteryDirection::right, 0), consort);
  EXPECT_EQ(ship->CastFire(batteryDirection::left, 0), nullptr);

  Reload(*ship);
  const int shot = ship->GetAmmo(eCargo::ball);
  ship->Fire(batteryDirection::right);
  EXPECT_EQ(ship->GetAmmo(eCargo::ball), shot - 4);
  EXPECT_FALSE(ship->CanFire(batteryDirection::right));
  RunSeconds(4);
  EXPECT_EQ(consort->HullCondition(false), 1);
  EXPECT_LT(enemy->HullCondition(false), 1);
  // The enemy lies to starboard on the same heading, so her port half faces the guns and the other
  // stays whole.
  EXPECT_EQ(enemy->HullCondition(true), 1);
}

TEST_F(Gunnery, EachKindOfShotCarriesAboutAsFarAsTheSightsSay) {
  Ship* ship = Launch(eParty::british);
  for (int ammo : {0, 1, 2, 3, -1}) {
    ship->SetAmmoAll(ammo);
    Reload(*ship);
    // The hull is levelled before each salvo, since any tilt would change the elevation of the
    // guns and so the distance.
    ship->hull->SetLocalRotation(kNoRotation);
    ship->Fire(batteryDirection::right);
    const float range = Starboard(*ship).GetRange();
    EXPECT_NEAR(WatchFallOfShot(), range, 0.4f * range) << ammo;
  }
}

TEST_F(Gunnery, DoubleShotTakesTwoBallsAndLongerToLoad) {
  Ship* ship = Launch(eParty::player);
  ship->mode = eShipMode::guns;
  ship->aiShip->Enable(false);
  ship->FullSail();
  const int shot = ship->GetAmmo(eCargo::ball);
  ship->SetDouble(batteryDirection::right, true);
  // The second ball for each of the four guns is taken at once, before the reload begins.
  EXPECT_EQ(ship->GetAmmo(eCargo::ball), shot - 4);
  const double start = Time::Now();
  Reload(*ship);
  EXPECT_NEAR(Time::Now() - start, 14.3f, 0.1f);

  CargoHold& hold = *ship->manifest->hold;
  // The hold is shrunk to exactly what it carries, leaving no space for the balls coming back out
  // of the guns.
  hold.SetSize(hold.GetTotalWeight());
  ship->UnloadAllAmmo();
  EXPECT_EQ(ship->GetAmmo(eCargo::ball), 100) << "though the hold is full";
}

TEST_F(Gunnery, APeersSalvoOfUnknownShotIsIgnored) {
  CannonBattery& guns = Starboard(*Launch(eParty::british));
  // Kinds 0 to 3 are real, so these are the nearest values on either side.
  for (int kind : {-1, 4}) {
    guns.NetFire({0, 1}, kind, false, false, -1, eParty::player, 0);
    EXPECT_EQ(guns.ammoType, eCargo::ball);
    EXPECT_FALSE(guns.Ready());
  }
}

TEST_F(Gunnery, ABatteryNeverSticksReloadingAfterLosingGuns) {
  Ship* ship = Launch(eParty::british);
  CannonBattery& guns = Starboard(*ship);
  // Hit answers with the index of the gun it removed, or -1 when there is no such gun.
  for (int i = 0; i < 4; ++i) EXPECT_EQ(guns.Hit(i), i);
  EXPECT_EQ(guns.Hit(-1), -1);
  ship->RepairCannons(1);
  EXPECT_EQ(ship->manifest->GetGunsCount(batteryDirection::right), 1);
  Reload(*ship);
  EXPECT_EQ(guns.Fire().size(), 1u);
}

TEST_F(Gunnery, APickupLoadsEmptyBatteries) {
  Ship* ship = Launch(eParty::british, kZero, 0, [](Manifest& papers) { papers.hold->Clear(); });
  EXPECT_TRUE(Starboard(*ship).noAmmo);
  EXPECT_TRUE(ship->AddCargoPickup(eCargo::ball, 20));
  EXPECT_EQ(Starboard(*ship).cannonsCount, 4);
  // Of the 20 balls, 8 go straight into the two broadsides of four guns, leaving 12.
  EXPECT_EQ(ship->GetAmmo(eCargo::ball), 12);

  ship = Launch(eParty::british, {0, 0, 200}, 0, [](Manifest& papers) { papers.hold->Clear(); });
  EXPECT_TRUE(ship->AddCargoPickup(eCargo::chainball, 4));
  // The first four load one side and the next four the other, which shows that the waiting battery
  // also tries again.
  EXPECT_TRUE(ship->AddCargoPickup(eCargo::chainball, 4));
  EXPECT_EQ(ship->GetBattery(batteryDirection::left)->cannonsCount, 4) << "it was set to chain shot already";
}

TEST_F(Gunnery, OnlyAnUpgradedShipHasAMortarAndItReachesItsMarker) {
  EXPECT_FALSE(Launch(eParty::british, {0, 0, -300})->FireMortar());
  Ship* ship = Launch(eParty::british, kZero, 0, [](Manifest& papers) { papers.upgrade.Add(eUpgrade::mortar1); });
  RunSeconds(2);
  ship->MoveMortar();
  EXPECT_EQ(ship->mortarAngle, 315);
  ship->FireMortar();
  ship->FireMortar();
  // The second call finds the mortar empty and costs nothing, so a single shell is gone.
  EXPECT_EQ(ship->GetAmmo(eCargo::explball), 99);
  EXPECT_NEAR(WatchFallOfShot(), 170, 15);
}

TEST_F(Gunnery, ABarrelSparesItsThrowerAndBlowsUpUnderAnyoneElse) {
  Ship* ship = Launch(eParty::british);
  ship->AddAmmo(eCargo::barrelTrap, 1);
  ship->ThrowBarrel();
  RunSeconds(2);
  const Ref<BarrelTrap> barrel = Scene::FindComponent<BarrelTrap>();
  ASSERT_TRUE(barrel && barrel->readySwim);
  const Vec3 place = WithY(barrel->object->Position(), 0);
  EXPECT_NEAR(place.z, -8 - 15, 1.5f);

  // The thrower is put right on top of her own barrel and must leave it unharmed.
  ship->object->SetPosition(place);
  RunSeconds(1);
  EXPECT_TRUE(barrel);
  // She is moved off before the consort arrives, so that the two hulls do not collide and the
  // damage is the barrel's.
  ship->object->SetPosition({200, 0, 0});
  const Ship* consort = Launch(eParty::british, place + kRight);
  RunSeconds(1);
  EXPECT_FALSE(barrel);
  EXPECT_LT(consort->HullCondition(false), 0.8f);
}

TEST_F(Gunnery, OilScorchesTheNearestShipAndBurnsOut) {
  Ship* ship = Launch(eParty::british);
  const Ship* pursuer = Launch(eParty::spain, {12, 0, -28});
  ship->AddAmmo(eCargo::oil, 1);
  ship->ThrowOil();
  RunSeconds(20);
  EXPECT_LT(pursuer->HullCondition(false), 1);
  EXPECT_EQ(ship->HullCondition(false), 1);
  EXPECT_TRUE(RunUntil([] { return !Scene::FindComponent<FireOnWater>(); }, 40));
}

TEST_F(Gunnery, FiringAndChangingSometimesGoesOnToAnotherShot) {
  constexpr int kSalvos = 12;
  Ship* ship = Launch(eParty::british);
  int changes = 0;
  for (int salvo = 0; salvo < kSalvos; ++salvo) {
    // Every round starts again from ball, so each salvo is a separate trial; twelve must show both
    // outcomes.
    ship->SetAmmoAll(0);
    Reload(*ship);
    ship->FireAndChange(batteryDirection::right);
    EXPECT_FALSE(ship->CanFire(batteryDirection::right));
    changes += Starboard(*ship).GetAmmo() != eCargo::ball;
  }
  EXPECT_GT(changes, 0);
  EXPECT_LT(changes, kSalvos);
}
