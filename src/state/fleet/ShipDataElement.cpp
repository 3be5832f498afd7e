/*
 * Derives gun counts, the dead angle, the building price and the side height from one table row.
 * The blocked upgrades hold back bow and stern guns, while a ship's own upgrades bear only on the
 * dead angle.
 */
#include "state/fleet/ShipDataElement.h"

#include "sea/batteryDirection.h"
#include "state/fleet/Manifest.h"

bool ShipDataElement::HasUpgrade(eUpgrade id) const { return std::ranges::count(upgrade, id) > 0; }

bool ShipDataElement::HasBlockedUpgrade(eUpgrade id) const { return std::ranges::count(blockUpgrade, id) > 0; }

int ShipDataElement::GetTotalGunsCount(bool front, bool back) const {
  int count = GetGunsCount(batteryDirection::right) + GetGunsCount(batteryDirection::left);
  if (front && !HasBlockedUpgrade(eUpgrade::cannonFront)) count += GetGunsCount(batteryDirection::front);
  if (back && !HasBlockedUpgrade(eUpgrade::cannonBack)) count += GetGunsCount(batteryDirection::back);
  return count;
}

// Bow and stern guns count here only if their upgrade is built in.
int ShipDataElement::GetInitialTotalGunsCount() const {
  return GetTotalGunsCount(HasUpgrade(eUpgrade::cannonFront), HasUpgrade(eUpgrade::cannonBack));
}

float ShipDataElement::GetDeadAngle(const Manifest* item) const {
  // The second grade is tested first because the two do not add up: 20 degrees become 18 with it
  // and 19 with the first alone.
  if (item && item->upgrade.Has(eUpgrade::deadAngle2)) return deadAngle * 0.9f;
  if (item && item->upgrade.Has(eUpgrade::deadAngle1)) return deadAngle * 0.95f;
  return deadAngle;
}

float ShipDataElement::GetDeadAngleCos(const Manifest* item) const { return std::cos(GetDeadAngle(item) * kDegToRad); }

int ShipDataElement::GetBuildPrice() const {
  // Cargo is priced by full steps of 25, so a hold of 60 adds 10 and one of 24 adds nothing.
  return cargo / 25 * 5 + hull * 10 + sail * 10 + GetTotalGunsCount(true, true) * 50;
}

int ShipDataElement::GetBroadsideRatio() const { return RoundToInt(barrelPosY); }

std::string ShipDataElement::GetBroadsideRatioText() const { return std::to_string(GetBroadsideRatio()); }
