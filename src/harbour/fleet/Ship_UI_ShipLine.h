#pragma once

#include "harbour/fleet/ShipList.h"

class Ship_UI_Ships;

/// A ship in the fleet list: her figures, and the buttons that have her sail, stay or move up the order.
class Ship_UI_ShipLine : public ShipListLine {
public:
  /// Name, type, hull, sails, crew, guns, load, running speed, close-hauled speed, no-go zone, match tier, height of
  /// side. Any may be missing.
  std::array<Ref<Text>, 12> text;
  /// "Set sail", "stay in port", "move up", and the notice that she is short of hands.
  std::array<Ref<Object>, 4> button;
  Ref<Text> textMultiplayerCount;
  Color colorNotSelectable = kWhite;

  /// `idx` is her place among all the ships that the list was drawn from.
  void Init(Ship_UI_Ships* p, ManifestPtr mi, int idx);
  /// The ship with which this one can change places; set it before `Init`.
  void SetChangeShip(ManifestPtr other) { changeShip = std::move(other); }
  bool GetIsActiveShip() const;
  void UpdateSelectedCount();

  void SetSail();
  /// With `multiDoBack`, completing the choice for a match also leaves the list.
  Task SetSail2(bool multiDoBack);
  void StayInPort();
  void ChangeShipOrder();

private:
  void Update() override;
  bool WasJustDragged() const;
  bool CanBeSetActiveShip() const;
  void SetIsActiveShip(bool active);
  void SetStayInPort() { SetIsActiveShip(false); }
  void ShowState();
  void ShowFigures();

  Ref<Ship_UI_Ships> parent;
  int mIdx = 0;
  ManifestPtr changeShip;
  std::optional<double> lastDragTime;
  Vec2 dragSum{};  ///< Pixels.
};
