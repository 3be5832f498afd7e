/*
 * Turns a number of languages into button centres, filling rows from the top in one, two or three
 * columns and putting the back button last.
 */
#include "ui/menu/LanguageLayout.h"

namespace {

constexpr float kRowStep = 1.25f;
constexpr float kBackButtonStep = 1.35f;
constexpr float kPairColumn = 1.1f;
constexpr float kOuterColumn = 2.1f;

/// More than this many start higher up; more than `kMostAboveBack` share their last row with "back".
constexpr int kMostInThreeRows = 9;
constexpr int kMostAboveBack = 12;

float ColumnX(int column, int columns) {
  if (columns == 2) return column == 0 ? -kPairColumn : kPairColumn;
  return columns == 1 ? 0 : float(column - 1) * kOuterColumn;
}

}  // namespace

std::vector<Vec2> LanguageButtonPositions(int count) {
  const float top = count > kMostInThreeRows ? 2.5f : 2;
  const int columns = count <= 3 ? 1 : count <= 6 ? 2 : 3;
  const bool backInLastRow = count > kMostAboveBack;

  std::vector<Vec2> positions;
  for (int i = 0; i < count; ++i) {
    const int row = i / columns;
    // Above 12, a short last row keeps its three-column places, so 13 leaves the middle one free;
    // otherwise it is centred, as with 8, whose last two stand at -1.1 and 1.1.
    const int inRow = backInLastRow ? columns : std::min(columns, count - row * columns);
    positions.emplace_back(ColumnX(i % columns, inRow), top - float(row) * kRowStep);
  }
  // Without languages there is no last row to measure from.
  if (positions.empty()) return {{0, top}};
  const float lastRow = positions.back().y;
  positions.push_back(backInLastRow ? Vec2(kOuterColumn, lastRow) : Vec2(0, lastRow - kBackButtonStep));
  return positions;
}
