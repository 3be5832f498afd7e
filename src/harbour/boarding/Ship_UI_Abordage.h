#pragma once

#include "engine/Engine.h"

class Ship;

/// The boarding screen.
class Ship_UI_Abordage : public Component {
public:
  static inline Ref<Ship_UI_Abordage> instance;

  Ref<Object> abordageScreen;

  /// Whether `ship` is the one being boarded.
  bool IsAShip(const Ship* ship) const;
};
