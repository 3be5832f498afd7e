#include "match/spawn/PlayerMulti.h"

void PlayerMulti::OnPickedCargoPickup(CargoPickup*) {
  // TODO
}
