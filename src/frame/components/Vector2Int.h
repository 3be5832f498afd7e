#pragma once

/// A pair of whole numbers, such as a cell of a board.
struct Vector2Int {
  int x = 0;
  int y = 0;

  bool operator==(const Vector2Int&) const = default;
};
