/*
 * Words the limit on ships that sail with the player; ForBuyer adds the skills named by WayToMore
 * once the fleet is full.
 */
#include "harbour/fleet/FleetLimit.h"

#include "harbour/skills/Ship_UI_Skills.h"
#include "state/Player.h"
#include "ui/text/Trl.h"

std::string FleetLimit::ForBuyer() {
  const int sailing = Player::GetNumberOfShipsReadyToSail(), allowed = Player::GetMaxFleetSize();
  // Only a limit above fleetSizeMax counts as none. At exactly that number the limit is still
  // told, but WayToMore adds nothing.
  if (allowed > Player::fleetSizeMax) return "";
  if (sailing < allowed) return Trl::GetFormat("tDealerFleet", sailing, allowed);
  return Trl::GetFormat("tDealerFleetFull", allowed) + " " + WayToMore();
}

std::string FleetLimit::WayToMore() {
  if (Player::GetMaxFleetSize() >= Player::fleetSizeMax) return "";
  const std::string last = Ship_UI_Skills::NameOf(eSkill::fleetSize4);
  if (Player::upgrade.Has(eSkill::fleetSize3)) return Trl::GetFormat("tFleetSizeInfo3", last);
  return Trl::GetFormat("tFleetSizeInfo2", Ship_UI_Skills::NameOf(eSkill::fleetSize3), last);
}
