/*
 * Lays out world text only when asked: the bounds and the glyph mesh are caches, renewed once the
 * text, the style or the glyph atlas has changed.
 */
#include "engine/render/Text.h"

#include "engine/render/Font.h"
#include "engine/render/TextLayout.h"
#include "engine/render/gl/GlyphAtlas.h"
#include "engine/scene/Reflection.h"

// On a text, "color" is the style's and not the material's.
COMPONENT(Text, BASE(Renderer),
          std::erase_if(info.fields, [](const FieldInfo& field) { return field.name == "color"; }),
          FIELDS(text, size, lineSpacing, color, anchor, alignment, font, outline, shadow));

float Text::Measure(std::string_view sample) const { return TextLayout(sample, *this).Block().Size().x; }

bool Text::HasGlyph(char32_t character) { return Font::Get(FontStyle::regular).Has(character); }

void Text::Refresh() const {
  const TextStyle& style = *this;
  if (text == shownText && style == shownStyle) return;
  shownText = text;
  shownStyle = style;
  block = TextLayout(text, style).Block();
  // Bounds need only the layout, so the quads wait for `Geometry`, the one method here that builds
  // them.
  atlasEdition = 0;
}

Bounds Text::LocalBounds() const {
  Refresh();
  return block;
}

const Mesh* Text::Geometry(const Mat4&, float) {
  Refresh();
  // The quads hold atlas coordinates, so a new edition outdates them even if the text is
  // unchanged.
  if (atlasEdition != GlyphAtlas::Edition()) {
    TextLayout(text, *this).Build(glyphs);
    atlasEdition = GlyphAtlas::Edition();
  }
  return &glyphs;
}
