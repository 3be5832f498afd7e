#pragma once

#include "engine/Engine.h"
#include "store/shop/Promotions.h"
#include "store/shop/ShopWidgets.h"

class GameIAPShop_Callbacks;
class IAPListener;
enum class eSpecial;
enum class eVideoRewardType;

/// The premium shop: it lists what the catalogue offers, describes it, and takes a purchase from the click to the
/// grant, whether it is paid through the purchase store, in gold or by watching a video.
///
/// A shop without a `shopScreen` is a bare counter: other screens buy through it, and in port it hands out what the
/// store delivers late. All shops share the store, its deliveries and the free credits.
class GameIAPShop : public Component {
public:
  Ref<GameIAPShop_Callbacks> gameCallbacks;
  Ref<Object> shopScreen;
  Ref<Object> backScreen, closeScreen;  ///< Shown after going back, and after closing.
  Ref<Object> buttonClose, buttonCloseInCorner, buttonBackToCargoShop;

  IAPItemObject itemPrefab;
  Ref<Object> anchorItems, recommendedPos;  ///< The parents of the two columns of rows.
  int recommendedCount = 3;
  IAPItemDescription description;
  IAPItemDescriptionShip descriptionShip;

  Ref<Text> bonusItemPromoText1, bonusItemPromoText2;
  Ref<Renderer> bonusItemPromoIcon;
  /// Its parent moves here in builds that sell for gold.
  Ref<Object> changeParentPositionIfInappsForGold;

  Ref<Object> purchasingInfoWindow, purchasingInfoClose;
  Ref<Text> purchasingInfoText;
  float closePurchasingTimeout = 15;  ///< Seconds that a close waits for a purchase under way.

  /// Where the store wants a button for restoring purchases.
  bool manualRestoreIOS = false, manualRestoreOSX = false, manualRestoreSteam = false, manualRestoreOthers = false;
  Ref<Object> manualRestoreButton;

  /// Gets the product id after every completed purchase.
  std::function<void(const std::string&)> purchaseCallback;
  bool requestingPurchase = false;

  // Names and prices.
  static std::string GetSkuForTrl(const std::string& sku) { return sku; }
  static std::string GetProductName(const std::string& sku);
  static std::string GetSteamItemDescription(const std::string& sku) { return GetProductName(sku); }
  static std::string GetSteamItemCategory(const std::string& /*sku*/) { return "items"; }
  static int GetSkuInappsForGoldPrice(const std::string& sku);
  /// Empty while the store has named no price.
  static std::string GetRealPriceInfo(const std::string& sku);

  // Opening and closing.
  static bool IsInitializationFinished();
  static bool IsInitializationFinishedValid();
  /// Has that product described as soon as the list is there.
  void SetPurchaseAfterOpenShop(const std::string& sku);
  void SetMultiplayerSessionBackToStartScreen();
  void OnClickClose() { CloseShop(false, false); }
  void OnClickBack() { CloseShop(false, true); }
  void OnPurchasingInfoClose();

  // The list.
  const IAPItemObject* FindSkuItem(std::string_view sku) const;
  const IAPShopItem* FindSkuShopItem(std::string_view sku) const;
  void OnShowDescription(const std::string& sku) { ShowDescription(sku, false); }
  void OnShowDescriptionWithPrice(const std::string& sku) { ShowDescription(sku, true); }
  void OnHideDescription() { HideDescription(); }

  // Buying and restoring.
  void OnClickBuy(const std::string& sku);
  void OnManualRestore();
  /// Tells whether the player now has the product.
  bool OnIAPPurchaseResult(const std::string& sku, bool succeeded);
  void OnIAPRestored(const std::string& sku);
  void OnIAPRestoreFinished();

