#pragma once

#include "engine/render/Renderer.h"
#include "engine/render/TextStyle.h"

/// Lines of text in the world, facing -z like a quad, crisp at any scale. Assign to `text` and to the
/// fields of `TextStyle` freely. The material's colour multiplies `color`.
///
///     <Text text="Tortuga" size="0.5" color="ink" anchor="left" font="bold" outline="black 0.6"/>
///
/// There is no kerning: a line is exactly as wide as its characters, spaces included, and a block is
/// `size` high for each line. An empty text has no size.
class Text : public Renderer, public TextStyle {
public:
  std::string text;

  /// The width of the longest line of any text in this size and font, in local units.
  float Measure(std::string_view sample) const;
  static bool HasGlyph(char32_t character);

  Bounds LocalBounds() const override;

private:
  const Mesh* Geometry(const Mat4& eye, float distance) override;
  const char* DefaultMaterial() const override { return "text"; }
  void Refresh() const;

  mutable std::string shownText;
  mutable TextStyle shownStyle;
  mutable Bounds block;
  /// The filling of the glyph atlas that `glyphs` refers to; 0 when they must be laid out anew.
  mutable int atlasEdition = 0;
  Mesh glyphs;
};
