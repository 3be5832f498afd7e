#pragma once

#include "engine/Engine.h"

/// What stands on a cell of the treasure island. Everything from `num` on can be walked over; `blocked` is the way to
/// the treasure, which nothing may be put on.
ENUM(eObstacle, stones, palm, palms2, rock, palms3, palmA, palmB, barrel, crate, mast, palmC, num, start, end, blocked,
     none);

/// The riddle of a treasure island: a square of cells on which the sailor walks straight on until something stops him,
/// and one clue for each walk on the way to the treasure. It is drawn from the shared generator, so seed that first.
class TreasurePuzzle {
public:
  /// Across and up the grid: the world's x and z.
  using Cell = glm::ivec2;
  static constexpr std::array<Cell, 4> aDir{{{0, 1}, {0, -1}, {1, 0}, {-1, 0}}};
  static constexpr float scale = 5;  ///< Metres to a cell.

  struct Clue {
    int direction = 0;  ///< In `aDir`.
    eObstacle stopsAt = eObstacle::mast;
    bool showsDirection = false;  ///< Otherwise the player is shown the obstacle.
  };

  int size = 1;
  Cell start, end;
  std::vector<Clue> clues;

  /// The higher the difficulty, from 0, the larger the island and the longer the way.
  explicit TreasurePuzzle(int difficulty);

  bool IsValid(Cell cell) const { return cell.x >= 0 && cell.x < size && cell.y >= 0 && cell.y < size; }
  eObstacle At(Cell cell) const { return map[Index(cell)]; }
  /// The cells that a walk covers.
  int MoveTime(Cell from, Cell dir) const;
  /// The grid is centred on the scene's origin.
  Vec3 Map2World(Cell cell) const { return Vec3(cell.x - size / 2, 0, cell.y - size / 2) * scale; }
  /// A letter for each cell, for the log.
  std::string ToString() const;

private:
  size_t Index(Cell cell) const { return size_t(cell.x + cell.y * size); }
  void SetMap(Cell cell, eObstacle value) { map[Index(cell)] = value; }
  /// False when the way has run into a corner.
  bool LayOutWay(int walks);
  bool AddWalk();
  bool IsValidPath(Cell from, Cell dir, int dist) const;
  void FillPath(Cell from, Cell dir, int dist);
  void Scatter();

  std::vector<eObstacle> map;
};
