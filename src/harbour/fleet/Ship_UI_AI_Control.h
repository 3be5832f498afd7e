#pragma once

#include "harbour/fleet/ShipList.h"

/// The fleet's orders at sea: how each captain behaves and what his guns load.
class Ship_UI_AI_Control : public ShipList {
public:
  // For every ship at once.
  void SetAIType(int i);
  void SetAmmo(int i);

private:
  void OnEnabled() override;
  Task BuildList();
};
