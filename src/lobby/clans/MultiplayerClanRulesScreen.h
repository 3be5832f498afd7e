#pragma once

#include "lobby/menu/MultiplayerScreen.h"

/// Explains who may found a clan, and within which limits.
class MultiplayerClanRulesScreen : public MultiplayerScreen {
public:
  Ref<Text> infoText;

  void OnBack() override;

private:
  void Start() override;
};
