#pragma once

#include "engine/Engine.h"

/// The window on the seven named pirate clans: where each sails from now. A clan's flag grows more ragged each time
/// the player drives it from a base.
class Pirates : public Component {
public:
  std::vector<Ref<Text>> text;
  std::vector<Ref<Renderer>> flag;

private:
  void OnEnabled() override;
};
