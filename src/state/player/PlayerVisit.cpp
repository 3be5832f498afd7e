// What a port has to offer from the moment the captain comes in until he leaves.
#include "state/Player.h"
#include "state/cargo/Cargo.h"

void Player::BeginVisit() {
  career.business.visit = {.siegeNewsDue = true, .townNewsDue = true};
  currentChallangeOfTheDayCounter2 = 0;  // Once he has sailed, what he bought here is cargo like any other.
}

void Player::SetPortGoods(int port, eCargo dear, eCargo cheap) {
  career.business.goodsArea = port;
  expensiveCargo = dear;
  cheapCargo = cheap;
}

void Player::KeepPortGoods() {
  if (career.business.goodsArea == area) return;
  SetPortGoods(area, Cargo::GetExpensiveCargoOf(area, day), Cargo::GetCheapCargoOf(area, day));
}
