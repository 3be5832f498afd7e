#include "world/openworld/OpenWorld.h"

void OpenWorld::Initialize() {
  // TODO
}
