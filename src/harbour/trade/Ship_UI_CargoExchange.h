#pragma once

#include "harbour/trade/AmountPicker.h"
#include "state/fleet/Manifest.h"

/// Shifts goods and sailors between two of the player's holds in one place: ships, or a ship and the warehouse.
class Ship_UI_CargoExchange : public AmountPicker {
public:
  /// The upper and the lower side; both null when there are not two holds here.
  ManifestPtr m1, m2;

  void ManagePutCargo(int i) { StartMove(eCargo(i), true); }
  void ManageGetCargo(int i) { StartMove(eCargo(i), false); }
  void MoveCrew1() { StartMove(std::nullopt, true); }
  void MoveCrew2() { StartMove(std::nullopt, false); }
  void ProceedMove();

  /// Side 1 is the upper.
  void NextManifest(int i) { Step(i == 1, true); }
  void PrevManifest(int i) { Step(i == 1, false); }
  void SelectWarehouse1();
  void SelectWarehouse2();
  void OnCloseInMultiplayer();

  std::vector<Ref<Object>> nextButton;
  Ref<Text> name1, name2, weight1, weight2;
  Ref<Renderer> darker1, darker2;
  std::shared_ptr<Material> matShip, matWarehouse;
  Ref<Object> crew1, crew2;  ///< Buttons, captioned with the crew.
  Ref<Object> cargo1, cargo2;
  Ref<Object> selectWarehouse1, selectWarehouse2;
  Ref<Object> noSpaceWondow;
  Ref<Text> sliderWeightText;
  /// The picker's button for moving down, that for moving up, and its icon.
  std::array<Ref<Object>, 3> button;

private:
  void OnEnabled() override;
  void OnDisabled() override;
  std::string PickedName() const override;
  void ShowPickedFigures() override;

  void ManageShips();
  void EndManage();
  void ShowSides();
  void ShowCaptions();
  void Step(bool upper, bool forward);
  void PutOnSide(ManifestPtr& side, ManifestPtr item);
  void Refuse(std::string_view reasonKey);
  void StartMove(std::optional<eCargo> good, bool down);
  void MoveCargo(CargoHold& from, CargoHold& to);
  void MoveCrew(Manifest& from, Manifest& to);

  std::optional<eCargo> cargoType;  ///< Empty for sailors.
  bool moveDown = true;
  bool madeTransaction = false;
};
