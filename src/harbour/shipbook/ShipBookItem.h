#pragma once

#include "engine/Engine.h"
#include "state/fleet/eShipType.h"

/// One page of the ship book.
struct ShipBookItem {
  int id = 0;  ///< The ship type.
  eShipType type = eShipType::cargo;
  bool premium = false;
  std::string name;

  /// The pages of one of the book's three lists. A premium ship without a name of her own is left out.
  static std::vector<ShipBookItem> FillShipsList(eShipPurpose list);

  /// Her product id in the store.
  std::string Sku() const;
};
