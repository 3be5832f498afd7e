#pragma once

#include "engine/Engine.h"

/// Keeps the text on its object showing the player's gold.
class Gold : public Component {
private:
  void Start() override;
  void Update() override;
  void Show();

  int gold = 0;  ///< As last shown.
};
