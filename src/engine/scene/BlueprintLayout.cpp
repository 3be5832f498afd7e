// Rows, columns and grids. Each lays its children out from a top-left corner at the origin and reports the
// room they take; the whole is then shifted onto its anchor.
#include "engine/scene/Blueprint.h"

namespace {

using Items = std::vector<Blueprint*>;

Vec2 Footprint(const Blueprint& item) { return *item.size * glm::abs(Vec2(item.scale)); }

Vec2 LargestFootprint(const Items& items) {
  Vec2 largest;
  for (const Blueprint* item : items) largest = glm::max(largest, Footprint(*item));
  return largest;
}

/// Puts the item into the cell with the given top-left corner. A nested layout may hang from its own anchor.
void Put(Blueprint& item, Vec2 corner, Vec2 cell, Vec2 align) {
  const Vec2 center = corner + cell * Vec2(0.5f, -0.5f) + (cell - Footprint(item)) * align * 0.5f;
  item.position += Vec3(center + Footprint(item) * item.anchor * 0.5f, 0);
}

/// `axis` is 0 for a row and 1 for a column.
Vec2 Stack(const Blueprint& layout, const Items& items, int axis) {
  const float direction = axis == 0 ? 1 : -1;
  Vec2 whole = layout.size.value_or(LargestFootprint(items));
  float length = 0;
  for (Blueprint* item : items) {
    if (item != items.front()) length += layout.gap[axis];
    Vec2 corner, cell = whole;
    corner[axis] = length * direction;
    cell[axis] = Footprint(*item)[axis];
    Put(*item, corner, cell, layout.align);
    length += cell[axis];
  }
  whole[axis] = length;
  return whole;
}

Vec2 Tile(const Blueprint& layout, const Items& items) {
  const int columns = std::max(layout.columns, 1), count = int(items.size());
  const Vec2 cell = layout.cell.value_or(LargestFootprint(items)), pitch = cell + layout.gap;
  for (int i = 0; i < count; ++i) Put(*items[i], Vec2(i % columns, -(i / columns)) * pitch, cell, layout.align);
  return Vec2(std::min(count, columns), (count + columns - 1) / columns) * pitch - layout.gap;
}

}  // namespace

void Blueprint::LayOut() {
  for (Blueprint& child : children) child.LayOut();
  if (kind != Kind::row && kind != Kind::column && kind != Kind::grid) return;

  Items items;
  for (Blueprint& child : children) {
    if (!child.size && cell && child.kind != Kind::slot) child.size = cell;
    if (child.size) items.push_back(&child);
  }
  if (items.empty()) return;
  const Vec2 whole = kind == Kind::grid ? Tile(*this, items) : Stack(*this, items, kind == Kind::row ? 0 : 1);
  const Vec2 anchorPoint = whole * Vec2(anchor.x + 1, anchor.y - 1) * 0.5f;
  for (Blueprint* item : items) item->position -= Vec3(anchorPoint, 0);
  if (!size) size = whole;
}
