#pragma once

#include "state/fleet/eShipType.h"

/// What all variants of a class have in common: a row of content/tables/ship_classes.xml.
struct ShipClass {
  eShipType type = eShipType::cargo;
  int shipMap = 0;  ///< The first section of the chart in which it is met.
  int portFee = 0;
  /// Whether a random warship, or a random merchantman, may be of this class.
  bool military = false;
  bool civil = false;
  /// The ranks of the captains who command it.
  int minRank = 0;
  int maxRank = 0;

  static const ShipClass& Of(eShipType type);
};
