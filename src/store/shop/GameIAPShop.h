#pragma once

#include "engine/Engine.h"

class GameIAPShop_Callbacks;
struct IAPShopItem;
enum class eSpecial;
enum class eVideoRewardType;

/// The shop screen and its purchases.
class GameIAPShop : public Component {
public:
  Ref<Object> shopScreen;
  Ref<GameIAPShop_Callbacks> gameCallbacks;

  static std::string GetSkuForTrl(const std::string& sku) { return sku; }

  // Purchases.
  std::function<void(const std::string& sku)> purchaseCallback;
  bool requestingPurchase = false;
  float closePurchasingTimeout = 15;
  Ref<Object> purchasingInfoWindow;
  bool IsInitializationFinishedValid() const;
  const IAPShopItem* FindSkuShopItem(const std::string& sku) const;
  std::string GetRealPriceInfo(const std::string& sku) const;
  void OnClickBuy(const std::string& sku);
  void SetPurchaseAfterOpenShop(const std::string& sku);

  // The free bonus item.
  bool HaveFreeBonusItem() const;
  std::string GetFreeBonusItemSku() const;
  int GetFreeBonusItemId() const;
  eSpecial GetFreeBonusItemSpecial() const;
  void AddFreeBonusItemFromOtherSource();

  // Gold for watching a video.
  static int GetWatchRewardVideoAdGold();
  void RewardVideoAdFinishedCallback(bool completed, eVideoRewardType type, int param1, int param2);
};
