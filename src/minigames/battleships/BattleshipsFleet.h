// The rules of a battleships fleet: its ten ships, where they may lie, and how their places are written down.
#pragma once

#include "engine/Engine.h"

ENUM(eBShipType, mast4, mast3, mast2, mast1);
/// The way a ship runs from her anchor cell; each is a quarter turn anticlockwise from the one before.
ENUM(eBShipDir, up, left, down, right);

/// Column from the left and row from the top.
using BoardCell = glm::ivec2;
inline constexpr int boardSize = 10;
bool IsOnBoard(BoardCell cell);

/// One ship, as long in cells as she has masts.
struct BShipInfo {
  eBShipType type = eBShipType::mast1;
  BoardCell anchor{0, 0};
  eBShipDir dir = eBShipDir::down;

  int GetMastsCount() const { return 4 - int(type); }
  /// From one of her cells to the next.
  BoardCell Step() const;
  std::vector<BoardCell> GetBoardCoords() const;
  bool IsPointInCoords(BoardCell cell) const;
  /// Also at a corner.
  bool Touches(const BShipInfo& other) const;

  /// Pulls her in until no cell sticks out.
  void ClampBoardPositionToBoard();
  /// A quarter turn clockwise about one of her cells, staying on the board.
  void TurnAbout(BoardCell pivot);

  bool operator==(const BShipInfo&) const = default;
};

/// Longest first: one ship of four masts, two of three, three of two and four of one.
using BattleshipsFleet = std::vector<BShipInfo>;

BattleshipsFleet DefaultFleet();
BattleshipsFleet RandomFleet();
/// She touches no other ship of the fleet.
bool IsValidShipPosition(const BattleshipsFleet& fleet, size_t ship);

/// "x;y;dir;x;y;dir..."
std::string GetShipsAsString(const BattleshipsFleet& fleet);
/// Anything but ten ships that lie on the board gives the default fleet.
BattleshipsFleet ReadShipsFromString(std::string_view text);
/// Keeps a board string from a casual glance; a second pass restores it. ASCII stays ASCII.
std::string Scramble(std::string_view text, std::string_view key);
