#pragma once

#include "engine/Engine.h"

class Manifest;
class MUI_click_Effect;

/// The ships that lie in one port, that sail with the player in the open world, or that are away on their own.
struct ShipsListPort {
  int area = 0;
  std::vector<std::shared_ptr<Manifest>> ships;
};

/// The map's fold-out list of the whole fleet, by where each ship lies. It shows the rows that fit on the screen and
/// moves by whole rows.
class ShipsList : public Component {
public:
  static constexpr int kOpenWorldArea = -1;
  /// False for an area whose group is folded.
  static std::map<int, bool>& showShipsFromPort;

  /// The rows to copy. The first lies where the list begins, the second one row lower.
  Ref<Object> shipsListPortText, shipsListShipText;
  /// Made for those two rows; it grows downward.
  Ref<Object> shipsListBkg;
  Ref<MUI_click_Effect> shipsListScrollPrev, shipsListScrollNext;
  /// No row reaches below this.
  Ref<Object> anchorLowerLeft;
  float shipsListScrollSpeed = 5;
  float shipsListScrollButtonsSpeed = 10;

  /// The player's own whereabouts first, then by area.
  static std::vector<ShipsListPort> PrepareShipsList();
  void FillShipsList();

  void OnClickShipsListPrev() { ScrollBy(-1); }
  void OnClickShipsListNext() { ScrollBy(1); }
  void OnClickShipsListPort(int idx);
  /// Takes the group's index in millions, plus the ship's.
  void OnClickShipsListShip(int idx);

private:
  struct Row {
    int group;
    std::optional<int> ship;  ///< None for the group's header.
  };

  void OnEnabled() override { FillShipsList(); }
  void Update() override { StepScrollShipsList(); }
  void OnDisabled() override { SetDragging(false); }

  std::vector<Row> UnfoldedRows() const;
  float RowHeight() const;
  int RowsThatFit() const;
  void AddRow(const Row& row);
  void FitBackground();
  void ScrollBy(int rows);

  void StepScrollShipsList();
  void TrackDrag();
  void SetDragging(bool dragging);
  float ScrollMovement();

  std::vector<ShipsListPort> currentShipsList;
  std::vector<Ref<Object>> shipsListItems;
  std::optional<Rect> shipsListInitBkg;  ///< Its centre and size.
  int shipsListFirstVisibleIndex = 0;
  float shipsListScrollSum = 0;
  float arrowHeldSeconds = 0;
  bool shipsListDragChecked = false;
  bool shipsListDragging = false;
};
