#pragma once

#include "engine/Engine.h"

class GameIAPShop_Callbacks;
enum class eSpecial;
enum class eVideoRewardType;

/// The shop screen and its purchases.
class GameIAPShop : public Component {
public:
  Ref<Object> shopScreen;
  Ref<GameIAPShop_Callbacks> gameCallbacks;

  static std::string GetSkuForTrl(const std::string& sku) { return sku; }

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
