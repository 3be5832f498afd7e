#include "store/shop/GameIAPShop.h"

COMPONENT(GameIAPShop);

bool GameIAPShop::HaveFreeBonusItem() const {
  // TODO
  return false;
}

std::string GameIAPShop::GetFreeBonusItemSku() const {
  // TODO
  return {};
}

int GameIAPShop::GetFreeBonusItemId() const {
  // TODO
  return {};
}

eSpecial GameIAPShop::GetFreeBonusItemSpecial() const {
  // TODO
  return eSpecial(15);
}

int GameIAPShop::GetWatchRewardVideoAdGold() {
  // TODO
  return {};
}

void GameIAPShop::RewardVideoAdFinishedCallback(bool, eVideoRewardType, int, int) {
  // TODO
}

void GameIAPShop::AddFreeBonusItemFromOtherSource() {
  // TODO
}

bool GameIAPShop::IsInitializationFinishedValid() const {
  // TODO
  return false;
}

const IAPShopItem* GameIAPShop::FindSkuShopItem(const std::string&) const {
  // TODO
  return nullptr;
}

std::string GameIAPShop::GetRealPriceInfo(const std::string&) const {
  // TODO
  return {};
}

void GameIAPShop::OnClickBuy(const std::string&) {
  // TODO
}

void GameIAPShop::SetPurchaseAfterOpenShop(const std::string&) {
  // TODO
}
