/*
 * Works as the fort of the base does: the level in the player's state picks the model, at the
 * start and on each UpdateLighthouse.
 */
#include "sea/forts/BaseLighthouse.h"

#include "sea/forts/LevelModels.h"
#include "state/Player.h"
#include "state/bases/eBuilding.h"

COMPONENT(BaseLighthouse, FIELDS(lighthouse));

void BaseLighthouse::Start() {
  instance = this;
  UpdateLighthouse();
}

void BaseLighthouse::Update() { LevelModels::HoldCamera(lighthouse, eBuilding::Lighthouse); }

void BaseLighthouse::UpdateLighthouse() {
  if (instance) LevelModels::Show(instance->lighthouse, Player::GetLighthouseLevel());
}
