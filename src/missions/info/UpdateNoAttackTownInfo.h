#pragma once

#include "engine/Engine.h"

/// Tells the player what his fleet lacks for an attack on a town.
class UpdateNoAttackTownInfo : public Component {
public:
  Ref<Text> description;

private:
  void OnEnabled() override;
};
