#pragma once

#include "engine/Engine.h"
#include "state/bases/eBuilding.h"

class Ship_UI_Building;

/// The board of a base: a button for each kind of building, named after it, with its level and its week's progress.
class Ship_UI_Buildings : public Component {
public:
  Ref<Ship_UI_Building> buildingWindow;
  std::vector<Ref<Object>> buildingButtons;
  Color colorFull = kWhite;
  Color colorDisabled = kWhite;  ///< For a kind that needs another building first.

  void OnClickBuilding(const std::string& name);
  /// `num` for a name that is no kind's.
  static eBuilding BuildingTypeFromName(std::string_view name);
  Object* GetBuildingButton(eBuilding type) const;

  void Verify() const override { CheckAllBuildingButtonsPresent(); }

private:
  void OnCreated() override;
  void OnEnabled() override;
  void CheckAllBuildingButtonsPresent() const;
  void UpdateBuildingButtons();
};
