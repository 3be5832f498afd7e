#pragma once

#include <utility>

#include "engine/Engine.h"

/// Rows made by copying a hidden template, for the lists of the shop, the offer wall and the other games.
namespace ListRows {

/// A shown copy under `parent`, `index` steps from its origin. A step leads from the template to `nextPos`.
Object* Add(const Object& pattern, const Object& nextPos, Object* parent, int index);
/// Takes the row off the screen at once.
void Remove(Object* row);
/// Shows a downloaded picture, or nothing for an empty one.
void ShowPicture(Renderer& frame, const std::shared_ptr<Texture>& picture);

/// Empties a list of records, and removes the `group` of each.
template <class Row>
void RemoveAll(std::vector<Row>& rows) {
  for (const Row& row : std::exchange(rows, {})) Remove(row.group);
}

inline void FindPartIn(Object& row, Ref<Object>& part) { part = row.FindDescendant(part->name); }

template <class T>
void FindPartIn(Object& row, Ref<T>& part) {
  part = row.FindDescendant(part->object->name)->template Get<T>();
}

/// Turns references to parts of the template into references to their namesakes in a copy.
template <class... Parts>
void FindPartsIn(Object& row, Parts&... parts) {
  (FindPartIn(row, parts), ...);
}

}  // namespace ListRows
