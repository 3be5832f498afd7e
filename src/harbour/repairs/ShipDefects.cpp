/*
 * Measures damage by subtracting a ship's present state from her full one.
 */
#include "harbour/repairs/ShipDefects.h"

#include "state/fleet/Manifest.h"
#include "state/fleet/ShipData.h"

ShipDefects ShipDefects::Of(const Manifest& ship) {
  // The full value counts once for each side: 100, with 80 and 90 left, gives 200 - 80 - 90 = 30.
  return {.hull = 2 * ShipData::GetHull(ship) - ship.GetHull() - ship.GetHullLeft(),
          .sails = 2 * ShipData::GetSail(ship) - ship.GetSail() - ship.GetSailBack(),
          .guns = GunPlaces(ship) - ship.GetTotalGunsCount()};
}

int ShipDefects::GunPlaces(const Manifest& ship) {
  return ShipData::Get(ship.typeID)
      .GetTotalGunsCount(ship.upgrade.Has(eUpgrade::cannonFront), ship.upgrade.Has(eUpgrade::cannonBack));
}
