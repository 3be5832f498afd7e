#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "engine/render/Mesh.h"
#include "engine/render/TextStyle.h"

/// A text broken into lines and placed around its anchor, which lies at the origin.
class TextLayout {
public:
  /// With a `wrapWidth`, lines are also broken between words to fit it.
  TextLayout(std::string_view text, const TextStyle& style, float wrapWidth = 0);

  /// Where an anchor lies in a box, from (0, 0) at the bottom left to (1, 1).
  static Vec2 AnchorPoint(TextAnchor anchor);

  Bounds Block() const;
  /// Fills the mesh with glyph quads for the "text" material. Needs the graphics to be open.
  void Build(Mesh& mesh) const;

private:
  /// One coat of all the glyphs: the shadow, the outline or the letters themselves.
  struct Coat {
    Color color;
    Vec2 shift;  ///< In line heights.
    Vec2 edge;   ///< How much fatter and how much softer, as the shader takes it.
  };

  void AddWrapped(std::u32string_view paragraph, float wrapWidth);
  void AddCoat(Mesh& mesh, const Coat& coat) const;
  float WidthOf(std::u32string_view line) const;
  float AlignmentShare() const;

  TextStyle style;
  std::vector<std::u32string> lines;
  Vec2 size;
};
