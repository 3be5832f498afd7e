#pragma once

#include "engine/core/Enum.h"

ENUM(eIndependentMissionType, safeTrade, riskyTrade, piracy);

/// The record of a ship that the player has sent away to trade or plunder on her own.
struct IndependentMissionShip {
  int shipUID = 0;
  eIndependentMissionType missionType = eIndependentMissionType::safeTrade;
  int startDay = 0;
  int lastEarningsDay = 0;
  int nextEarningsDay = 0;
  int returnDay = 0;  ///< 0 until she is called back.
  int returnToArea = 0;
  int totalEarningsGold = 0;
};
