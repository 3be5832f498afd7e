#pragma once

#include <cstdint>
#include <memory>
#include <optional>
#include <unordered_map>
#include <vector>

#include "engine/render/TextStyle.h"

/// The typeface in one style, with its fallbacks, as `fonts.xml` lists them. Lengths are in line heights.
class Font {
public:
  /// From the top of a line down to its baseline.
  static constexpr float kAscent = 0.78f;
  /// How many texels of a glyph's field make one line height.
  static constexpr int kTexelsPerLine = 56;
  /// How many texels the field reaches to either side of the outline.
  static constexpr int kFieldReach = 8;

  /// A glyph's signed distance field: 128 on the outline and more inside, top row first.
  struct Field {
    int left = 0, top = 0;  ///< Texels from the pen's place on the baseline.
    int width = 0, height = 0;
    std::vector<uint8_t> texels;
  };

  /// Throws ContentError when the typeface is not installed.
  static Font& Get(FontStyle style);

  bool Has(char32_t character);
  /// Control characters have no width; a missing one shows as a question mark.
  float Advance(char32_t character);
  float Width(std::u32string_view line);
  Field Draw(char32_t character);

private:
  struct Face;
  struct Glyph {
    Face* face = nullptr;
    unsigned index = 0;
    float advance = 0;
  };

  explicit Font(FontStyle style);
  std::optional<Glyph> Search(char32_t character);
  const Glyph& Find(char32_t character);

  std::vector<std::shared_ptr<Face>> faces;
  std::unordered_map<char32_t, Glyph> glyphs;
};
