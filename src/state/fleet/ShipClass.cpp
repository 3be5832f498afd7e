/*
 * Reads the ship class table once, on first use, and hands out references that stay good until the
 * program ends; an unknown class throws.
 */
#include "state/fleet/ShipClass.h"

#include "engine/Engine.h"

RECORD(ShipClass, FIELDS(type, shipMap, portFee, military, civil, minRank, maxRank));

const ShipClass& ShipClass::Of(eShipType type) {
  static const std::vector<ShipClass> classes = ReadTable<ShipClass>("ship_classes");
  const auto found = std::ranges::find(classes, type, &ShipClass::type);
  if (found == classes.end()) throw ContentError("tables/ship_classes.xml has no class " + EnumName(type));
  return *found;
}
