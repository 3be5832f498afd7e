/*
 * Spawns the open-world area and keeps the instance that Active() tests.
 */
#include "world/openworld/OpenWorld.h"

#include "world/map/Map.h"

void OpenWorld::Initialize() { instance = Templates::Spawn("Area/Area_OpenWorld", kZero); }

Vec2 OpenWorld::PositionFromLocation(int area) { return Map::GetLocationPos(area); }
