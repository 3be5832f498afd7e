#pragma once

#include "engine/Engine.h"

/// The chart seller. Each purchase opens one more section of the world map, and no port sells two in a row.
class Ship_UI_BuyMap : public Component {
public:
  /// Where the last chart was bought. It is not saved.
  static inline int lastPort = -1;

  Ref<Text> status, price;
  Ref<Object> button;

  static int MapPrice();
  void BuyMap();

private:
  void OnEnabled() override { UpdateButtons(); }
  void UpdateButtons();
};
