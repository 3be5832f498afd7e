#pragma once

#include "engine/Engine.h"

ENUM(ChallangeType, none, bringCargoToCity, killShipsOfParty, killShipsOfType, findTreasure);

/// One day's challenge as the account server publishes it.
struct ChallangeParams {
  int id = 0;
  DateTime date;
  ChallangeType type = ChallangeType::none;
  int param1 = 0;  ///< How many; for goods, their weight.
  int param2 = 0;  ///< The eCargo, eParty or eShipType. `pirate1` stands for any clan.
  int param3 = 0;  ///< The town that wants the goods.

  /// From the three fields of a challenge; empty when one of them is malformed or out of range.
  static std::optional<ChallangeParams> Parse(std::string_view id, std::string_view date, std::string_view parameters);
  bool IsToday() const { return date.Date() == DateTime::Now().Date(); }
};
