/*
 * Switches on the lighthouse whose index is the area modulo their number: of three, area 7 shows
 * index 1. Without a town, the player's area counts.
 */
#include "world/openworld/Lighthouse_OpenWorld.h"

#include "state/Player.h"
#include "world/map/Location.h"
#include "world/openworld/OpenWorldGenerator.h"

COMPONENT(Lighthouse_OpenWorld, FIELDS(lighthouse));

void Lighthouse_OpenWorld::OnEnabled() {
  const Location* town = OpenWorldGenerator::townLocation;
  const size_t area = size_t(town ? town->area : Player::area);
  for (size_t i = 0; i < lighthouse.size(); ++i) SetActive(lighthouse[i], i == area % lighthouse.size());
}
