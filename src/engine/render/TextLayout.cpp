/*
 * Breaks a text into lines and turns them into glyph quads. The constructor splits at line breaks,
 * wraps each paragraph and measures the result. `Block` places that size around the anchor, and
 * `Build` walks the lines once for each visible coat, adding them to one mesh from the back to the
 * front.
 */
#include "engine/render/TextLayout.h"

#include "engine/core/Str.h"
#include "engine/render/Font.h"
#include "engine/render/gl/GlyphAtlas.h"

namespace {

constexpr float kOutlineWidth = 0.18f;  // in units of the distance field
constexpr Vec2 kShadowEdge{0.07f, 0.3f};
constexpr Vec2 kShadowShift{0.035f, -0.045f};

}  // namespace

TextLayout::TextLayout(std::string_view text, const TextStyle& style, float wrapWidth) : style(style) {
  if (text.empty()) return;
  for (const std::string& paragraph : Str::Split(text, '\n')) AddWrapped(Str::Decode(paragraph), wrapWidth);
  for (const std::u32string& line : lines) size.x = std::max(size.x, WidthOf(line));
  // The first line counts in full and each further one adds a step: three lines of size 0.4 and
  // spacing 1.5 are 0.4 * (1 + 1.5 * 2) = 1.6 high.
  size.y = style.size * (1 + style.lineSpacing * float(lines.size() - 1));
}

void TextLayout::AddWrapped(std::u32string_view paragraph, float wrapWidth) {
  // Each round removes at least one character, so this ends even if the width is less than a
  // single glyph.
  while (wrapWidth > 0 && paragraph.size() > 1 && WidthOf(paragraph) > wrapWidth) {
    // The whole paragraph is too wide, so the search stops before its end.
    size_t fitting = 1;
    while (WidthOf(paragraph.substr(0, fitting + 1)) <= wrapWidth) ++fitting;
    // A blank just past the fitting part counts too, as it is dropped. If "ab cd" has room for
    // four characters, the last blank is at 2, which leaves "ab" and "cd".
    const size_t blank = paragraph.rfind(' ', fitting);
    const bool betweenWords = blank != paragraph.npos;
    lines.emplace_back(paragraph.substr(0, betweenWords ? blank : fitting));
    paragraph.remove_prefix(betweenWords ? blank + 1 : fitting);
  }
  lines.emplace_back(paragraph);
}

float TextLayout::WidthOf(std::u32string_view line) const { return Font::Get(style.font).Width(line) * style.size; }

Vec2 TextLayout::AnchorPoint(TextAnchor anchor) {
  // Relies on the order of the enum, three to a row from the top left: `right` is 5, so column 2
  // and row 1, which gives (1, 0.5).
  const int column = int(anchor) % 3, row = int(anchor) / 3;
  return {column * 0.5f, 1 - row * 0.5f};
}

float TextLayout::AlignmentShare() const {
  switch (style.alignment) {
    case TextAlignment::left: return 0;
    case TextAlignment::center: return 0.5f;
    case TextAlignment::right: return 1;
    default: return AnchorPoint(style.anchor).x;
  }
}

Bounds TextLayout::Block() const {
  // Anchored at `left`, a block 4 wide and 2 high spans (0, -1) to (4, 1).
  const Vec2 corner = -AnchorPoint(style.anchor) * size;
  return {Vec3(corner, 0), Vec3(corner + size, 0)};
}

void TextLayout::Build(Mesh& mesh) const {
  mesh.Clear();
  const float rim = style.outline.a > 0 ? kOutlineWidth : 0;
  // White but for the alpha, so the shadow and outline fade with the letters and keep their own
  // colours.
  const Color fading(1, 1, 1, style.color.a);
  if (style.shadow.a > 0) AddCoat(mesh, {style.shadow * fading, kShadowShift, kShadowEdge + Vec2(rim / 2, 0)});
  if (style.outline.a > 0) AddCoat(mesh, {style.outline * fading, {}, {rim, 0}});
  AddCoat(mesh, {style.color});
  mesh.Apply();
}

void TextLayout::AddCoat(Mesh& mesh, const Coat& coat) const {
  Font& font = Font::Get(style.font);
  const Bounds block = Block();
  std::vector<int>& triangles = mesh.Triangles();
  float baseline = block.max.y - Font::kAscent * style.size;
  for (const std::u32string& line : lines) {
    Vec2 pen = Vec2(block.min.x + (size.x - WidthOf(line)) * AlignmentShare(), baseline) + coat.shift * style.size;
    for (const char32_t character : line) {
      // A character without a cell adds no quad but still moves the pen.
      if (const GlyphAtlas::Cell* cell = GlyphAtlas::Find(style.font, character)) {
        const int first = int(mesh.vertices.size());
        for (const Vec2& corner : {Vec2(0, 0), Vec2(0, 1), Vec2(1, 1), Vec2(1, 0)}) {
          mesh.vertices.emplace_back(pen + glm::mix(cell->min, cell->max, corner) * style.size, 0);
          mesh.uv.push_back(glm::mix(cell->uvMin, cell->uvMax, corner));
        }
        triangles.insert(triangles.end(), {first, first + 1, first + 2, first, first + 2, first + 3});
      }
      pen.x += font.Advance(character) * style.size;
    }
    baseline -= style.size * style.lineSpacing;
  }
  // Only the vertices of this coat are new, so `resize` leaves the values of earlier coats alone.
  mesh.colors.resize(mesh.vertices.size(), coat.color);
  mesh.uv2.resize(mesh.vertices.size(), coat.edge);
}
