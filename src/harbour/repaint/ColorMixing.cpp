/*
 * Computes the colours of the free-colour editor: the pure hue of a chosen colour, the points of
 * its brightness square, and the palette picture, whose six hue bands are shaded row by row.
 */
#include "harbour/repaint/ColorMixing.h"

#include "engine/render/Texture.h"

namespace {

constexpr int kHueBands = 6;

Color HueOfColumn(int column, int band, float bandWidth) {
  const float exact = 255 * (float(column) - float(band) * bandWidth) / bandWidth;
  const float rising = Clamp01(std::trunc(exact) / 255);
  const float falling = Clamp01(std::trunc(255 - exact) / 255);
  const std::array<Color, kHueBands> hues{Rgb(1, rising, 0),  Rgb(falling, 1, 0), Rgb(0, 1, rising),
                                          Rgb(0, falling, 1), Rgb(rising, 0, 1),  Rgb(1, 0, falling)};
  return band < kHueBands ? hues[size_t(band)] : kBlack;
}

}  // namespace

Color GetFullColorForGradient(Color customColor) {
  // Dividing by the brightest channel turns (0.2, 0.1, 0) into (1, 0.5, 0); the threshold avoids
  // dividing by zero for black.
  const float brightest = std::max({customColor.r, customColor.g, customColor.b});
  return brightest > 0.001f ? customColor / brightest : customColor;
}

Color GradientColorAt(Color full, Vec2 point) {
  const float x = Clamp01(point.x), y = Clamp01(point.y);
  // White fades into the full colour along x, and y scales the result: pure red at (0.5, 1) gives
  // (1, 0.5, 0.5).
  return full * y + (kWhite - full) * y * (1 - x);
}

std::shared_ptr<Texture> CreateCustomizePaletteTexture(Vec2 pixels) {
  const int columns = TruncateToInt(pixels.x) + 1, rows = TruncateToInt(pixels.y) + 1;
  // Rounded down to an even number, at least 2: 601 columns give a width of 600.
  const int width = std::max(2, columns / 2 * 2), height = std::max(2, rows / 2 * 2);
  auto texture = std::make_shared<Texture>(width, height);
  texture->mipmaps = texture->repeat = false;

  const int columnsPerBand = columns / kHueBands;
  for (int column = 0; column < width; ++column) {
    const Color hue = HueOfColumn(column, columnsPerBand > 0 ? column / columnsPerBand : 0, float(width) / kHueBands);
    for (int row = 0; row < height; ++row) {
      const float depth = float(row) / (float(height) / 2);
      // The pure hue lies at half height. The root makes white fade fast at the top: at depth 0.25
      // half of it is gone.
      const Color shade = depth < 1 ? Lerp(hue, kWhite, 1 - std::sqrt(depth)) : Lerp(hue, kBlack, depth - 1);
      // Row 0 is the top of the picture, but the texture's rows count from the bottom.
      texture->SetPixel(column, height - 1 - row, shade);
    }
  }
  texture->Apply();
  return texture;
}
