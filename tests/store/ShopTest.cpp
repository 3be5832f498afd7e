/*
 * Plays purchases, restores, bonuses and gifts through the real shop window against a sandbox
 * store. A test first sets flavour, configuration and prefs, then calls OpenShop, which fills the
 * shared shop reference the other helpers rely on. Buy clicks a product and answers the checkout,
 * and Dismiss closes the result so that what follows it can appear. The outcome is read from the
 * player's goods, the purchase log and the sandbox's order list, where a sku stays until its
 * purchase has been delivered.
 */
#include <utility>

#include "StoreTest.h"
#include "cloud/account/GrantedItems.h"
#include "engine/core/Encoding.h"
#include "net/session/MultiplayerSession.h"
#include "state/daily/DailyReward.h"
#include "store/shop/GameIAPShop.h"
#include "store/shop/GameIAPShop_Callbacks.h"
#include "ui/text/Trl.h"

namespace {

using Catalogue = GameIAPShop_Callbacks;

std::string Sku(const std::string& name) { return Catalogue::prefix + name; }

class ShopTest : public StoreTest {
protected:
  // Arriving gives the player a port and one ship, and the window then needs a few frames to build
  // its list. Settings read on opening must be in place before the call.
  void OpenShop() {
    Arrive(kMaracaibo, {kKetch});
    shop = Scene::Find("Windows")->Find("Store")->Get<GameIAPShop>();
    shop->object->SetActive(true);
    RunFrames(3);
  }

  // Fits only products that bring up a checkout. Tests that pay in gold or by credit, or that
  // change something before the answer, call OnClickBuy themselves.
  void Buy(const std::string& name, const std::string& answer = "pay") {
    shop->OnClickBuy(Sku(name));
    Answer("Checkout", answer);
  }

  void Dismiss() {
    shop->OnPurchasingInfoClose();
    RunFrames(5);
  }

  // Asks for the present offer, which depends on the player's progress, not for the whole
  // catalogue.
  bool Offers(const std::string& name) const {
    return shop->gameCallbacks->FindIAPShopItemFromSku(Sku(name)).has_value();
  }

