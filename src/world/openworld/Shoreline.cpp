/*
 * Looks up land and water in a packed grid of the globe and draws a part of it for viewing. Parse
 * checks the header and takes over the bytes; GetColor01 then follows offsets through two tables
 * to a single cell. The component reads the file once at the start and redraws its texture when
 * the chosen view changes. If the file is refused, it draws nothing.
 */
#include "world/openworld/Shoreline.h"

#include "engine/render/Renderer.h"
#include "engine/render/Texture.h"

COMPONENT(Shoreline, FIELDS(testRenderer, x, y, size));

namespace {

constexpr int headersize = 32;
constexpr int kIntBytes = 4;
// Stand in a table where an offset would be, for a chunk that is the same throughout. Offsets are
// told from them by not being negative.
constexpr int kAllLand = -1, kAllWater = -2;
constexpr int kViewTexels = 1024;

}  // namespace

std::optional<ShorelineData> ShorelineData::Parse(std::string bytes) {
  ShorelineData grid;
  grid.data = std::move(bytes);
  for (int offset = 0; int* field : {&grid.inputsizex, &grid.inputsizey, &grid.outchunksize1, &grid.outchunksize2}) {
    *field = grid.ReadInt(kIntBytes * offset++);
    // A header cut short is refused here too, since ReadInt gives -2 beyond the end.
    if (*field <= 0) return std::nullopt;
  }
  // A small chunk larger than the big one would make chunks2 zero in GetColor01, which divides by
  // it.
  if (grid.outchunksize2 > grid.outchunksize1) return std::nullopt;
  return grid;
}

int ShorelineData::ReadInt(int64_t offset) const {
  if (offset + kIntBytes > std::ssize(data)) return kAllWater;
  uint32_t value = 0;
  // The lowest byte comes first in the data: 44, 1, 0, 0 reads as 1 * 256 + 44 = 300.
  for (int byte = kIntBytes - 1; byte >= 0; --byte) value = value << 8 | uint8_t(data[size_t(offset + byte)]);
  return int(value);
}

// Offsets count in bytes from the start of the data. With chunks of 64 and 8, column 200 and row
// 70 lie in big chunk 3 of row 1, then in small chunk 1 of row 0, and there at byte 6 * 8 + 0 =
// 48. A negative entry at either level settles the answer early.
float ShorelineData::GetColor01(int x, int y) const {
  const int64_t column = Modulo(x, inputsizex), row = Modulo(y, inputsizey);
  const int chunksx1 = inputsizex / outchunksize1, chunks2 = outchunksize1 / outchunksize2;
  int entry = ReadInt(headersize + kIntBytes * (column / outchunksize1 + row / outchunksize1 * chunksx1));
  if (entry >= 0)
    entry = ReadInt(entry + kIntBytes * (column / outchunksize2 % chunks2 + row / outchunksize2 % chunks2 * chunks2));
  if (entry < 0) return entry == kAllLand ? 1 : 0;
  const int64_t cell = entry + row % outchunksize2 * outchunksize2 + column % outchunksize2;
  return cell < std::ssize(data) ? float(uint8_t(data[size_t(cell)])) / 255 : 0;
}

std::shared_ptr<Texture> ShorelineData::RenderToTexture(float x, float y, float size) const {
  // Western longitudes are negative and move to the far end: -90 becomes 270, which is column 2700
  // of 3600.
  const int column = Clamp(TruncateToInt((x < 0 ? x + 360 : x) * float(inputsizex) / 360), 0, inputsizex - 1);
  const int row = Clamp(TruncateToInt((90 - y) * float(inputsizey) / 180), 0, inputsizey - 1);
  const int halfWidth = TruncateToInt(size / 360 * float(inputsizex) / 2);
  const int halfHeight = TruncateToInt(size / 180 * float(inputsizey) / 2);

  auto view = std::make_shared<Texture>(kViewTexels, kViewTexels);
  view->mipmaps = false;
  for (int down = 0; down < kViewTexels; ++down) {
    for (int across = 0; across < kViewTexels; ++across) {
      // Multiplied before the division, as whole numbers would otherwise round the step away.
      // Cells past the edge of the grid wrap round in GetColor01.
      const float land = GetColor01(column - halfWidth + across * 2 * halfWidth / kViewTexels,
                                    row - halfHeight + down * 2 * halfHeight / kViewTexels);
      view->SetPixel(across, kViewTexels - 1 - down, {1, land, 1, 1});
    }
  }
  view->Apply();
  return view;
}

void Shoreline::Start() { grid = ShorelineData::Parse(Content::Read("Shoreline.bytes")); }

void Shoreline::Update() {
  // `shown` is empty at first, so the first update always draws. After that only a changed view is
  // worth a lookup for each of 1024 * 1024 texels.
  if (!grid || !testRenderer || shown == Vec3(x, y, size)) return;
  shown = {x, y, size};
  testRenderer->OwnMaterial()->SetTexture("_MainTex", grid->RenderToTexture(x, y, size));
}
