/*
 * Builds the island's grid by drawing walks one after another, each ending against an obstacle,
 * and starting afresh when the way gets stuck. The last cell reached holds the treasure. Only then
 * are stray obstacles added, and only on empty cells, so they cannot cut the way. The order of the
 * draws matters, as the result depends on the shared generator.
 */
#include "world/treasure/TreasurePuzzle.h"

namespace {

constexpr int kSmallestSize = 16, kLargestSize = 20;
constexpr int kFewestWalks = 2, kMostWalks = 13;
constexpr int kTriesPerWalk = 21;
constexpr int kCellsPerScatteredObstacle = 4;
/// The kinds after these only ever mark the way.
constexpr int kScatteredKinds = int(eObstacle::barrel);

}  // namespace

// Integer division raises the size in steps: difficulty 4 gives 16, 5 gives 19, and from 10 on it
// stays at 20.
TreasurePuzzle::TreasurePuzzle(int difficulty) : size(std::min(kLargestSize, difficulty / 5 * 3 + kSmallestSize)) {
  while (!LayOutWay(std::min(kMostWalks, difficulty + kFewestWalks))) {
  }
  SetMap(start, eObstacle::start);
  SetMap(end, eObstacle::end);
  Scatter();
}

bool TreasurePuzzle::LayOutWay(int walks) {
  map.assign(size_t(size * size), eObstacle::none);
  clues.clear();
  start.x = 3 + Random::Range(0, size / 2);
  start.y = 3 + Random::Range(0, size / 2);
  SetMap(start + aDir[size_t(Random::Range(0, 4))], eObstacle::mast);
  end = start;
  while (std::ssize(clues) < walks) {
    if (!AddWalk()) return false;
  }
  return true;
}

bool TreasurePuzzle::AddWalk() {
  for (int attempt = 0; attempt < kTriesPerWalk; ++attempt) {
    const int direction = Random::Range(0, 4);
    const int dist = attempt == 0 ? Random::Range(4, 8) : Random::Range(3, 7);
    const Cell dir = aDir[size_t(direction)];
    if (!IsValidPath(end, dir, dist)) continue;

    const bool showsDirection = Random::Range(0, 4) == 0;
    const auto obstacle = eObstacle(Random::Range(0, int(eObstacle::num)));
    clues.push_back({direction, obstacle, showsDirection});
    // With dist 4, the obstacle lands 4 cells on and the walk ends 3 cells on, right before it.
    // That last cell is blocked as well, which does not hinder the next walk, as IsValidPath
    // begins at step 1.
    FillPath(end, dir, dist);
    SetMap(end + dir * dist, obstacle);
    end += dir * (dist - 1);
    return true;
  }
  return false;
}

bool TreasurePuzzle::IsValidPath(Cell from, Cell dir, int dist) const {
  for (int step = 1; step <= dist; ++step) {
    if (!IsValid(from + dir * step) || At(from + dir * step) != eObstacle::none) return false;
  }
  return true;
}

void TreasurePuzzle::FillPath(Cell from, Cell dir, int dist) {
  for (int step = 0; step < dist; ++step) SetMap(from + dir * step, eObstacle::blocked);
}

void TreasurePuzzle::Scatter() {
  // This counts draws, not obstacles: size 16 makes 64 draws, and those on a taken cell are lost.
  for (int count = size * size / kCellsPerScatteredObstacle; count > 0; --count) {
    Cell cell;
    cell.x = Random::Range(0, size);
    cell.y = Random::Range(0, size);
    if (At(cell) == eObstacle::none) SetMap(cell, eObstacle(Random::Range(0, kScatteredKinds)));
  }
}

int TreasurePuzzle::MoveTime(Cell from, Cell dir) const {
  int cells = 0;
  for (Cell next = from + dir; IsValid(next) && At(next) >= eObstacle::num; next += dir) ++cells;
  return cells;
}

std::string TreasurePuzzle::ToString() const {
  // In the order of eObstacle, whose values index it.
  static constexpr std::array kLetters{"s", "p", "P", "r", "Y", "p", "p", "b", "c", "m", "p", "o", "S", "E", "x", ". "};
  std::string text;
  for (int written = 0; const eObstacle cell : map) {
    text += kLetters[size_t(cell)];
    if (++written % size == 0) text += '\n';
  }
  return text;
}
