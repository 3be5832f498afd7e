// The shop's prices, and the way of a purchase from the click to the grant.
#include "engine/services/Prefs.h"
#include "frame/config/GameConfig.h"
#include "frame/platform/Platform.h"
#include "sea/controller/Mission_UI.h"
#include "state/Player.h"
#include "state/daily/DailyReward.h"
#include "store/ads/AdsManager.h"
#include "store/shop/GameIAPShop.h"
#include "store/shop/GameIAPShop_Callbacks.h"
#include "store/shop/IAPListener.h"
#include "ui/text/Trl.h"

namespace {

using Catalogue = GameIAPShop_Callbacks;

// A converted price is rounded to hundreds, and mostly upwards.
constexpr int kGoldPriceStep = 100;
constexpr int kGoldPriceBias = 90;
constexpr size_t kRestoredNamesToAPage = 5;

void AddOnce(std::vector<std::string>& skus, const std::string& sku) {
  if (std::ranges::find(skus, sku) == skus.end()) skus.push_back(sku);
}

}  // namespace

// Prices.

std::string GameIAPShop::GetProductName(const std::string& sku) { return Trl::Get("tName_" + GetSkuForTrl(sku)); }

// The price list is built once, at the first call, from the whole catalogue and not from what the
// shop offers now. An unknown sku costs inappForGoldRatio itself, and a price that cannot be read
// counts as one dollar.
int GameIAPShop::GetSkuInappsForGoldPrice(const std::string& sku) {
  static const std::vector<IAPShopItem> allIAPShopItems = [] {
    std::vector<IAPShopItem> items;
    Catalogue::FillAllIAPShopItems(items);
    return items;
  }();
  const auto item = std::ranges::find(allIAPShopItems, Str::ToLower(sku), &IAPShopItem::sku);
  if (item == allIAPShopItems.end()) return Catalogue::inappForGoldRatio;
  const float dollars = Str::ParseFloat(Str::Replace(item->price, "$", "")).value_or(1);
  // The integer division rounds down after the bias is added: 1210 becomes 1300 and then stays
  // 1300, while 1209 becomes 1299 and then 1200. Only amounts up to 9 above a hundred go down.
  return (int(dollars * Catalogue::inappForGoldRatio) + kGoldPriceBias) / kGoldPriceStep * kGoldPriceStep;
}

std::string GameIAPShop::GetRealPriceInfo(const std::string& sku) {
  if (Platform::inappsForGold) return fmt::format("{} {}", GetSkuInappsForGoldPrice(sku), Trl::Get("tCoins"));
  // An empty result makes PriceLabel fall back on the price in the item.
  return iapListener ? iapListener->GetRealPrice(sku) : "";
}

// No value means that the product is not to be paid in gold now. A store product has a gold price
// only where products are sold for gold and no credit is waiting; a product of type GoldPrice
// keeps its price even then.
std::optional<int> GameIAPShop::GoldPriceOf(const IAPShopItem& item) {
  if (item.type == IAPItemType::GoldPrice) return Str::ParseInt(item.price);
  if (item.type != IAPItemType::InAppPurchase || !Platform::inappsForGold || Player::addNextFreeBonusItemsCnt > 0)
    return {};
  return GetSkuInappsForGoldPrice(item.sku);
}

// Free gold.

int GameIAPShop::GetWatchRewardVideoAdGold() {
  int gold = GameConfig::GetConfigValueAsInt("WatchRewardVideoAdGold");
  // The last line whose threshold is reached wins, so the lines must go from low to high. With "0
  // 100", "5000 300" and "20000 800", a player with 6000 gold gets 300. A line that is not exactly
  // two numbers is ignored.
  for (const std::string& line : GameConfig::GetConfigValues("WatchRewardVideoAdGoldLvl")) {
    FieldReader words(line, ' ');
    const int leastGold = words.Int();
    const int amount = words.Int();
    if (words.Ok() && words.AtEnd() && Player::GetGold() >= leastGold) gold = amount;
  }
  return gold;
}

bool GameIAPShop::CanShowFreeGoldTooltip() {
  return DailyReward::HaveDailyReward() || AdsManager::CanShowRewardedVideo(eVideoRewardType::normal);
}

void GameIAPShop::RewardVideoAdFinishedCallback(bool completed, eVideoRewardType, int, int) {
  if (!completed) return;
  Catalogue::OnAddGoldReward(GetWatchRewardVideoAdGold());
  RefreshIfOpen();
}

// Buying.

