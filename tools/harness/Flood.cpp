/*
 * Finds the cells of a square grid that can be reached from the starts through open cells, in
 * steps along the two axes.
 */
#include "harness/Flood.h"

Flood::Flood(int side, const std::vector<Cell>& starts, const std::function<bool(Cell)>& isOpen)
    : size(side), reached(std::size_t(side * side)) {
  std::vector<Cell> front;
  const auto enter = [&](Cell cell) {
    if (!IsInside(cell) || Reaches(cell) || !isOpen(cell)) return;
    // Marked when stacked, not when taken, so no cell is stacked twice and the loop ends.
    reached[Index(cell)] = true;
    front.push_back(cell);
  };
  for (const Cell start : starts) enter(start);
  while (!front.empty()) {
    const Cell at = front.back();
    front.pop_back();
    enter({at.x + 1, at.y});
    enter({at.x - 1, at.y});
    enter({at.x, at.y + 1});
    enter({at.x, at.y - 1});
  }
}
