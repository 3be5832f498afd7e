/*
 * Checks the ship table, manifests, holds, prices and the player's fleet without spawning a ship.
 * Some tests compare the rows of the table with each other, so that new or changed rows must keep
 * its balance. Others change the fleet or a hold step by step and expect exact figures, which
 * depend on the town, the skills and the upgrades set just before.
 */
#include "CareerTest.h"
#include "frame/server/CloudSave_Utils.h"
#include "sea/batteryDirection.h"
#include "state/cargo/Cargo.h"
#include "state/factions/Party.h"
#include "state/fleet/ShipClass.h"
#include "store/shop/GameIAPShop_Callbacks.h"

namespace {

using FleetTest = CareerTest;

TEST_F(FleetTest, TableHasEveryShipThatTheGameNames) {
  for (const int id : {101,  201,  251,  252,  253,  254,  281,  291,  304,  403,  451,  481,  552,  651,  681,  751,
                       781,  851,  881,  882,  951,  952,  953,  981,  982,  1051, 1052, 1053, 1081, 1151, 1181, 1182,
                       1183, 1251, 1281, 1282, 1283, 1285, 1286, 1701, 1981, 2051, 2181, 2481, 2581, 2681, 2781}) {
    EXPECT_TRUE(ShipData::Find(id)) << id;
  }
  EXPECT_TRUE(ShipData::IsCargo(ShipData::GetIDByIndex(0)));
  EXPECT_TRUE(ShipData::IsWhaler(ShipData::GetWhalerShip()));
  EXPECT_EQ(Str::Words(ShipData::hullText).size(), 27u);
  for (int tier = 1; tier <= 6; ++tier)
    EXPECT_EQ(ShipData::GetTierFromTypeID(true, ShipData::GetPremiumShipByTier(tier, 7)), tier);
  // An unknown id yields ship 101 and an error in place of a failure, so a missing row could
  // otherwise pass unnoticed.
  EXPECT_EQ(ShipData::Get(4242).id, 101);
  EXPECT_TRUE(TakeError("Ship id not found: 4242"));
}

TEST_F(FleetTest, EveryNewShipSurvivesTheSaveAndSellsAtALoss) {
  MoveFleetTo(kSpanishTown);
  // The size of the town and the shipSeller skill are set before prices are asked, so the loss
  // must hold with both in force.
  Map::GetLocation(kSpanishTown)->size = eLocSize::capital;
  Player::upgrade.Add(eSkill::shipSeller);
  for (const ShipDataElement& row : ShipData::Rows()) {
    const ManifestPtr ship = Manifest::NewShip(row.id);
    Manifest copy;
    ASSERT_TRUE(copy.LoadFromString(ship->GetSaveString())) << row.id;
    // Comparing the two texts covers whatever the save contains, with no list of fields to
    // maintain here.
    EXPECT_EQ(copy.GetSaveString(), ship->GetSaveString());
    EXPECT_FALSE(ship->IsShipDamaged()) << row.id;
    EXPECT_LT(ship->GetSellPrice(), ship->GetBuyPrice()) << row.id;
  }
}

TEST_F(FleetTest, WarshipsOfAHigherTierAreStronger) {
  for (const ShipDataElement& lesser : ShipData::Rows()) {
    for (const ShipDataElement& greater : ShipData::Rows()) {
      if (!ShipData::IsMilitary(lesser.id) || !ShipData::IsMilitary(greater.id)) continue;
      if (ShipData::GetTierFromTypeID(lesser.id) >= ShipData::GetTierFromTypeID(greater.id)) continue;
      // Strength is hull times the first gun figure: 100 * 10 = 1000 in a lower tier would have to
      // stay below, say, 110 * 12 = 1320 in a higher one. Ships of equal tier are not compared.
      EXPECT_LT(lesser.hull * lesser.guns[0], greater.hull * greater.guns[0]) << lesser.id << " " << greater.id;
    }
  }
}

TEST_F(FleetTest, NoShipCostsMoreThanOneThatBeatsHerInEverything) {
  const auto price = [](const ShipDataElement& row) { return Manifest::NewShip(row.id)->GetBuyPrice(); };
  for (const ShipDataElement& dear : ShipData::Rows()) {
    for (const ShipDataElement& cheap : ShipData::Rows()) {
      // What remains are pairs in which the second ship is strictly cheaper. Cargo ships are
      // excused for their price, and premium ships are not used as the cheaper example.
      if (ShipData::IsCargo(dear.id) || cheap.purpose == eShipPurpose::premium || price(cheap) >= price(dear)) continue;
      const bool fightsBetter = dear.hull * dear.guns[0] > cheap.hull * cheap.guns[0];
      const bool sailsFaster = dear.speed.x > cheap.speed.x || dear.steamSpeed > cheap.steamSpeed;
      const bool turnsTighter = dear.speed.z > cheap.speed.z;
      // One advantage is enough, but a tie is none: a dearer ship that merely equals the cheaper
      // one in everything fails.
      EXPECT_TRUE(fightsBetter || sailsFaster || turnsTighter || dear.cargo > cheap.cargo)
          << dear.id << " " << cheap.id;
    }
  }
}

TEST_F(FleetTest, PickersKeepToTheChartAndRepeatForAShipyard) {
  // The picks are random, so each of the nine charts, 0 to 8, gets over 220 draws.
  for (int draw = 0; draw < 2000; ++draw) {
    const int map = draw % 9;
    const ShipDataElement& trader = ShipData::Get(ShipData::GetCivilShip(map));
    const ShipDataElement& warship = ShipData::Get(ShipData::GetMilitaryShip(map));
    ASSERT_EQ(trader.purpose, eShipPurpose::civil);
    ASSERT_EQ(warship.purpose, eShipPurpose::military);
    ASSERT_LE(std::max(ShipClass::Of(trader.type).shipMap, ShipClass::Of(warship.type).shipMap), map);
  }
  // Equal arguments must give the same ship, or the offer would change between two looks at the
  // same shipyard.
  EXPECT_EQ(ShipData::GetCivilShipForShop(7, 130, 1), ShipData::GetCivilShipForShop(7, 130, 1));
  // The second argument chooses among ships of one type.
  EXPECT_EQ(ShipData::GetMilitaryShipByType(eShipType::frigate, 1), 951);
  EXPECT_EQ(ShipData::GetMilitaryShipByType(eShipType::frigate, 5), 952);
  EXPECT_EQ(ShipData::GetTierFromTypeID(ShipData::GetMilitaryShipByType(eShipType::carrack, 3)), 2);
}

TEST_F(FleetTest, UpgradesAndGunsChangeSpeedAndHold) {
  const ShipDataElement& row = ShipData::Get(304);
  const ManifestPtr ship = Player::AddShip(304);
  EXPECT_FLOAT_EQ(ship->CalcMaxSpeed(row).x, row.speed.x + 0.75f);
  for (const eUpgrade id : {eUpgrade::ram, eUpgrade::stop, eUpgrade::speed, eUpgrade::yard_Sail, eUpgrade::cargo1})
    ship->AddUpgrade(id);
  // The flat 0.75 of the bare ship is gone once these upgrades are fitted. A row speed of 5 gives
  // 5.75 before them and 6.6 after.
  EXPECT_FLOAT_EQ(ship->CalcMaxSpeed(row).x, row.speed.x * 1.32f);

  ship->SetGuns(batteryDirection::left, row.guns[1] - 2);
  // The multiplication has to come first, because 6 / 5 alone is 1 in whole numbers. A row cargo
  // of 200 gives 240 + 30 = 270.
  EXPECT_EQ(ship->hold->GetSize(), row.cargo * 6 / 5 + 30);
  // The port side was left two guns short, so two fit and a third is refused.
  EXPECT_TRUE(ship->AddCannon() && ship->AddCannon());
  EXPECT_FALSE(ship->AddCannon());

  ship->AddUpgrade(eUpgrade::cannonFront);
  EXPECT_TRUE(ship->AddCannon());
  ship->RemoveUpgrade(eUpgrade::cannonFront);
  EXPECT_EQ(ship->GetTotalGunsCount(), row.guns[0] + row.guns[1]) << "chasers go with their fitting";
}

TEST_F(FleetTest, UndermannedShipWearsButNeverSinks) {
  const ManifestPtr ship = Player::AddShip(1251);
  const int hull = ship->hull;
  // Ten hands too few cost ten points of hull in a week, while the sail falls from 5 and stops at
  // 1.
  ship->crew = ShipData::GetMaintanenceCrew(1251) - 10;
  ship->sail = 5;
  Player::WeeklyMaintanence();
  EXPECT_EQ(std::tuple(ship->hull, ship->sail), std::tuple(hull - 10, 1));
  EXPECT_FALSE(Player::manifest[0]->IsShipDamaged());
}

TEST_F(FleetTest, LoopSeesTheWholeFleetWhileItIsRemoved) {
  const ManifestPtr second = Player::AddShip(201);
  const ManifestPtr third = Player::AddShip(304);
  int seen = 0;
  // Removing items inside the loop would spoil the iterators of a plain vector; this list must
  // still show all three ships.
  for (const ManifestPtr& item : Player::manifest) {
    Player::RemoveManifest(item);
    if (++seen == 1) {
      // The last ship moves into the gap, so the third now stands before the second.
      EXPECT_EQ(Player::manifest.ToVector(), (Fleet::Items{third, second}));
    }
  }
  EXPECT_EQ(seen, 3);
  // An empty fleet still converts to true, which keeps it distinct from having no fleet at all.
  EXPECT_TRUE(Player::manifest && Player::manifest.empty());
}

TEST_F(FleetTest, ScreensStepThroughShipsAndTheWarehouse) {
  MoveFleetTo(0);
  const ManifestPtr a = Player::manifest[0];
  const ManifestPtr warehouse = AddBuilding(eBuilding::Warehouse);
  AddBuilding(eBuilding::Farm);
  const ManifestPtr b = Player::AddShip(201);
  // The farm sits in the same list and base but is not among the answers.
  EXPECT_EQ(Player::GetNextManifestInThisBase(nullptr, nullptr), a);
  EXPECT_EQ(Player::GetNextManifestInThisBase(b, a), warehouse);
  EXPECT_EQ(Player::GetNextManifestInThisBase(warehouse, b), a);
  EXPECT_EQ(Player::GetPrevManifestInThisBase(a, nullptr), b);

  Player::ChangeShipOrder(a, b);  // Neither is in the scene.
  EXPECT_EQ(Player::manifest[0], b);

  b->hold->Add(eCargo::rum, 10);
  warehouse->hold->Add(eCargo::rum, 25);
  // Ship b gives all her 10 and the warehouse the other 20, which leaves it 5 of 25.
  EXPECT_EQ(Player::ClearCargoInAllShips(eCargo::rum, 30), 30);
  EXPECT_EQ(warehouse->hold->GetCount(eCargo::rum), 5);
}

TEST_F(FleetTest, ShipUidsStayUniqueAfterDaysOfPlay) {
  // At three million seconds a float moves in steps of a quarter second, too coarse to tell apart
  // ships added in quick succession. The set drops equal uids, so its size reveals any repeat.
  Time::Set(3e6, 3e6);
  std::set<int> uids;
  for (int i = 0; i < 200; ++i) uids.insert(Player::AddShip(101)->uid);
  EXPECT_EQ(uids.size(), 200u);
}

TEST_F(FleetTest, HoldTakesWhatFitsAndGivesMissionGoodsFirst) {
  CargoHold hold;
  hold.Init(300);
  EXPECT_EQ(hold.AddToMission(eCargo::wood, 3), 0);
  // Add returns what found no room: 4 of the 9 go in beside the 3 mission loads.
  EXPECT_EQ(hold.Add(eCargo::wood, 9), 5);
  // The four taken are the 3 mission loads and then one of the 4 ordinary ones.
  hold.Add(eCargo::wood, -4);
  EXPECT_EQ(std::tuple(hold.GetMissionHold(eCargo::wood), hold.GetHold(eCargo::wood)), std::tuple(0, 3));
  // The wood aboard already outweighs the smaller hold, so not one ball fits. Taking out more than
  // is there afterwards empties the hold and does not go below zero.
  hold.SetSize(50);
  EXPECT_EQ(hold.Add(eCargo::ball, 5), 5);
  hold.Add(eCargo::wood, -10);
  EXPECT_EQ(hold.GetTotalWeight(), 0);
}

TEST_F(FleetTest, PricesFollowTownMonthAndSkills) {
  MoveFleetTo(kSpanishTown);
  const auto prices = [](eCargo good) { return std::pair(Cargo::BuyPrice(good), Cargo::SellPrice(good)); };
  EXPECT_EQ(prices(eCargo::rum), std::pair(20, 11));
  EXPECT_EQ(prices(eCargo::cannon), std::pair(21, 15));
  Player::cheapCargo = eCargo::rum;
  EXPECT_EQ(prices(eCargo::rum), std::pair(11, 6));
  // Rum is now both the cheap and the expensive cargo, and the expensive one prevails.
  Player::expensiveCargo = eCargo::rum;
  EXPECT_EQ(prices(eCargo::rum), std::pair(25, 16));

  Player::upgrade.Add(eSkill::merchant1);
  Player::upgrade.Add(eSkill::merchant2);
  Player::AddReputation(20, eParty::spain);
  // Skills and reputation narrow the gap from 25 and 16 to 24 and 18, still without profit from
  // buying and selling on the spot.
  EXPECT_EQ(prices(eCargo::rum), std::pair(24, 18));
  EXPECT_EQ(prices(eCargo::ball), std::pair(1, 1));
  Player::day = 299;
  EXPECT_EQ(Cargo::GetEventExpensiveCargo(), eCargo::tobacco);
}

TEST_F(FleetTest, ShopIsRestockedOnlyAfterAVoyage) {
  MoveFleetTo(kSpanishTown);
  CargoHold shop;
  shop.StartShop();
  EXPECT_EQ(shop.GetCount(eCargo::cannon), 0);
  EXPECT_EQ(shop.GetCount(eCargo::wood), 61);
  shop.ClearCargo(eCargo::wood);
  // Opening the shop again during the same stay must not refill what was bought out.
  shop.StartShop();
  EXPECT_EQ(shop.GetCount(eCargo::wood), 0);
  MoveFleetTo(kBritishTown);
  shop.StartShop();
  EXPECT_EQ(shop.GetCount(eCargo::wood), 61);
}

TEST_F(FleetTest, CountsTheLargestBaseAndTheShipsBoughtForMoney) {
  Player::maxBaseArea = 1;
  // Area 2 has the most farms, four, but lies beyond maxBaseArea, so the three in area 1 are the
  // answer.
  for (const int area : {0, 1, 1, 1, 2, 2, 2, 2}) AddBuilding(eBuilding::Farm)->area = area;
  EXPECT_EQ(Player::GetMaxHousesCountInBase(), 3);

  // Each log entry is an encoded "sku|store|receipt", and the prefix of the sku tells the ship
  // from the gold.
  for (const std::string& sku : {GameIAPShop_Callbacks::prefix_ship + "1282", GameIAPShop_Callbacks::prefix + "gold"})
    Player::inAppPurchasesLog.push_back(CloudSave_Utils::EncodeBase64(sku + "|GOOGLE|receipt"));
  EXPECT_EQ(Player::CountPurchasedInAppShips(), 1);
}

TEST_F(FleetTest, APremiumShipOfAClassIsOfThatClass) {
  const ShipDataElement& known = ShipData::Get(1282);
  for (int roll = 0; roll < 8; ++roll) {
    const ShipDataElement& drawn = ShipData::Get(ShipData::GetPremiumShipByType(known.type, roll));
    EXPECT_EQ(std::tuple(drawn.type, drawn.purpose), std::tuple(known.type, eShipPurpose::premium));
  }
}

TEST_F(FleetTest, EveryPartyHasAName) {
  for (const eParty party : EnumValues<eParty>()) {
    // The loop also yields num, which is passed over as it needs no name.
    if (party == eParty::num) continue;
    // A text that begins with tParty_ is taken as a name that was not found.
    EXPECT_FALSE(Party::GetName(party).starts_with("tParty_")) << EnumName(party);
  }
}

}  // namespace
