#include "store/shop/GameIAPShop_Callbacks.h"

COMPONENT(GameIAPShop_Callbacks);

std::optional<IAPShopItem> GameIAPShop_Callbacks::FindIAPShopItemFromSku(std::string_view) {
  // TODO
  return {};
}

void GameIAPShop_Callbacks::AddSkuFromOtherSource(const std::string&, const std::string&) {
  // TODO
}
