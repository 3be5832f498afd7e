#pragma once

#include "store/shop/IAPShopItem.h"

/// The shop's catalogue, and what each product grants.
class GameIAPShop_Callbacks : public Component {
public:
  static inline const std::string prefix = "sku_brivane_";
  static inline const std::string prefix_ship = prefix + "ship_";
  static inline const std::string sku_brivane_premium_customization = prefix + "premium_customization";

  std::optional<IAPShopItem> FindIAPShopItemFromSku(std::string_view sku);
  void AddSkuFromOtherSource(const std::string& sku, const std::string& purchaseInfo);
};
