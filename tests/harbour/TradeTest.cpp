/*
 * Checks how an amount is chosen in the shop and the cargo exchange, and what reaches the holds,
 * the crews, the purse and the save. A press such as BuyCargo or MoveCrew1 opens the helper and
 * proposes moveAmount, which the keypad can change; the Proceed call then carries out the deal. In
 * these screens m1 and m2 are the two sides of it.
 */
#include "PortTest.h"
#include "engine/input/Input.h"
#include "harbour/trade/Ship_UI_CargoExchange.h"
#include "harbour/trade/Ship_UI_Shop.h"
#include "harbour/trade/Window_HelperNumpad.h"
#include "net/session/MultiplayerSession.h"
#include "state/story/TaskManager.h"

using TradeTest = PortTest;

TEST_F(TradeTest, TheKeypadGivesExactlyTheNumberTyped) {
  Arrive(kMaracaibo, {kFrigate});
  auto& shop = Open<Ship_UI_Shop>();
  shop.BuyCargo(int(eCargo::ball));

  // Each number is typed digit by digit into a pad shown anew, so no digit of the one before
  // remains. Trying all up to 1000 catches any that a slider between would round.
  for (int number = 1; number <= 1000; ++number) {
    shop.ShowHelperNumpad();
    for (const char digit : std::to_string(number)) shop.helperNumPad->EnterDigit(digit - '0');
    ASSERT_EQ(shop.moveAmount, number);
  }
  shop.helperNumPad->EnterDigit(1);
  EXPECT_EQ(shop.moveAmount, 1000) << "a digit too many is ignored";

  shop.ShowHelperNumpad();
  shop.helperNumPad->object->SetActive(false);
  EXPECT_EQ(shop.moveAmount, 1000) << "an empty pad puts the slider back";
}

TEST_F(TradeTest, DigitsOnTheKeyboardGiveTheAmountAndEnterEndsTheTyping) {
  const ManifestPtr ship = Arrive(kMaracaibo, {kFrigate});
  auto& shop = Open<Ship_UI_Shop>();
  shop.BuyCargo(int(eCargo::ball));
  // The keys type 5, 0 and 1, take the 1 away and confirm, which leaves 50. Each key is held for a
  // frame and released for a frame so that both changes are noticed.
  for (const Key key : {Key::Alpha5, Key::Keypad0, Key::Alpha1, Key::Backspace, Key::Return}) {
    Input::PostKey(key, true);
    RunFrames();
    Input::PostKey(key, false);
    RunFrames();
  }
  EXPECT_FALSE(shop.helperNumPad->object->IsActive());
  // Enter closes the pad but buys nothing; that takes ProceedBuy.
  EXPECT_EQ(ship->hold->GetCount(eCargo::ball), 0);
  shop.ProceedBuy();
  EXPECT_EQ(ship->hold->GetCount(eCargo::ball), 50);
}

TEST_F(TradeTest, HeSellsAllAtOnceButNoSlipOfTheHandEmptiesHisPurse) {
  Arrive(kMaracaibo, {kKetch})->hold->Add(eCargo::rum, 5);
  auto& shop = Open<Ship_UI_Shop>();
  for (const eCargo shot : {eCargo::ball, eCargo::chainball, eCargo::crewball}) {
    shop.BuyCargo(int(shot));
    // Shot is proposed by 50, but rum by a single unit when buying. When selling, the whole stock
    // of 5 is proposed.
    EXPECT_EQ(shop.moveAmount, 50);
    shop.ProceedBuy();
  }
  shop.BuyCargo(int(eCargo::rum));
  EXPECT_EQ(shop.moveAmount, 1);
  shop.SellCargo(int(eCargo::rum));
  EXPECT_EQ(shop.moveAmount, 5);
}

