#pragma once

#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/core/Math.h"
#include "engine/core/Xml.h"

/// An object as a content file describes it, once templates, parameters, repeats and layouts have been
/// worked out. docs/content.md describes the language.
///
/// A mistake in one element is logged with its place and the rest is still read; a missing or malformed
/// file throws ContentError.
struct Blueprint {
  enum class Kind { object, row, column, grid, space, slot };

  /// Its children are the scene's roots. Kept for the next load.
  static const Blueprint& OfScene(std::string_view file);
  static Blueprint OfScene(const XmlElement& scene);
  static Blueprint OfTemplate(std::string_view path);
  static std::string TemplateFile(std::string_view path);

  /// Places the children of every row, column and grid in the tree.
  void LayOut();

  Kind kind = Kind::object;
  std::string name;
  std::string tag;
  std::optional<int> layer;
  bool active = true;
  Vec3 position;
  Quat rotation;
  Vec3 scale = kOne;
  std::vector<XmlElement> components;
  std::vector<Blueprint> children;

  // For layouts.

  std::optional<Vec2> size;
  std::optional<Vec2> cell;
  Vec2 gap;
  int columns = 1;
  /// -1 is left or bottom, 0 the centre, 1 right or top.
  Vec2 align, anchor;

  /// On a slot, its identity; on a template's root, the slot that takes further children.
  int slot = 0;
};
