#pragma once

#include "engine/Engine.h"
#include "harbour/shipyard/PlanPrices.h"

struct ShipDataElement;

/// The ship plans that the player has gathered. In a base, the shipyard builds from a complete plan as often as he
/// pays, and the construction office completes one plan at a time.
class Window_ShipPlans : public Component {
public:
  Ref<Text> descriptionText;
  /// One line for each plan: class, percent held, price, hull, guns and hold.
  Ref<Text> nameText, shipsText, crewText, hullText, cannonText, cargoText;
  /// The patterns of the rows' buttons. They lie in `scroller`, on the first row.
  Ref<Object> button, buttonStartConstructionOffice, buttonConstructionOfficeInfo;
  Ref<Object> scroller;
  Ref<Object> noPlansInfo;
  float spaceY = 0.9f;  ///< The columns' line height.

  // Each takes a ship type id.

  void BuildShip(int id);
  void AddToConstructionOffice(int id);
  void ShowConstructionOfficeInfo(int id);

private:
  void OnEnabled() override { FillRows(); }
  void OnDisabled() override { RemoveButtons(); }
  void FillRows();
  void AddRow(const ShipDataElement& type, int percent, int row);
  Object* AddButton(const Object& pattern, int id, int row);
  void RemoveButtons();

  void OnAddConstructionOfficeInfoResult(bool ret);
  void OnCloseConstructionOfficeInfo(bool ret);

  std::vector<Ref<Object>> tmpB;
  // The development that the player is being asked about.
  int currConstructionOfficeId = 0;
  PlanDevelopment currDevelopment;
};
