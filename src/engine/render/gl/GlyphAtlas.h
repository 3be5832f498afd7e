#pragma once

#include "engine/render/TextStyle.h"

/// The one texture that holds the distance field of every glyph drawn so far. Needs the graphics to be open.
namespace GlyphAtlas {

/// A glyph's quad in line heights from the pen, and its texture coordinates at those corners.
struct Cell {
  Vec2 min, max;
  Vec2 uvMin, uvMax;
};

/// Null for a blank, and for what did not fit in this edition.
const Cell* Find(FontStyle style, char32_t character);
/// Changes, from 1 up, whenever the cells given out so far become invalid.
int Edition();
/// Starts a new edition if the atlas ran full. Call it between frames.
void MakeRoom();

/// Binds it to the active texture unit.
void Bind();
/// How much the field's value changes over one unit of texture coordinates.
float FieldPerUv();

}  // namespace GlyphAtlas
