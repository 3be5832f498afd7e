/*
 * Turns a manifest into finished display strings, so the screens that show them need not keep the
 * manifest.
 */
#include "harbour/shipyard/ShipFigures.h"

#include "harbour/fleet/Ship_Info.h"
#include "state/fleet/Manifest.h"
#include "state/fleet/ShipData.h"

ShipFigures::ShipFigures(const Manifest& ship)
    : hull(Ship_Info::HullTextNum(ship)),
      sails(Ship_Info::SailTextNum(ship)),
      crew(Ship_Info::CrewTextNum(ship)),
      cargo(Ship_Info::CargoTextNum(ship, false)),
      cannons(Ship_Info::GunsTextNum(ship)),
      broadside(Ship_Info::BroadsideRatioTextNum(ship)),
      deadAngle(Ship_Info::SteamOrDeadAngleTextNum(ship)) {
  const ShipDataElement& row = ShipData::Get(ship.typeID);
  // Both speeds come from the table row of the type, not from the manifest; the unit goes with the
  // first alone.
  speed = Ship_Info::KnotsTextNum(row.speed.x) + " kn";
  sideSpeed = Ship_Info::KnotsTextNum(row.speed.y);
}
