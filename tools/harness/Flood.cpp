#include "harness/Flood.h"

Flood::Flood(int side, std::vector<Cell> starts, const std::function<bool(Cell)>& isOpen)
    : size(side), reached(std::size_t(side * side)) {
  std::vector<Cell> front = std::move(starts);
  while (!front.empty()) {
    const Cell at = front.back();
    front.pop_back();
    if (!IsInside(at) || Reaches(at) || !isOpen(at)) continue;
    reached[Index(at)] = true;
    front.insert(front.end(), {{at.x + 1, at.y}, {at.x - 1, at.y}, {at.x, at.y + 1}, {at.x, at.y - 1}});
  }
}
