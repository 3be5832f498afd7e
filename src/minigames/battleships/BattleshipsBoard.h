#pragma once

#include <bitset>

#include "engine/Engine.h"
#include "minigames/battleships/BattleshipsFleet.h"

class BattleshipsWindow;
struct SendMessageParams;

/// One of the two boards of a game of battleships, with its fleet and the shots that have fallen on it. The player
/// lays his ships out on his own by dragging and tapping them, and shoots by tapping the enemy's, whose ships show
/// only once they are sunk. Its object is 1 across, centred, with y upward.
class BattleshipsBoard : public Component {
public:
  // Patterns: inactive children, which also give their copies their depth. Ships point up, and go by `eBShipType`.
  Ref<Object> linePlayer, lineEnemy;
  std::vector<Ref<Object>> shipModels, sunkModels;
  Ref<Object> hitMarker, missMarker;
  Color mastBadPosColor = Rgb(1, 0, 0);
  std::vector<Ref<Text>> letters, digits;

  void Init(BattleshipsWindow* owner, bool playersOwn);
  /// Keeps the labels their usual size on a board that is enlarged.
  void ScaleLabels(float factor);

  // The fleet.

  const BattleshipsFleet& Ships() const { return ships; }
  void SetShips(BattleshipsFleet fleet);
  void RandomizePositions();
  bool AreSomeShipsOnBadPos() const;
  bool IsInEditMode() const { return isEditMode; }
  void FinishEditMode();

  // Shots.

  /// Tells whether it hit. A shot off the board, or at a cell already shot, does nothing.
  bool SetClick(BoardCell cell);
  bool IsClick(BoardCell cell) const;
  bool AreAllShipsSunk() const;

  // The pointer.

  void RequiresExtInput(SendMessageParams& answer) const;
  void DownExt(const RayHit& hit);
  void DragExt(const RayHit& hit);
  void UpExt(const RayHit& hit);
  void ClickExt(const RayHit& hit) { UpExt(hit); }

private:
  void OnCreated() override;
  void FillLines();
  void UpdateShipsPos();
  void UpdateShipPos(size_t ship);
  /// Tints a ship that touches another.
  void UpdateShipBadPos(size_t ship);
  void Sink(size_t ship);
  bool IsShipSunkByClicks(const BShipInfo& ship) const;
  std::optional<size_t> GetShipFromBoardCoords(BoardCell cell) const;
  /// Off the board for a point on or beyond its edge, and for a miss.
  BoardCell GetBoardCoordsFromWorldPosition(const RayHit& hit) const;
  void FinishEditing(BoardCell releasedOn);

  Ref<BattleshipsWindow> window;
  bool isPlayerBoard = true;
  BattleshipsFleet ships;
  /// One for each ship; empty for an enemy ship that is afloat.
  std::vector<Ref<Object>> models;
  std::bitset<boardSize * boardSize> clicks;

  bool isEditMode = false;
  std::optional<size_t> editingShip;
  /// In the board's space: where the press fell, and the way there from the middle of the ship.
  Vec2 pressPoint, editingShipOffset;
  bool wasEditDragging = false;
  /// The press under way began on the board during the player's move.
  bool aiming = false;
};
