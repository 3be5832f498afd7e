#pragma once

#include <cstddef>
#include <functional>
#include <vector>

/// The cells of a square grid that can be reached from some starting cells, by steps along rows and columns.
class Flood {
public:
  struct Cell {
    int x = 0, y = 0;
  };

  Flood(int side, const std::vector<Cell>& starts, const std::function<bool(Cell)>& isOpen);

  bool Reaches(Cell cell) const { return IsInside(cell) && reached[Index(cell)]; }

private:
  bool IsInside(Cell cell) const { return cell.x >= 0 && cell.x < size && cell.y >= 0 && cell.y < size; }
  std::size_t Index(Cell cell) const { return std::size_t(cell.y * size + cell.x); }

  int size;
  std::vector<bool> reached;
};
