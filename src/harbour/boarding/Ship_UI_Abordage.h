#pragma once

#include "engine/Engine.h"

class Ship;

/// The boarding screen.
class Ship_UI_Abordage : public Component {
public:
  static inline Ref<Ship_UI_Abordage> instance;
  static inline bool abordage = false;       ///< The panel is open.
  static inline bool buttonVisible = false;  ///< The board button shows.

  Ref<Object> abordageScreen;

  /// Whether `ship` is the one being boarded.
  bool IsAShip(const Ship* ship) const;
};
