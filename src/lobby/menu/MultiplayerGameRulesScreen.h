#pragma once

#include "lobby/menu/MultiplayerScreen.h"

/// The rules of fair play, with the figures that the configuration gives them.
class MultiplayerGameRulesScreen : public MultiplayerScreen {
public:
  Ref<Text> infoText;

private:
  void Start() override;
};
