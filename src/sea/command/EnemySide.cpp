/*
 * Projects the direction to the nearest enemy onto the ship's own right axis: the sign picks the
 * side, and a sine below 0.5, within 30 degrees of bow or stern, picks none.
 */
#include "sea/command/EnemySide.h"

#include "sea/batteryDirection.h"
#include "ships/Ship.h"
#include "ships/ShipsManager.h"

namespace {

constexpr float kAbeam = 0.5f;  ///< The sine of the angle off the bow or stern.
constexpr float kWithin = 400;  // metres

}  // namespace

std::optional<batteryDirection> SideOfNearestEnemy(const Ship& ship) {
  const Ship* enemy = ShipsManager::FindNearestShipEnemyParty(&ship);
  if (!enemy) return std::nullopt;
  const Vec3 toEnemy = enemy->object->Position() - ship.object->Position();
  const float toStarboard = Dot(Normalize(toEnemy), ship.object->Right());
  if (Length(toEnemy) > kWithin || std::abs(toStarboard) < kAbeam) return std::nullopt;
  return toStarboard > 0 ? batteryDirection::right : batteryDirection::left;
}
