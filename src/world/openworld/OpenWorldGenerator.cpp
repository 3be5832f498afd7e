#include "world/openworld/OpenWorldGenerator.h"

COMPONENT(OpenWorldGenerator);

bool OpenWorldGenerator::IsPointOnIsland(Vec3) {
  // TODO
  return false;
}

Vec3 OpenWorldGenerator::GetFreeRandomPointAround(Vec3, float, float) {
  // TODO
  return {};
}

Vec3 OpenWorldGenerator::GetPlayerMapOffset() {
  // TODO
  return {};
}
