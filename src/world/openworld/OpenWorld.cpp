#include "world/openworld/OpenWorld.h"

void OpenWorld::Initialize() {
  // TODO
}

bool OpenWorld::Active() {
  // TODO
  return false;
}
