#pragma once

#include "engine/Engine.h"

ENUM(eGiveGiftMode, none, noGiftGiverInfo, gold, ship);

/// One gift that another player has sent.
struct GiftItem {
  int gift_id = 0;
  eGiveGiftMode mode = eGiveGiftMode::none;
  int goldValue = 0;
  std::string shipSave;
};

/// The gifts of one giver that are offered together.
struct GiftsFromPlayer {
  int giver_id = 0;
  std::string message;
  std::vector<GiftItem> items;
};
