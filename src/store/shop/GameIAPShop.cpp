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
