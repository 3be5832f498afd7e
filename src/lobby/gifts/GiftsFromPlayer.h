#pragma once

#include "engine/Engine.h"

ENUM(eGiveGiftMode, none, noGiftGiverInfo, gold, ship);

/// One gift between players: gold, or a ship.
struct GiftItem {
  int gift_id = 0;
  int giver_id = 0;
  /// `none` for an item that nobody can take: malformed, an unknown ship, or no gold.
  eGiveGiftMode mode = eGiveGiftMode::none;
  int goldValue = 0;
  std::string shipSave;
  std::string message;
  /// As the server listed it: "ID=7,GIVER_ID=12,ITEM=gold=500,MESSAGE=<Base64>".
  std::string entry;

  static GiftItem Parse(const std::string& entry);
  /// As the server takes it: "gold=500", or "ship=<Base64>".
  std::string ItemText() const;
};

/// The gifts of one giver that are offered together.
struct GiftsFromPlayer {
  static constexpr size_t kMostItems = 5;
  /// The message of a gift that its receiver has sent back.
  static constexpr std::string_view kRefuseMessage = "tGiftGiverRefuseMessage";

  int giver_id = 0;
  std::string message;
  std::vector<GiftItem> items;

  /// In the order in which the givers first appear.
  static std::vector<GiftsFromPlayer> Group(const std::vector<GiftItem>& gifts);
  bool IsReturned() const { return message == kRefuseMessage; }
};
