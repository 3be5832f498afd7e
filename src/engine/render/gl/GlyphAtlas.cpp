/*
 * Packs glyph fields into a single texture page as they are first asked for, and remembers where
 * each went. All access goes through `CurrentPage`, which builds a new page and counts up
 * `edition` when there is none or its context has closed. A page that ran full stays in use,
 * refusing new glyphs, until `MakeRoom` drops it.
 */
#include "engine/render/gl/GlyphAtlas.h"

#include <optional>
#include <unordered_map>

#include "engine/render/Font.h"
#include "engine/render/gl/GlName.h"

namespace GlyphAtlas {
namespace {

constexpr int kSide = 2048;  // room for some 1,400 glyphs

/// Glyphs are set in rows from the top left, a texel apart.
struct Page {
  Page() {
    glBindTexture(GL_TEXTURE_2D, texture);
    glTexStorage2D(GL_TEXTURE_2D, 1, GL_R8, kSide, kSide);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MIN_FILTER, GL_LINEAR);
    // New storage has undefined contents, and linear filtering reads the gaps between glyphs, so
    // the page is cleared strip by strip.
    constexpr int kStripRows = 32;
    const std::vector<uint8_t> blank(kSide * kStripRows);
    for (int row = 0; row < kSide; row += kStripRows)
      glTexSubImage2D(GL_TEXTURE_2D, 0, 0, row, kSide, kStripRows, GL_RED, GL_UNSIGNED_BYTE, blank.data());
  }

  std::optional<Cell> Add(const Font::Field& field) {
    if (field.texels.empty()) return std::nullopt;
    // A field 48 wide at x 2000 would reach 2048, so it starts a new row below the tallest glyph
    // so far.
    if (next.x + field.width >= kSide) next = {1, bottom + 1};
    full |= next.y + field.height >= kSide;
    if (full) return std::nullopt;
    glBindTexture(GL_TEXTURE_2D, texture);
    glPixelStorei(GL_UNPACK_ALIGNMENT, 1);
    glTexSubImage2D(GL_TEXTURE_2D, 0, next.x, next.y, field.width, field.height, GL_RED, GL_UNSIGNED_BYTE,
                    field.texels.data());
    Cell cell{Vec2(field.left, field.top - field.height) / float(Font::kTexelsPerLine),
              Vec2(field.left + field.width, field.top) / float(Font::kTexelsPerLine),
              Vec2(next.x, next.y + field.height) / float(kSide), Vec2(next.x + field.width, next.y) / float(kSide)};
    next.x += field.width + 1;
    bottom = std::max(bottom, next.y + field.height);
    return cell;
  }

  GlName texture{GlName::texture};
  std::unordered_map<uint64_t, std::optional<Cell>> cells;
  glm::ivec2 next{1, 1};
  int bottom = 0;
  bool full = false;
};

std::optional<Page> page;
int edition = 0;

Page& CurrentPage() {
  if (!page || !page->texture.IsAlive()) {
    page.emplace();
    ++edition;
  }
  return *page;
}

}  // namespace

const Cell* Find(FontStyle style, char32_t character) {
  const auto [entry, added] = CurrentPage().cells.try_emplace(uint64_t(style) << 32 | character);
  // An empty result is stored too, so a blank or refused glyph is not drawn again in this edition.
  if (added) entry->second = page->Add(Font::Get(style).Draw(character));
  return entry->second ? &*entry->second : nullptr;
}

int Edition() {
  CurrentPage();
  return edition;
}

void MakeRoom() {
  if (page && page->full) page.reset();
}

void Bind() { glBindTexture(GL_TEXTURE_2D, CurrentPage().texture); }

// The value changes by 0.5 over `kFieldReach` texels, and one unit of coordinates spans `kSide` of
// them.
float FieldPerUv() { return 0.5f * kSide / Font::kFieldReach; }

}  // namespace GlyphAtlas
