#include "world/sea/SeaBottom.h"

COMPONENT(SeaBottom);

void SeaBottom::UpdateY(float) {
  // TODO
}
