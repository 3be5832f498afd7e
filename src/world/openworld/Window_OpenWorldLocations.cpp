#include "world/openworld/Window_OpenWorldLocations.h"

COMPONENT(Window_OpenWorldLocations);

void Window_OpenWorldLocations::AllowDockingAfterTownBattle() {
  // TODO
}
