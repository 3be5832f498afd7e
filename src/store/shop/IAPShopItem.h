#pragma once

#include "engine/Engine.h"

/// One product of the shop.
struct IAPShopItem {
  bool consumable = true;
  std::string sku;
  std::string price;
  std::shared_ptr<Material> iconMaterial;
};
