#pragma once

#include "engine/Engine.h"

/// The table of all ship classes, with the range of their figures and how many of each the player owns. Each text is
/// one column.
class Window_ShipTypes : public Component {
public:
  Ref<Text> nameText, shipsText, sailText, hullText, crewText, cannonText, cargoText, broadsideText;

private:
  void OnEnabled() override;
};
