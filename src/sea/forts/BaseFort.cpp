/*
 * Shows the fort model for the player's current level, at the start and again on each UpdateFort,
 * if a fort exists.
 */
#include "sea/forts/BaseFort.h"

#include "sea/forts/LevelModels.h"
#include "state/Player.h"
#include "state/bases/eBuilding.h"

COMPONENT(BaseFort, FIELDS(fort));

void BaseFort::Start() {
  instance = this;
  UpdateFort();
}

void BaseFort::Update() { LevelModels::HoldCamera(fort, eBuilding::Fort); }

void BaseFort::UpdateFort() {
  if (instance) LevelModels::Show(instance->fort, Player::GetFortLevel());
}
