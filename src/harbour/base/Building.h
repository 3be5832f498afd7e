// The buildings of a base as they stand on the shore.
#pragma once

#include "engine/Engine.h"
#include "state/bases/eBuilding.h"

/// The site of one kind of building. It draws the camera while the player is looking at that kind.
class Building : public Component {
public:
  eBuilding type = eBuilding::Warehouse;
  Ref<Object> building;  ///< The model; the fort and the lighthouse bring their own.
  Ref<Object> place;     ///< Stakes and string, which show the player where it would go.

  void ShowBuilt(bool built);

private:
  void Update() override;
};

/// Keeps the sites below it showing the buildings that the base has.
class BuildingsManager : public Component {
  void Update() override;

  int time = 0;  ///< The whole second of the next look.
};
