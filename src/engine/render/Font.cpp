/*
 * Looks characters up in a list of font files and turns them into widths and distance fields by
 * way of FreeType. Get makes one Font for each style and keeps it; its faces are tried in the
 * order of the list, so the later ones are fallbacks. Advance, Width and Draw go through Find,
 * which remembers the glyphs it has found, so measured and drawn text use the same glyph.
 */
#include "engine/render/Font.h"

#include <ft2build.h>
#include FT_FREETYPE_H
#include FT_ADVANCES_H
#include FT_MODULE_H

#include <map>

#include "engine/core/Content.h"
#include "engine/core/Str.h"

namespace {

FT_Library Library() {
  static const FT_Library library = [] {
    FT_Library made = nullptr;
    FT_Init_FreeType(&made);
    // The "bsdf" renderer makes fields from bitmaps, which is the way Draw takes. Its spread must
    // equal kFieldReach, or the fields would not reach as far as the header says.
    const FT_Int reach = Font::kFieldReach;
    FT_Property_Set(made, "bsdf", "spread", &reach);
    return made;
  }();
  return library;
}

}  // namespace

/// One font file, opened when a character is first sought in it. The library owns the handle.
struct Font::Face {
  std::string file;
  float em = 1;
  std::optional<FT_Face> handle;

  FT_Face Open() {
    // The handle is set to null before the attempt, so a file that fails to open is not tried
    // again.
    if (!handle && FT_New_Face(Library(), file.c_str(), 0, &handle.emplace()) == 0) {
      // FreeType counts sizes in 64ths, and with no resolution given a point is a pixel: an em of
      // 1 gives 56 * 64 = 3584.
      FT_Set_Char_Size(*handle, 0, RoundToInt(em * kTexelsPerLine * 64), 0, 0);
    }
    return *handle;
  }
};

Font::Font(FontStyle style) {
  for (const XmlElement& entry : Content::Xml("fonts.xml").children) {
    // An entry that names no style serves them all.
    if (entry.Get("style", EnumName(style)) != EnumName(style)) continue;
    // Held by pointer, so the Face in a Glyph stays valid when the list grows or the Font is
    // moved.
    faces.push_back(std::make_shared<Face>(Face{entry.Get("file"), Str::ParseFloat(entry.Get("em")).value_or(1)}));
  }
  // Find falls back on the question mark, and without one it would call itself for ever.
  if (!Has('?')) throw ContentError("None of the typefaces in content/fonts.xml is installed.");
}

Font& Font::Get(FontStyle style) {
  static std::map<FontStyle, Font> fonts;
  const auto known = fonts.find(style);
  return known != fonts.end() ? known->second : fonts.emplace(style, Font(style)).first->second;
}

std::optional<Font::Glyph> Font::Search(char32_t character) {
  for (const std::shared_ptr<Face>& face : faces) {
    const FT_Face handle = face->Open();
    const unsigned index = handle ? FT_Get_Char_Index(handle, character) : 0;
    FT_Fixed advance = 0;
    // Index 0 is FreeType's sign for a missing character, so the next face gets its turn.
    if (index == 0 || FT_Get_Advance(handle, index, FT_LOAD_NO_SCALE, &advance) != 0) continue;
    // The unscaled advance is in font units: 1024 of 2048 to the em, with an em of 1, is half a
    // line height.
    return Glyph{face.get(), index, face->em * float(advance) / float(handle->units_per_EM)};
  }
  return std::nullopt;
}

const Font::Glyph& Font::Find(char32_t character) {
  if (const auto known = glyphs.find(character); known != glyphs.end()) return known->second;
  // Comes before the test for control characters, which would give a tab no width.
  if (character == '\t') return Find(' ');
  const std::optional<Glyph> glyph = character < ' ' ? Glyph{} : Search(character);
  return glyph ? glyphs[character] = *glyph : Find('?');
}

bool Font::Has(char32_t character) { return Search(character).has_value(); }

float Font::Advance(char32_t character) { return Find(character).advance; }

float Font::Width(std::u32string_view line) {
  float width = 0;
  for (const char32_t character : line) width += Advance(character);
  return width;
}

Font::Field Font::Draw(char32_t character) {
  const Glyph& glyph = Find(character);
  if (!glyph.face) return {};
  const FT_Face face = glyph.face->Open();
  // By way of a bitmap: that is many times faster than from the outline, and copes with overlapping strokes.
  if (FT_Load_Glyph(face, glyph.index, FT_LOAD_RENDER | FT_LOAD_NO_HINTING | FT_LOAD_NO_BITMAP) != 0) return {};
  // A space has an advance but no rows, and so yields an empty field.
  if (face->glyph->bitmap.rows == 0 || FT_Render_Glyph(face->glyph, FT_RENDER_MODE_SDF) != 0) return {};

  const FT_Bitmap& bitmap = face->glyph->bitmap;
  Field field{face->glyph->bitmap_left, face->glyph->bitmap_top, int(bitmap.width), int(bitmap.rows)};
  for (int row = 0; row < field.height; ++row) {
    // Rows in the buffer may be padded, so the step is the pitch while only the width is copied.
    const uint8_t* start = bitmap.buffer + row * bitmap.pitch;
    field.texels.insert(field.texels.end(), start, start + field.width);
  }
  return field;
}
