/*
 * Drives the harbour screens for repairs, upgrades, skills, trade in ships and recycling, and
 * checks what they do to gold, skill points, ships and holds. A test usually puts the player in
 * port with Arrive, sets the shared Player state, opens a screen and calls its handlers or clicks
 * a node of its tree. Where a test changes a ship behind an open screen, it calls SetManifest or
 * ShowTree before the next press. Sums such as 1000 - 35 rest on the 1000 gold in the purse on
 * arrival.
 */
#include "PortTest.h"
#include "harbour/repairs/Ship_UI_Repairs.h"
#include "harbour/shipbook/Window_ShipBook.h"
#include "harbour/shipyard/Ship_UI_BuyMap.h"
#include "harbour/shipyard/Ship_UI_BuyShip.h"
#include "harbour/shipyard/Ship_UI_Recycle.h"
#include "harbour/shipyard/Ship_UI_UpgradeButton.h"
#include "harbour/shipyard/Ship_UI_Upgrades.h"
#include "harbour/shipyard/Window_ShipPlans.h"
#include "harbour/skills/Ship_UI_SkillButton.h"
#include "harbour/skills/Ship_UI_Skills.h"
#include "harbour/skills/Window_UI_change_SP.h"
#include "ships/Ship.h"
#include "state/cargo/Cargo.h"
#include "state/fleet/ShipData.h"
#include "store/shop/GameIAPShop.h"
#include "store/shop/GameIAPShop_Callbacks.h"
#include "ui/text/Trl.h"

namespace {

class ShipyardTest : public PortTest {
protected:
  static constexpr int kCartagena = 106;