void GameIAPShop::OnClickBuy(const std::string& sku) {
  const IAPShopItem* listed = FindSkuShopItem(sku);
  // Further clicks are ignored while the store is working on a purchase; OnIAPPurchaseResult lifts
  // the block.
  if (!listed || requestingPurchase) return;
  // A copy, for a purchase rebuilds the list.
  const IAPShopItem item = *listed;
  if (item.type == IAPItemType::GoldPrice) return BuyWithGold(item);
  if (item.type == IAPItemType::InAppPurchase) {
    StartTask(BuyStoreProduct(item.sku));
    return;
  }
  // The shop may be gone when the video ends, so the callback holds a Ref and tests it before use.
  AdsManager::ShowRewardedVideo(eVideoRewardType::normal, 0, 0, [self = Ref<GameIAPShop>(this)](auto... result) {
    if (self) self->RewardVideoAdFinishedCallback(result...);
  });
}

// Takes the price first and returns it if the product was not received: with 1500 gold and a price
// of 1300, the balance goes to 200 and back to 1500. The item must have a gold price, as the
// result of GoldPriceOf is used untested.
void GameIAPShop::BuyWithGold(const IAPShopItem& item) {
  const bool converted = item.type == IAPItemType::InAppPurchase;
  const int price = *GoldPriceOf(item);
  if (Player::GetGold() < price) return;
  Player::AddGold(-price);
  const bool received = converted ? OnIAPPurchaseResult(item.sku, true) : OnPurchasedItem(item.sku, "GOLDPRICE", false);
  // A converted store product has its message from OnIAPPurchaseResult already.
  if (!converted) ShowPurchasedInfo(item.sku, received);
  if (received) return;
  Player::AddGold(price);
  Player::SaveAfterReward();
}

// The sku is taken by value because the task outlives the call that started it. What pays is
// decided after the wait: a credit comes before gold, and gold before the store. If the store is
// not ready, nothing happens.
Task GameIAPShop::BuyStoreProduct(std::string sku) {
  co_await NextFrame();
  if (Player::addNextFreeBonusItemsCnt > 0) {
    BuyWithCredit(sku);
  } else if (Platform::inappsForGold) {
    BuyWithGold(*Catalogue::FindProduct(sku));
  } else if (IsInitializationFinishedValid()) {
    requestingPurchase = true;
    ShowPurchasingMessage(Trl::GetFormat("tIAPurchasingInfo", GetProductName(sku)), false);
    // The listener is given this shop before the purchase starts, so that it knows where the
    // result belongs.
    iapListener->InitShop(this);
    iapListener->PurchaseSku(sku);
  }
}

void GameIAPShop::BuyWithCredit(const std::string& sku) {
  // Taken before the grant, so the refresh in Complete already shows the prices without it. If the
  // grant fails, AddFreeBonusItemFromOtherSource gives it back, saves and refreshes once more.
  --Player::addNextFreeBonusItemsCnt;
  if (OnPurchasedItem(sku, "BONUS", true)) {
    return Mission_UI::MessageBoxNoTranslate(Trl::GetFormat("tIAPInfoChosenBonusAnyItem", GetProductName(sku)));
  }
  AddFreeBonusItemFromOtherSource();
  ShowPurchasedInfo(sku, false);
}

bool GameIAPShop::OnIAPPurchaseResult(const std::string& sku, bool succeeded) {
  requestingPurchase = false;
  if (!succeeded) {
    HidePurchasingInfo();
    return false;
  }
  // A product that is already owned counts as received and is not granted twice. Any other is
  // granted only where CanStoreGrants allows it; the result tells BuyWithGold whether to return
  // the gold.
  const bool received = Catalogue::IsOwned(sku) || (CanStoreGrants() && OnPurchasedItem(sku, "BUY", true));
  HideDescription();
  ShowPurchasedInfo(sku, received);
  // Asked after the grant, since a bonus product that the player now owns is no longer a bonus.
  // Here it is only noted; GiveFreeBonusItem hands it out.
  addFreeBonusItem = received && HaveFreeBonusItem();
  return received;
}

void GameIAPShop::ShowPurchasedInfo(const std::string& sku, bool received) const {
  ShowPurchasingMessage(Trl::GetFormat(received ? "tIAPurchasedInfo" : "tIAPNotDelivered", GetProductName(sku)));
}

// Searches the catalogue, not the shop's current list, so a product that is not on offer can be
// granted too.
bool GameIAPShop::OnPurchasedItem(const std::string& sku, const std::string& purchaseInfo, bool addToPurchaseLog) {
  const IAPShopItem* item = Catalogue::FindProduct(sku);
  if (!item) Log::Warning("OnPurchasedItem - not found sku");
  return item && Complete(*item, purchaseInfo, addToPurchaseLog);
}

