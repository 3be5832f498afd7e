#pragma once

#include "lobby/menu/MultiplayerScreen.h"

/// Says what the menu is waiting for, or what has gone wrong.
class MultiplayerInfoScreen : public MultiplayerScreen {
public:
  Ref<Text> infoText;

  void Show(const std::string& text);
  void OnBack() override;
};