  // Selects a node as a click would: the tree entry is looked up by its id, and the event goes to
  // its child called "Node". The purchase itself is a separate call, UpgradeNow.
  static void ClickNode(Component& screen, std::string_view id) {
    screen.object->FindDescendant(id)->Find("Node")->Send("Click");
  }
};

// The ketch lacks 10 points on each side and one gun. The price of 50 fits 20 points at 2 gold
// plus 10 for the gun, and the discount of 15 is 30 percent of it, which leaves 35 to pay.
TEST_F(ShipyardTest, FullRepairCreditsTheDiscountFirstAndStopsWithTheGold) {
  const ManifestPtr ship = Arrive(0, {kKetch}, {eBuilding::Shipyard});
  Player::GetShipyardManifestInThisBase()->b_level = 3;
  ship->hull = ship->hullLeft = 34;
  ship->ship->RemoveOneCannon();
  auto& screen = Open<Ship_UI_Repairs>();
  EXPECT_EQ(screen.statusHull->text, "Hull  34/34/44");
  EXPECT_EQ(screen.fullRepairPrice->text, "Full repair: 50 - 15");
  screen.OnFullRepair();
  EXPECT_EQ(ship->hull + ship->hullLeft, 88);
  EXPECT_EQ(Player::gold, 1000 - 35);

  // Only the hull is damaged this time, so the repair costs 40 with 12 off. The discount of 12 and
  // the purse of 22 make 34, enough for 17 points: 8 go to one side and 9 to the left, giving 42
  // and 43.
  ship->hull = ship->hullLeft = 34;
  Player::SetGold(22);
  // The hull was changed directly, so the screen is given the ship again before it repairs.
  screen.SetManifest(ship);
  screen.OnFullRepair();
  EXPECT_EQ(Player::gold, 0);
  EXPECT_EQ(ship->hull, 42);
  EXPECT_EQ(ship->hullLeft, 43) << "a tie goes to the left";
}

TEST_F(ShipyardTest, LostGunsAreMountedAtTenApiece) {
  const ManifestPtr ship = Arrive(kMaracaibo, {kKetch});
  // The test means something only while cannon is the dear cargo of the current event: the
  // shipyard must still charge 10 a gun, whatever the market asks.
  ASSERT_EQ(Cargo::GetEventExpensiveCargo(), eCargo::cannon);
  for (int gun = 0; gun < 3; ++gun) ship->ship->RemoveOneCannon();
  auto& screen = Open<Ship_UI_Repairs>();
  // One press mounts one gun, from 5 to 6 of 8. The full repair and the further press must end at
  // 8 guns for 30 gold in all, so nothing is charged beyond the three that were lost.
  screen.OnRepairGuns();
  EXPECT_EQ(screen.statusGuns->text, "Guns  6/8");
  screen.OnFullRepair();
  screen.OnRepairGuns();
  EXPECT_EQ(ship->GetTotalGunsCount(), 8);
  EXPECT_EQ(Player::gold, 970);
}

TEST_F(ShipyardTest, AnUpgradeIsPaidOnceAndOnlyInTheOrderOfTheTree) {
  const ManifestPtr ship = Arrive(kMaracaibo, {kKetch});
  auto& screen = Open<Ship_UI_Upgrades>();
  // hp2 is chosen while hp1 is still missing, so the press must leave the purse alone.
  ClickNode(screen, "hp2");
  screen.UpgradeNow();
  EXPECT_EQ(Player::gold, 1000);

  screen.ShowTree();
  ClickNode(screen, "hp1");
  // The second press finds hp1 already fitted; 52 gold may leave the purse once, not twice.
  screen.UpgradeNow();
  screen.UpgradeNow();
  EXPECT_EQ(Player::gold, 1000 - 52);

  ClickNode(screen, "hp2");
  // The order of the tree now allows hp2, so the lack of gold is the one thing left to refuse it.
  Player::SetGold(1);
  screen.UpgradeNow();
  EXPECT_FALSE(ship->upgrade.Has(eUpgrade::hp2));

  // Fitting hp2 past the screen makes hp1 the base of another upgrade. Removing hp1 must then be
  // refused, or hp2 would stand without what it needs.
  ship->AddUpgrade(eUpgrade::hp2);
  screen.ShowTree();
  ClickNode(screen, "hp1");
  screen.RemoveUpgrade();
  EXPECT_TRUE(ship->upgrade.Has(eUpgrade::hp1));
}

TEST_F(ShipyardTest, TheTreesAreWholeAndNoShipIsCutOffFromAnUpgrade) {
  Arrive(kMaracaibo, {kKetch});
  // Sets keep each id once, so two nodes that share an id would make the counts at the end too
  // small.
  std::set<int> upgrades, skills;
  for (const auto* node : Scene::FindComponents<Ship_UI_UpgradeButton>(true)) {
    upgrades.insert(int(node->id));
    EXPECT_TRUE(Trl::Has(fmt::format("tUpgradeD{}", int(node->id))));
    for (const ShipDataElement& type : ShipData::Rows()) {
      // If a ship type blocks the previous upgrade, it must block this one as well. Otherwise the
      // tree would offer a step whose condition that ship can never meet.
      EXPECT_TRUE(type.HasBlockedUpgrade(node->id) || !type.HasBlockedUpgrade(node->previous)) << type.id;
    }
  }
  for (const auto* node : Scene::FindComponents<Ship_UI_SkillButton>(true)) {
    skills.insert(int(node->id));
    EXPECT_TRUE(Trl::Has(fmt::format("tSkillD{}", int(node->id))));
  }
  EXPECT_EQ(upgrades.size(), 27u);
  EXPECT_EQ(skills.size(), 29u);
}

TEST_F(ShipyardTest, RepeatedPressesNeitherSpendNorMakeSkillPoints) {
  Arrive(kMaracaibo, {kKetch});
  Player::skillPoints = 2;
  auto& screen = Open<Ship_UI_Skills>();
  ClickNode(screen, "leader1");
  // Buying and cancelling once must come out even, at the 2 points held before.
  screen.UpgradeNow();
  screen.CancelUpgrade();
  EXPECT_EQ(Player::skillPoints, 2);

  screen.ShowTree();
  ClickNode(screen, "hooks");
  // Two presses on hooks spend one point, from 2 to 1, and two cancellations give one back. A
  // second refund would make 3 points out of 2.
  screen.UpgradeNow();
  screen.UpgradeNow();
  EXPECT_EQ(Player::skillPoints, 1);
  screen.CancelUpgrade();
  screen.CancelUpgrade();
  EXPECT_EQ(Player::skillPoints, 2);
  EXPECT_FALSE(Player::upgrade.Has(eSkill::hooks));
}

TEST_F(ShipyardTest, TheKitRateFallsToItsFloor) {
  Arrive(kMaracaibo, {kKetch});
  Player::day = 1;
  Player::skillPoints = 4;
  Player::special.SetRepairKitCount(0);
  auto& window = Open<Window_UI_change_SP>();
  // There are five presses for four points, so the last has nothing to exchange. The four give 4,
  // 3, 2 and 2 kits: the rate drops by one until it reaches 2 and stays there.
  for (int press = 0; press < 5; ++press) window.ChangeForRK();
  EXPECT_EQ(Player::special.GetRepairKitCount(), 4 + 3 + 2 + 2);
  EXPECT_EQ(Player::skillPoints, 0);
}

TEST_F(ShipyardTest, NobodyBuysSkillPointsToHaveHisKitsForLess) {
  Arrive(kMaracaibo, {kKetch});
  Player::day = 1;
  Player::skillPoints = 1;
  Player::special.SetRepairKitCount(0);
  const IAPShopItem& points = *GameIAPShop_Callbacks::FindProduct(GameIAPShop_Callbacks::prefix_skill + "5");
  // The purchase adds to the earned point already held. That one is exchanged first, at the full 4
  // kits, and what was bought brings 5 more, one a point, for a total of 9.
  GameIAPShop_Callbacks::OnPurchasedItem(points, "BUY", true);
  auto& window = Open<Window_UI_change_SP>();
  window.ChangeForRK();
  EXPECT_EQ(Player::special.GetRepairKitCount(), 4) << "for the one that he has earned";
  while (Player::skillPoints > 0) window.ChangeForRK();
  EXPECT_EQ(Player::special.GetRepairKitCount(), 4 + 5);
}

// Buys each eligible product in the store and turns it back into gold by the best way open to the
// player. The proceeds may not exceed the gold that the same product stands for, or buying and
// selling in turn would be a source of gold.
TEST_F(ShipyardTest, WhatGoldHasBoughtIsNeverSoldForMore) {
  // Nowhere does a ship fetch more than in a capital, and nobody gets more for her than a beginner.
  Arrive(kCartagena, {kKetch});
  Player::hour = 6;
  Player::level = 1;
  Player::upgrade.Add(eSkill::shipSeller);
  auto& skills = Open<Ship_UI_Skills>();
  auto& window = Open<Window_UI_change_SP>();
  std::vector<IAPShopItem> registered;
  GameIAPShop_Callbacks::FillAllIAPShopItems(registered);
  for (const IAPShopItem& listed : registered) {
    const IAPShopItem& product = *GameIAPShop_Callbacks::FindProduct(listed.sku);
    const bool isGold = product.sku.starts_with(GameIAPShop_Callbacks::prefix_gold);
    // Gold itself is no detour, a product without a callback delivers nothing here, and one
    // already owned cannot be bought again.
    if (!product.purchaseItemCallback || isGold || GameIAPShop_Callbacks::IsOwned(product.sku)) continue;
    // The fleet is counted before the purchase, so a larger count afterwards shows that the
    // product was a ship.
    const size_t fleet = Player::GetShipsManifestsInArea(kCartagena).size();
    // With an empty purse, whatever gold is found later came from this product.
    Player::SetGold(0);
    ASSERT_TRUE(GameIAPShop_Callbacks::OnPurchasedItem(product, "BUY", true)) << product.sku;
    if (Player::skillPoints > 0) {
      // It makes no earned point of a bought one.
      ClickNode(skills, "hooks");
      skills.UpgradeNow();
      ClickNode(skills, "hooks");
      skills.CancelUpgrade();
    }
    while (Player::skillPoints > 0) window.ChangeForGold();
    int proceeds = Player::GetGold();
    if (const auto ships = Player::GetShipsManifestsInArea(kCartagena); ships.size() > fleet)
      proceeds += ships.back()->GetSellPrice();
    EXPECT_LE(proceeds, GameIAPShop::GetSkuInappsForGoldPrice(product.sku)) << product.sku;
  }
  Player::SetGold(0);
  Player::skillPoints = 1;
  // The point was set directly, so the window is closed and opened again before the exchange.
  window.object->SetActive(false);
  window.object->SetActive(true);
  window.ChangeForGold();
  EXPECT_EQ(Player::GetGold(), 1500) << "an earned one keeps its rate";
}

TEST_F(ShipyardTest, NoPortSellsTwoChartsRunningAndNoneBeyondTheLast) {
  Arrive(kMaracaibo, {kKetch});
  // lastPort is static and outlives a screen, so a value left by an earlier test could refuse the
  // first chart.
  Ship_UI_BuyMap::lastPort = -1;
  auto& seller = Open<Ship_UI_BuyMap>();
  seller.BuyMap();
  // A new visit to the same port does not lift the refusal: one chart for 200 gold is sold, and
  // the button disappears.
  Player::BeginVisit();
  seller.BuyMap();
  EXPECT_EQ(Player::maxMap, 1);
  EXPECT_EQ(Player::gold, 800);
  EXPECT_FALSE(seller.button->IsActive());

  // Another port and a full purse remove the other grounds for refusal, so only the last chart,
  // number 7, stops this sale.
  Player::area = kCartagena;
  Player::maxMap = 7;
  Player::SetGold(100000);
  seller.BuyMap();
  EXPECT_EQ(Player::maxMap, 7);
}

TEST_F(ShipyardTest, TheDealerKeepsAShipUntilSheIsPaidFor) {
  Arrive(kMaracaibo, {kKetch});
  auto& dealer = Open<Ship_UI_BuyShip>();
  Player::SetGold(0);
  // Without gold the ship must stay in her slot, not vanish from the offer unpaid.
  dealer.OnBuyShip(0);
  EXPECT_TRUE(dealer.shipSlot[0]->IsActive());

  Player::SetGold(100000);
  dealer.OnBuyShip(0);
  // The second press meets a slot already sold. The fleet grows from 1 to 2, not to 3, though
  // there is gold left.
  dealer.OnBuyShip(0);
  EXPECT_EQ(Player::GetNumberOfShipsInArea(kMaracaibo), 2);
  EXPECT_FALSE(dealer.object->IsActive());
}

TEST_F(ShipyardTest, BuildingNeedsACompletePlanAndTheGold) {
  Arrive(0, {kKetch}, {eBuilding::Shipyard});
  // The list holds pairs of ship type and percent. The frigate's plan at 99 is refused in spite of
  // 100000 gold; the ketch's at 100 may be built.
  Player::shipPlans = {kKetch, 100, kFrigate, 99};
  auto& plans = Open<Window_ShipPlans>();
  Player::SetGold(100000);
  plans.BuildShip(kFrigate);
  // The gold covers one ketch with 5 to spare, so a second press can neither build nor charge
  // again.
  Player::SetGold(ShipData::Get(kKetch).GetBuildPrice() + 5);
  plans.BuildShip(kKetch);
  plans.BuildShip(kKetch);
  EXPECT_EQ(Player::GetNumberOfShipsInArea(0), 2);
  EXPECT_TRUE(Str::Contains(plans.descriptionText->text, "no more than 2 ships")) << plans.descriptionText->text;
}

TEST(PlanPricesTest, BuildPricesAndOfficeTerms) {
  // The prices are compared to the coin: 1000 and 850 would be as wrong here as any other figure.
  EXPECT_EQ(BuildPriceAt(1, 1000), 999);
  EXPECT_EQ(BuildPriceAt(3, 1000), 900);
  EXPECT_EQ(BuildPriceAt(4, 1000), 849);
  const auto terms = PlanDevelopment::Quote({.percentHeld = 40, .buildPrice = 1000, .tier = 3, .officeSaving = 10});
  EXPECT_EQ(terms.cost, 1080);
  EXPECT_EQ(terms.percentPerDay, 5);
  // The 60 percent still missing, at 5 a day, take 12 days.
  EXPECT_EQ(terms.days, 12);
}

TEST_F(ShipyardTest, AShipIsBrokenUpOnlyWhenHerGoodsFitTheWarehouse) {
  Arrive(0, {kKetch, kKetch}, {eBuilding::Warehouse, eBuilding::Shipyard});
  Player::GetShipyardManifestInThisBase()->b_level = 3;
  CargoHold& warehouse = *Player::GetWarehouseManifestInThisBase()->hold;
  warehouse.Clear();
  // Ten places would hold the 8+2 wood alone, but sailcloth and guns come with it. The ship must
  // stay whole when her goods do not all fit.
  warehouse.SetSize(10);
  auto& screen = Open<Ship_UI_Recycle>();
  EXPECT_EQ(screen.valueWood->text, "8+2");
  screen.OnRecycle();
  EXPECT_EQ(Player::GetNumberOfShipsInArea(0), 2);

  warehouse.SetSize(5000);
  screen.OnRecycle();
  EXPECT_EQ(Player::GetNumberOfShipsInArea(0), 1);
  // The bonus is delivered too: 8+2 on the screen becomes 10 wood in the warehouse.
  EXPECT_EQ(warehouse.GetCount(eCargo::wood), 10);
}

TEST_F(ShipyardTest, NoShipFromTheEmporiumIsWorthMoreInPieces) {
  constexpr int kThreeDecker = 1281, kMonthOfScarceTimber = 30;
  const ManifestPtr ship = Arrive(0, {kThreeDecker}, {eBuilding::Warehouse, eBuilding::Shipyard, eBuilding::Shop});
  Player::GetShipyardManifestInThisBase()->b_level = 6;
  Player::day = kMonthOfScarceTimber;
  Player::upgrade.Add(eSkill::merchant2);
  ship->AddUpgrade(eUpgrade::hp1);
  ship->AddUpgrade(eUpgrade::hp2);
  auto& screen = Open<Ship_UI_Recycle>();
  EXPECT_EQ(screen.valueWood->text, "184+92");
  // The same ship is now marked as bought and shown afresh, so that the screen works out her yield
  // under that mark before it is compared with her price in gold.
  ship->inAppPurchaseInfo = "BUY";
  screen.SetManifest(ship);
  const auto value = [](const Text* count, eCargo good) {
    return *Str::ParseInt(count->text) * Cargo::SellPrice(good);
  };
  EXPECT_LT(value(screen.valueWood, eCargo::wood) + value(screen.valueSailcloth, eCargo::sailCloth) +
                value(screen.valueGuns, eCargo::cannon),
            GameIAPShop::GetSkuInappsForGoldPrice(GameIAPShop_Callbacks::prefix_ship + std::to_string(kThreeDecker)));
}

TEST_F(ShipyardTest, TheBookListsTheSpecialTypesInTheirPlaces) {
  const auto lists = [](eShipPurpose list, int id) {
    const auto ships = ShipBookItem::FillShipsList(list);
    return std::any_of(ships.begin(), ships.end(), [&](const ShipBookItem& ship) { return ship.id == id; });
  };
  EXPECT_TRUE(lists(eShipPurpose::premium, 1701));
  EXPECT_TRUE(lists(eShipPurpose::civil, 1701));
  EXPECT_FALSE(lists(eShipPurpose::military, 1701));
  EXPECT_FALSE(lists(eShipPurpose::premium, 881));
  EXPECT_FALSE(lists(eShipPurpose::premium, 291)) << "she has no name in the store";
}

TEST_F(ShipyardTest, AnEmptyListOfTheBookShowsNothingAndGivesTheFleetBack) {
  const ManifestPtr ship = Arrive(kMaracaibo, {kKetch});
  auto& book = Open<Window_ShipBook>();
  book.OnSwitchShipsType(eShipPurpose::cargo);
  // The switch to another list takes time; the presses come after it has ended, when the list is
  // empty and no ship is on show.
  RunSeconds(1.2f);
  book.OnNextShip();
  book.OnConfirmBuy();
  EXPECT_EQ(book.textName->text, "");
  book.OnClose();
  // The same single manifest must come back, with no ship from the book left in the fleet.
  EXPECT_EQ(Player::GetShipsManifestsInArea(kMaracaibo), std::vector{ship});
}

}  // namespace