// The common end of bought, free and restored products. The item must not lie in shopItems: the
// refresh clears that list, and the sku is still read for the callback afterwards.
bool GameIAPShop::Complete(const IAPShopItem& item, const std::string& purchaseInfo, bool addToPurchaseLog) {
  if (!Catalogue::OnPurchasedItem(item, purchaseInfo, addToPurchaseLog)) return false;
  if (item.type == IAPItemType::InAppPurchase) Prefs::SetString("IAP_LastPurchaseDate", DateTime::Now().ToString());
  RefreshIfOpen();
  if (purchaseCallback) purchaseCallback(item.sku);
  return true;
}

// Restoring.

void GameIAPShop::OnIAPRestored(const std::string& sku) {
  // The first list holds what is still to be granted and shrinks in GrantRestoredItems. The second
  // keeps the names for the message to the player. A sku reported twice is entered once in each.
  AddOnce(currRestoreItems, sku);
  AddOnce(restorePurchasedItems, sku);
}

/// At sea a grant would not be saved, so it waits for the next port.
bool GameIAPShop::CanStoreGrants() const {
  return Player::IsInBaseOrTown() || (shopScreen && Player::IsInMultiplayerMode());
}

void GameIAPShop::GrantRestoredItems() {
  if (!CanStoreGrants()) return;
  // Loops over a copy, because granted skus are erased from the list on the way.
  for (const std::string& sku : std::vector(currRestoreItems)) {
    const Prefs::OneWrite together;
    if (!GrantRestoredItem(sku)) continue;
    std::erase(currRestoreItems, sku);
    // Confirmed only after the grant. A product that must wait is left in the list, unconfirmed,
    // and is tried again at the next call.
    if (iapListener) iapListener->ConfirmPurchase(sku);
  }
}

/// False when it must wait. What has been paid for is granted even though the shop no longer offers it.
bool GameIAPShop::GrantRestoredItem(const std::string& sku) {
  // An owned product needs no grant, but true has it taken off the list and confirmed.
  if (Catalogue::IsOwned(sku)) return true;
  const IAPShopItem* product = Catalogue::FindProduct(sku);
  if (!product || !product->purchaseItemCallback) return false;
  // In multiplayer a product must also be among those that the current shop knows.
  if (Player::IsInMultiplayerMode() && !gameCallbacks->FindIAPShopItemFromSku(sku)) return false;
  return Complete(*product, "RESTORE", true);
}

bool GameIAPShop::IsManualRestore() const {
  if (Platform::inappsForGold) return false;
  if (Platform::iOS) return manualRestoreIOS;
  // Tested before macOS, so a Steam build on a Mac goes by the Steam setting.
  if (Platform::steam) return manualRestoreSteam;
  return Platform::macOsStandalone ? manualRestoreOSX : manualRestoreOthers;
}

void GameIAPShop::OnManualRestore() {
  if (restored || !iapListener || !IsInitializationFinishedValid()) return;
  if (IsManualRestore()) ShowPurchasingMessage(Trl::Get("tIAPRestoringPurchasesInfo"), false);
  iapListener->RestorePurchases();
  // Allows one request only; FillShopItems also reads this flag and keeps the button hidden.
  restored = true;
  SetActive(manualRestoreButton, false);
}

void GameIAPShop::OnIAPRestoreFinished() {
  restored = true;
  if (!IsManualRestore()) return;
  HidePurchasingInfo();
  // The task gets its own copy of the names, so later changes to the list do not disturb the
  // pages.
  StartTask(ShowRestoredItems(restorePurchasedItems));
}

Task GameIAPShop::ShowRestoredItems(std::vector<std::string> skus) {
  if (skus.empty()) ShowMessageOnDescription(Trl::Get("tIAPManualRestoreMsgNoItems"));
  for (size_t first = 0; first < skus.size(); first += kRestoredNamesToAPage) {
    // Twelve products make pages of 5, 5 and 2 names, and the first two pages end in dots. Each
    // page stays until its panel is closed, and only then does the next one open.
    const size_t end = std::min(first + kRestoredNamesToAPage, skus.size());
    std::string page = Trl::Get("tIAPManualRestoreMsgRestoredItems");
    for (size_t i = first; i < end; ++i) page += "\n   " + GetProductName(skus[i]);
    ShowMessageOnDescription(end < skus.size() ? page + "\n   ..." : page);
    while (description.group->IsActiveSelf()) co_await NextFrame();
  }
}