  // The free bonus item. The offer in force is chosen once in a shop's life.
  /// Not while it would be withheld from him: then nobody promises it, and it is not used up.
  bool HaveFreeBonusItem() const;
  std::string GetFreeBonusItemSku() const { return GetCurrentFreeBonusItem().sku; }
  int GetFreeBonusItemId() const { return GetCurrentFreeBonusItem().id; }
  /// In local time; the default when there is no end.
  DateTime GetFreeBonusItemEndTime() const;
  /// The unlock that comes with it, or `num`.
  static eSpecial GetFreeBonusItemSpecial();
  /// Gives a credit for any one product of the store.
  void AddFreeBonusItemFromOtherSource();
  static bool IsShowOfferWallDoublePromotionInfo();

  // Free gold.
  static bool CanShowFreeGoldTooltip();
  static int GetWatchRewardVideoAdGold();
  void RewardVideoAdFinishedCallback(bool completed, eVideoRewardType type, int param1, int param2);

private:
  // Life and closing (GameIAPShop).
  void OnEnabled() override;
  void Start() override;
  void Update() override;
  void OnDisabled() override { RemoveRows(); }
  void InitIAPs();
  void UpdateFromConfig();
  void StepStoreWait();
  void ShowList();
  void CloseShop(bool fromTimeout, bool back);
  void ShowScreenAfterShop(bool back) const;
  void StepDelayedClose();
  void ShowPurchasingMessage(const std::string& msg, bool closable = true) const;
  void HidePurchasingInfo() const { SetActive(purchasingInfoWindow, false); }

  // The list and the descriptions (ShopList).
  void FillShopItems();
  void RefreshIfOpen();
  void RemoveRows();
  void AddRows(const std::vector<IAPShopItem>& items, Object* parent);
  std::vector<IAPShopItem> ChooseRecommendations() const;
  static std::string PriceLabel(const IAPShopItem& item);
  static void UpdateItem(IAPItemObject& row);
  void ShowDescription(const std::string& sku, bool showPrice);
  void ShowPendingDescription();
  void ShowMessageOnDescription(const std::string& msg);
  void HideDescription();

  // Purchases (ShopPurchases).
  /// Empty for what is not paid in gold just now.
  static std::optional<int> GoldPriceOf(const IAPShopItem& item);
  void BuyWithGold(const IAPShopItem& item);
  Task BuyStoreProduct(std::string sku);
  void BuyWithCredit(const std::string& sku);
  bool OnPurchasedItem(const std::string& sku, const std::string& purchaseInfo, bool addToPurchaseLog);
  bool Complete(const IAPShopItem& item, const std::string& purchaseInfo, bool addToPurchaseLog);
  void ShowPurchasedInfo(const std::string& sku, bool received) const;
  bool IsManualRestore() const;
  bool CanStoreGrants() const;
  void GrantRestoredItems();
  bool GrantRestoredItem(const std::string& sku);
  Task ShowRestoredItems(std::vector<std::string> skus);

  // The free bonus item (ShopBonus).
  const FreeBonus& GetCurrentFreeBonusItem() const;
  void GiveFreeBonusItem();
  void FillBonusItemPromoInfo() const;
  std::string DescribeBonusTerms() const;

  static std::unique_ptr<IAPListener> iapListener;
  /// Delivered by the store and still to be granted; and all that it has delivered.
  static inline std::vector<std::string> currRestoreItems, restorePurchasedItems;

  std::vector<IAPShopItem> shopItems;
  std::vector<IAPItemObject> itemsObjects;
  std::string purchaseSkuAfterShopOpen;
  bool descriptionIsMessage = false;

  bool waitingForInitialize = false;
  double endWaitingForInitializeTime = 0;  ///< 0 once the list is shown all the same.
  bool restored = false;

  float closeTimeout = 0;  ///< Seconds until a delayed close; 0 for none.
  bool timeoutBack = false;
  bool multiplayerSessionBackToStartScreen = false;

  mutable std::optional<FreeBonus> currentFreeBonusItem;
  bool addFreeBonusItem = false;  ///< It is due when the info window closes.
};
