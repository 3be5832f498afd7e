/*
 * Turns a place's degrees into chart and texture positions, and reads the table of sections once,
 * on the first call.
 */
#include "world/chart/PlaceTable.h"

#include "world/chart/ChartProjection.h"

RECORD(PlaceRow, FIELDS(area, type, name, party, size, premium, hidden, minTask, at));
RECORD(SectionRow, FIELDS(place));

Vec2 PlaceRow::ChartPosition() const {
  // Swapped, because `at` holds north first while Point takes east first.
  const auto [x, y] = ChartProjection::ToChart({at.y, at.x});
  return {x, y};
}

Vec2 PlaceRow::TexturePosition() const {
  const auto [u, v] = ChartProjection::ToTexture({at.y, at.x});
  return {u, v};
}

const std::vector<SectionRow>& ChartSections() {
  static const std::vector<SectionRow> sections = ReadTable<SectionRow>("places");
  return sections;
}
