#pragma once

#include "engine/Engine.h"

/// How a product is paid for: through the purchase store (in gold where the build has none), always in gold, or by
/// watching a video.
enum class IAPItemType { InAppPurchase, GoldPrice, FreeWatchRewardVideoAd };

/// One product of the shop.
struct IAPShopItem {
  /// Gets the product and its purchase-log entry, and tells whether it granted anything.
  using Grant = bool (*)(const IAPShopItem& item, const std::string& purchaseInfo);

  IAPShopItem(IAPItemType type, bool consumable, std::string sku, std::string_view price,
              Grant purchaseItemCallback = nullptr, int customValInt1 = 0)
      : type(type),
        consumable(consumable),
        sku(std::move(sku)),
        price(GetPlatformPrice(price)),
        priceOrg(price),
        purchaseItemCallback(purchaseItemCallback),
        customValInt1(customValInt1) {}

  static std::string GetPlatformPrice(std::string_view price) { return std::string(price.substr(0, price.find('/'))); }

  IAPItemType type;
  bool consumable;  ///< False for what is bought once.
  std::string sku;
  std::string price;  ///< Dollars ("0.99$") or gold ("300").
  std::string priceOrg;
  std::shared_ptr<Material> iconMaterial;
  Grant purchaseItemCallback;
  int customValInt1;  ///< For the grant: an amount, or the number of a map, a nation or a ship type.
};
