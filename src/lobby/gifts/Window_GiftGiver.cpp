#include "lobby/gifts/Window_GiftGiver.h"

COMPONENT(Window_GiftGiver);

void Window_GiftGiver::SetGivingShip(Ship*) {
  // TODO
}
