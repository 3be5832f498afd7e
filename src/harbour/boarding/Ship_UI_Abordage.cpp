#include "harbour/boarding/Ship_UI_Abordage.h"

COMPONENT(Ship_UI_Abordage);

bool Ship_UI_Abordage::IsAShip(const Ship*) const {
  // TODO
  return false;
}
