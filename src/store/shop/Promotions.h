// The promotions that the configuration can run. A period is two UTC times, written as "2026-07-01_00:00:00".
#pragma once

#include "engine/Engine.h"

/// A product that follows a purchase for free.
struct FreeBonus {
  static constexpr int kEveryPurchase = -1;
  static constexpr std::string_view kAnyProduct = "*";  ///< Of his choice.

  /// The first of the lines "ID SKU [START END]" that applies at that time; one without a product when none does.
  static FreeBonus Choose(const std::vector<std::string>& lines, DateTime utcNow);

  int id = 0;  ///< Each is given once to a player.
  std::string sku;
  DateTime end;  ///< In UTC; the default when the offer has no end.
};

/// Reads "N [START END]", which is on for any N but 0.
bool IsPromotionOn(const std::string& value, DateTime utcNow);