TEST_F(TradeTest, ThePlayerPaysOnlyForWhatFits) {
  Arrive(kMaracaibo, {kFrigate, kKetch});
  auto& shop = Open<Ship_UI_Shop>();
  shop.BuyCargo(int(eCargo::ball));
  shop.moveAmount = 1000;
  // Changing ships closes the helper but leaves the amount of 1000 pending for the ship now in m1.
  shop.NextManifest();
  EXPECT_FALSE(shop.helper->IsActive());
  // The wood takes up room after the amount was chosen, so ProceedBuy must measure the free space
  // itself.
  shop.m1->hold->Add(eCargo::wood, 30);

  shop.ProceedBuy();
  EXPECT_EQ(shop.m1->hold->GetFreeSpace(), 0);
  // A ball costs 1 gold here, so the gold spent must equal the balls that found room.
  EXPECT_EQ(Player::GetGold(), 1000 - shop.m1->hold->GetCount(eCargo::ball));
  shop.BuyCargo(int(eCargo::ball));
  EXPECT_TRUE(shop.noSpaceWondow->IsActive());
}

TEST_F(TradeTest, ASaleStaysInTheStockAndSolvesTheTask) {
  Arrive(kMaracaibo, {kKetch})->hold->Add(eCargo::rum, 5);
  Player::task = eTask::towns;
  auto& shop = Open<Ship_UI_Shop>();
  const int stock = shop.m2->hold->GetCount(eCargo::rum);
  shop.SellCargo(int(eCargo::rum));
  shop.ProceedSell();
  EXPECT_TRUE(TaskManager::townsSolved);
  shop.object->SetActive(false);
  // The shop is opened a second time, and its stock must still hold the 5 rum sold to it.
  EXPECT_EQ(Open<Ship_UI_Shop>().m2->hold->GetCount(eCargo::rum), stock + 5);
}

TEST_F(TradeTest, SailorsHiredForAMatchAreSaved) {
  const ManifestPtr frigate = Arrive(kMaracaibo, {kFrigate});
  frigate->crew = 85;
  // The gold is exactly enough for 37 sailors. The button for 100 therefore takes the crew from 85
  // to 122 and leaves 13 places to fill.
  Player::SetGold(37 * Player::HirePrice());
  Player::Save();
  auto& shop = Build(R"(<Use template="harbour/Shop" multiplayer="true" active="true"/>)")->Require<Ship_UI_Shop>();
  RunFrames(2);
  shop.OnAddCrew100();
  EXPECT_EQ(frigate->crew, 122);
  EXPECT_EQ(shop.multiCrewAddText[2]->text, "13");

  // The save is read after hiring and before closing, so the difference can come only from closing
  // the shop with a session present.
  const std::string before = Player::LoadGameSave();
  MultiplayerSession::instance = Build(R"(<Object active="false"/>)")->Add<MultiplayerSession>();
  shop.object->SetActive(false);
  EXPECT_NE(Player::LoadGameSave(), before);
}

TEST_F(TradeTest, ALoneHoldHasNothingToExchangeWith) {
  const ManifestPtr ketch = Arrive(kMaracaibo, {kKetch});
  auto& exchange = Open<Ship_UI_CargoExchange>();
  EXPECT_EQ(exchange.name1->text, "");
  EXPECT_FALSE(ketch->hold->display);
}

TEST_F(TradeTest, AShipThatGivesAwayHerCrewStaysInPort) {
  const ManifestPtr ketch = Arrive(0, {kKetch, kFrigate}, {eBuilding::Warehouse});
  auto& exchange = Open<Ship_UI_CargoExchange>();
  const ManifestPtr frigate = exchange.m2;
  // Room is made aboard the frigate, or there would be no place for the ketch's sailors.
  frigate->crew -= 20;
  exchange.MoveCrew1();
  exchange.ProceedMove();
  // Four hands stay aboard the ketch, and she drops out of the active ships.
  EXPECT_EQ(ketch->crew, 4);
  EXPECT_FALSE(ketch->activeShip);

  exchange.SelectWarehouse2();
  exchange.MoveCrew1();
  EXPECT_FALSE(exchange.helper->IsActive()) << "a warehouse takes no sailors";
}