  Ref<GameIAPShop> shop;
};

TEST_F(ShopTest, EveryProductHasItsTextsIconAndShip) {
  OpenShop();
  std::vector<IAPShopItem> registered;
  Catalogue::FillAllIAPShopItems(registered);
  // The full catalogue, whatever the player may buy now. A product added there changes this count
  // and needs texts under both keys.
  EXPECT_EQ(registered.size(), 49u);
  for (const IAPShopItem& item : registered) {
    EXPECT_TRUE(Trl::Has("tName_" + item.sku) && Trl::Has("tDescription_" + item.sku)) << item.sku;
    shop->gameCallbacks->GetIconForSku(item.sku);
    shop->OnShowDescription(item.sku);
  }
  // The odd capitals are deliberate: the lookup must not depend on case.
  EXPECT_EQ(shop->gameCallbacks->GetIconForSku(Sku("GOVERNOR_pack"))->name, "store/governor-pack");
}

TEST_F(ShopTest, PricesInGold) {
  // An unknown sku falls back to 1500 instead of failing. The rewards below grow with the purse:
  // 100 at 500 gold, 250 at 6000, 500 at 30000.
  const std::map<std::string, int> prices{{"ship_281", 1500},  {"ship_681", 2300},  {"ship_1081", 3800},
                                          {"ship_1286", 8300}, {"gold_20k", 12000}, {"starter_pack", 10500},
                                          {"unheard_of", 1500}};
  for (const auto& [name, gold] : prices) EXPECT_EQ(GameIAPShop::GetSkuInappsForGoldPrice(Sku(name)), gold) << name;
  for (const auto& [purse, reward] : std::map<int, int>{{500, 100}, {6000, 250}, {30000, 500}}) {
    Player::SetGold(purse);
    EXPECT_EQ(GameIAPShop::GetWatchRewardVideoAdGold(), reward);
  }
  // Percent sign, colon and brackets vanish, a line break of either kind becomes one space, and
  // the two-byte é comes through whole.
  EXPECT_EQ(Catalogue::ReplaceHuaweiString("50% off:\r\n(é)\nnow"), "50 off é now");
}

TEST_F(ShopTest, TheOfferFollowsTheCareer) {
  OpenShop();
  EXPECT_TRUE(Offers("gold_500") && Offers("map_1") && Offers("governor_pack"));
  // Charts are sold in order, so map_2 has to wait until the player has map_1.
  EXPECT_FALSE(Offers("map_2") || Offers("parole_2") || Offers("all_maps"));

  Player::level = 5;
  Player::reputation[int(eParty::spain)] = 39;
  for (const char* unlock : {"premium_towns", "base_fort", "remove_ads"})
    shop->gameCallbacks->AddSkuFromOtherSource(Sku(unlock), "PROMO");
  // The governor's pack stays on offer while any part of it is missing. Three unlocks leave the
  // premium houses open; once those are set too, it goes.
  EXPECT_TRUE(Offers("parole_2") && Offers("governor_pack"));
  EXPECT_FALSE(Offers("gold_500") || Offers("base_fort"));
  Player::special.SetPremiumHouses();
  EXPECT_FALSE(Offers("governor_pack"));
}

TEST_F(ShopTest, APackIsGrantedLoggedAndSaved) {
  OpenShop();
  const int kits = Player::special.GetRepairKitCount();
  Buy("starter_pack");
  EXPECT_EQ(Player::special.GetRepairKitCount(), kits + 10);
  EXPECT_EQ(Player::GetShipsManifestsInArea(kMaracaibo).back()->typeID, 1282);
  ASSERT_EQ(Player::GetInAppPurchaseLog().size(), 1u);
  // A log entry is the Base64 form of sku, store and way of acquiring, divided by bars.
  EXPECT_EQ(Encoding::FromBase64(Player::GetInAppPurchaseLog()[0]), "sku_brivane_starter_pack|GOOGLE|BUY");
  EXPECT_TRUE(Str::Contains(Player::LoadGameSave(), Player::GetInAppPurchaseLog()[0]));
  // The order is closed only after the goods are granted, and by then the log entry is in the save
  // as well.
  EXPECT_EQ(Prefs::GetString("SandboxStore_Orders"), "");
  EXPECT_FALSE(shop->recommendedPos->Find(Sku("starter_pack")));
}

TEST_F(ShopTest, ADeferredOrDeclinedPaymentGrantsNothing) {
  OpenShop();
  Buy("gold_1000", "defer");
  // A deferred payment keeps its order open, so it can still be delivered later. The declined one
  // must also free the shop for the next purchase.
  EXPECT_EQ(Prefs::GetString("SandboxStore_Orders"), Sku("gold_1000"));
  MakeServicesFail("payment");
  Buy("gold_2500");
  EXPECT_EQ(Player::GetGold(), 1000);
  EXPECT_FALSE(shop->requestingPurchase || shop->purchasingInfoWindow->IsActive());
}

TEST_F(ShopTest, APaidProductThatLeftTheListArrivesAllTheSame) {
  OpenShop();
  shop->OnClickBuy(Sku("gold_500"));
  // Reaching level 5 takes gold_500 off the offer between click and payment. Delivery therefore
  // cannot depend on the current list: 1000 + 500 gold.
  Player::level = 5;
  Answer("Checkout", "pay");
  EXPECT_TRUE(IsOnScreen("You have bought"));
  EXPECT_EQ(Player::GetGold(), 1500);
  EXPECT_EQ(Prefs::GetString("SandboxStore_Orders"), "");
}

TEST_F(ShopTest, GoldPaidForNothingIsGivenBack) {
  OpenShop();
  // The chart becomes the player's own after the list was built. The price in gold is returned in
  // full, leaving the purse at 1000.
  Player::maxMap = 1;
  shop->OnClickBuy(Sku("map_1"));
  EXPECT_EQ(Player::GetGold(), 1000);
  EXPECT_TRUE(IsOnScreen("cannot be handed over"));
}

TEST_F(ShopTest, AShipOfNoKnownTypeIsNeitherGrantedNorLogged) {
  OpenShop();
  const IAPShopItem ghost(IAPItemType::InAppPurchase, true, Sku("ship_999"), "0.99$", Catalogue::PurchaseShip, 999);
  // The item is made by hand, since the catalogue has no such ship. Granting comes before logging,
  // so a failure leaves just the ketch and an empty log.
  EXPECT_FALSE(Catalogue::OnPurchasedItem(ghost, "BUY", true));
  EXPECT_TRUE(TakeError("Not found ship 999"));
  EXPECT_EQ(Player::GetShipsManifestsInArea(kMaracaibo).size(), 1u);
  EXPECT_TRUE(Player::GetInAppPurchaseLog().empty());
}

TEST_F(ShopTest, AStoreWithoutPurchaseStatesGrantsAtOnceUnderItsOwnName) {
  Platform::SetFlavour("amazon");
  OpenShop();
  // This store knows no pending state, so even the deferring answer delivers.
  Buy("gold_1000", "defer");
  ASSERT_EQ(Player::GetInAppPurchaseLog().size(), 1u);
  EXPECT_EQ(Encoding::FromBase64(Player::GetInAppPurchaseLog()[0]), "sku_brivane_gold_1000|AMAZON|BUY");
}

TEST_F(ShopTest, TheTooltipBlinksForTheDailyRewardUntilTheShopIsLeft) {
  Platform::SetFlavour("desktop");
  OpenShop();
  DailyReward::haveDailyReward = true;
  // The steps add up: hidden at 4.5 seconds, shown at 5.3, hidden at 6.0 and shown again at 6.6.
  for (const auto& [seconds, shown] : {std::pair{4.5f, false}, {0.8f, true}, {0.7f, false}, {0.6f, true}}) {
    RunSeconds(seconds);
    EXPECT_EQ(IsOnScreen("main menu"), shown) << seconds;
  }
  shop->object->SetActive(false);
  shop->object->SetActive(true);
  RunSeconds(1.3f);
  EXPECT_FALSE(IsOnScreen("main menu"));
}

TEST_F(ShopTest, APurchaseDeliveredToNoShopWaitsForTheNextPort) {
  OpenShop();
  shop->OnClickBuy(Sku("rubin_5"));
  RunFrames(2);
  // Changing the scene takes the shop away while the checkout is open. The payment then finds
  // nobody to deliver it, and the order stays until a scene with a shop is loaded.
  Scene::Load("mainmenu");
  RunFrames(2);
  Answer("Checkout", "pay");
  EXPECT_EQ(Prefs::GetString("SandboxStore_Orders"), Sku("rubin_5"));
  Scene::Load("sea");
  RunSeconds(1);
  EXPECT_EQ(Player::GetRubyCount(), 5);
  EXPECT_EQ(Prefs::GetString("SandboxStore_Orders"), "");
}

TEST_F(ShopTest, SoDoesOneWhoseAnswerComesAtSea) {
  OpenShop();
  // Only the area changes here; the shop itself stays. The old value is kept for the return to
  // port.
  const int port = std::exchange(Player::area, 200);
  // False tells the store that nothing was delivered. The same sku then comes in as a restore too,
  // yet the port must yield 5 rubies, not 10.
  EXPECT_FALSE(shop->OnIAPPurchaseResult(Sku("rubin_5"), true));
  shop->OnIAPRestored(Sku("rubin_5"));
  RunFrames(2);
  EXPECT_EQ(Player::GetRubyCount(), 0);
  Player::area = port;
  RunFrames(2);
  EXPECT_EQ(Player::GetRubyCount(), 5);
}

TEST_F(ShopTest, TheMultiplayerShopSellsOnlyGoldAndKeepsOtherRestoresWaiting) {
  OpenShop();
  Object* session = Object::Create("Session");
  session->SetActive(false);
  MultiplayerSession::instance = session->Add<MultiplayerSession>();
  // The list is built on activation, so the shop is switched off and on to notice the session. Six
  // products with three texts each remain.
  shop->object->SetActive(false);
  shop->object->SetActive(true);
  EXPECT_EQ(shop->anchorItems->GetAllInChildren<Text>().size(), 6u * 3);
  shop->OnIAPRestored(Sku("rubin_5"));
  RunFrames(2);
  EXPECT_EQ(Player::GetRubyCount(), 0);
  // With the session gone, the restore that was held back goes through without being asked for
  // again.
  MultiplayerSession::instance = nullptr;
  RunFrames(2);
  EXPECT_EQ(Player::GetRubyCount(), 5);
}

TEST_F(ShopTest, AManualRestoreListsFiveNamesToAPageAndLogsEachUnlockOnce) {
  Platform::SetFlavour("ios");
  std::string owned;
  for (const char* name :
       {"premium_towns", "premium_houses", "base_fort", "remove_ads", "clan_leader", "governor_pack"})
    owned += Sku(name) + " ";
  Prefs::SetString("SandboxStore_Owned", owned);
  OpenShop();
  ASSERT_TRUE(shop->manualRestoreButton->IsActive());
  shop->OnManualRestore();
  RunFrames(4);
  // Six names are owned and five fit, so the dots promise another page. Hiding the first brings up
  // the second with the governor's pack.
  EXPECT_TRUE(shop->description.descr->text.ends_with("..."));
  shop->OnHideDescription();
  RunFrames(2);
  EXPECT_TRUE(IsOnScreen("yours again: Governor's pack"));
  // One entry for each owned product; the pack adds none for the unlocks it contains.
  EXPECT_EQ(Player::GetInAppPurchaseLog().size(), 6u);
}

TEST_F(ShopTest, ASilentStoreLeavesDollarLabelsAndSellsNothing) {
  MakeServicesFail("store-silent");
  OpenShop();
  EXPECT_TRUE(IsOnScreen("Hailing the store"));
  // Just past the half minute the shop waits for the store. After that it shows the catalogue's
  // own prices, with the dollar sign behind, but a click starts no purchase.
  RunSeconds(30.5f);
  EXPECT_TRUE(IsOnScreen("1.49$"));
  shop->OnClickBuy(Sku("rubin_5"));
  RunFrames(3);
  EXPECT_FALSE(shop->requestingPurchase);
}

TEST_F(ShopTest, ClosingWaitsForAPurchaseUnlessThePlayerInsists) {
  OpenShop();
  shop->OnClickBuy(Sku("rubin_5"));
  RunFrames(2);
  // Clicks fall at about 0, 1 and 4 seconds with the payment still unanswered. The first two leave
  // the shop open and the third closes it.
  for (const float wait : {1.0f, 3.0f}) {
    shop->OnClickClose();
    RunSeconds(wait);
    EXPECT_TRUE(shop->object->IsActive());
  }
  shop->OnClickClose();
  EXPECT_FALSE(shop->object->IsActive());
}

TEST_F(ShopTest, ANumberedBonusComesOnce) {
  // A bonus line is a number followed by a sku. The number is what marks the bonus as already
  // received.
  Configure("IAPNewFreeBonusItem = 7 sku_brivane_gold_2500\nIAPBonusUnlockSpecial = sailSymbolsSpecialPromotion1");
  OpenShop();
  for (int purchase = 0; purchase < 2; ++purchase) {
    Buy("rubin_5");
    Dismiss();
    // 1000 + 2500 gold after the first purchase, and still 3500 after the second.
    EXPECT_EQ(Player::GetGold(), 3500);
  }
  EXPECT_TRUE(IsOnScreen("compliments: 2500 gold") && IsOnScreen("You have had this bonus"));
  EXPECT_TRUE(Player::special.Has(eSpecial::sailSymbolsSpecialPromotion1));
}

TEST_F(ShopTest, WhatTheCatalogueRefusesIsNotAnnounced) {
  // A star in place of the number sets no limit of one, so it is the ownership of the fort that
  // stops the bonus.
  Configure("IAPNewFreeBonusItem = * sku_brivane_base_fort");
  OpenShop();
  Buy("base_fort");
  Dismiss();
  EXPECT_FALSE(IsOnScreen("compliments") || IsOnScreen("get this free"));
  // A gift that yields nothing gives an empty message; in a mixed list only what arrived is named.
  EXPECT_EQ(GrantItems(Sku("base_fort")), "");
  EXPECT_TRUE(GrantItems(Sku("base_fort") + ";" + Sku("rubin_5"))
                  .ends_with(Trl::Get("tInfoRestoredSkuItemsFromCloud") + "\n5 rubies"));
}

TEST_F(ShopTest, PardonsAndChartsAreDeliveredOnlyWhileTheyAreOnOffer) {
  Configure("IAPNewFreeBonusItem = 7 sku_brivane_map_2");
  OpenShop();
  Buy("rubin_5");
  Dismiss();
  // map_2 is not the next chart for a player without map_1, so the configured bonus cannot be
  // given yet.
  EXPECT_TRUE(IsOnScreen("No bonus is on offer"));
  Player::reputation[int(eParty::british)] = 95;
  Player::reputation[int(eParty::spain)] = 39;
  const std::string message =
      GrantItems(Sku("parole_1") + ";" + Sku("parole_2") + ";" + Sku("map_12") + ";" + Sku("map_1"));
  EXPECT_EQ(Player::reputation[int(eParty::british)], 95);
  EXPECT_EQ(Player::reputation[int(eParty::spain)], 50);
  EXPECT_EQ(Player::maxMap, 1);
  EXPECT_TRUE(shop->HaveFreeBonusItem());  // Now that the chart is his next.
  EXPECT_TRUE(Str::Contains(message, "British pardon: sent back") &&
              Str::Contains(message, "Spanish pardon\nSea chart XII: sent back"));
}

TEST_F(ShopTest, RedeemedCodesArriveInPortAndACreditBuysAnything) {
  // Entries are split at semicolons and may carry spaces. The star is a credit for one free
  // choice, and map_9 is not yet on offer.
  Prefs::SetString("PromoSku", "sku_brivane_rubin_5; *;sku_brivane_map_9");
  OpenShop();
  EXPECT_EQ(Player::GetRubyCount(), 5);
  EXPECT_FALSE(Prefs::HasKey("PromoSku"));
  EXPECT_TRUE(IsOnScreen("On the house"));
  // No checkout is answered, as the credit pays: 1000 + 20000 gold. With it spent, the store's
  // prices return to the labels.
  shop->OnClickBuy(Sku("gold_20k"));
  RunFrames(3);
  EXPECT_EQ(Player::GetGold(), 21000);
  EXPECT_TRUE(IsOnScreen("$1.99"));
}

TEST_F(ShopTest, AFreeChoiceWaitsForTheNextCareer) {
  OpenShop();
  EXPECT_NE(GrantItems("*"), "");
  Player::ClearSavegame(true);
  // An unused credit is put back into the pref as the career is cleared, where the next opening of
  // the shop can redeem it.
  EXPECT_EQ(Prefs::GetString("PromoSku"), "*");
}

TEST(Promotions, TheFirstLineWhosePeriodIsRunningApplies) {
  const DateTime now(2026, 6, 15);
  const std::string past = " 2026-01-01_00:00:00 2026-02-01_00:00:00",
                    running = " 2026-06-01_00:00:00Z 2026-07-01_00:00:00";
  // Skipped in turn are an empty line, a period that is over, dates that cannot be read and a
  // number that is none. The last line has no period and so applies at any time.
  EXPECT_EQ(FreeBonus::Choose({"", "1 a" + past, "2 b soon later", "x c", "3 d"}, now).sku, "d");
  // The Z after a time is optional, and a star may stand for number and sku alike.
  EXPECT_EQ(FreeBonus::Choose({"* *" + running, "3 d"}, now).end, DateTime(2026, 7, 1));
  EXPECT_TRUE(IsPromotionOn("1", now) && IsPromotionOn("2" + running, now));
  // An empty setting is off, and a leading 0 switches a promotion off even within its period.
  EXPECT_FALSE(IsPromotionOn("", now) || IsPromotionOn("0" + running, now) || IsPromotionOn("1" + past, now));
}

}  // namespace
