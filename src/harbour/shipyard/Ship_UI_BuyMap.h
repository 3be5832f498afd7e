#pragma once

#include "engine/Engine.h"

/// The chart seller. Each purchase opens one more section of the world map, and no port sells two running.
class Ship_UI_BuyMap : public Component {
public:
  static int& lastPort;  ///< Where he bought his last chart.

  Ref<Text> status, price;
  Ref<Object> button;

  static int MapPrice();
  void BuyMap();

private:
  void OnEnabled() override { UpdateButtons(); }
  void UpdateButtons();
};
