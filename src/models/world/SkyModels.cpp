// The props of the sky: the dome, the stars, the puffs that clouds are made of, and the rain.
#include "engine/Engine.h"
#include "engine/render/MeshBuilder.h"
#include "engine/render/Texture.h"

namespace {

/// Of radius 1 and seen from inside. It reaches a little below the horizon, to where the sea takes over.
const MeshGenerator dome("sky-dome", [] {
  // Negative pitch looks up, so v runs from 8 degrees below the horizon to the zenith, where the
  // whole circle of u meets in one point.
  const auto point = [](float u, float v) { return Euler(Lerp(8.0f, -90.0f, v), 360 * u, 0) * kForward; };
  return MeshBuilder().Grid(24, 7, point).Build();
});

const MeshGenerator stars("sky-stars", [] {
  constexpr int kStarCount = 2200;
  constexpr Color kCoolStar = Hex(0xBFD4FF), kWarmStar = Hex(0xFFE9C8);
  RandomStream random(3);
  MeshBuilder builder;
  for (int i = 0; i < kStarCount; ++i) {
    // Height is the sine of the altitude. Drawn evenly, it would spread the stars evenly over the
    // dome; the power crowds them toward the horizon, so 0.5 becomes 0.41, an altitude of 24
    // degrees instead of 30.
    const float height = std::pow(random.Value(), 1.3f);
    const Quat bearing = Euler(-std::asin(height) * kRadToDeg, random.Range(0.0f, 360.0f), 0);
    // The seventh power leaves few bright stars: 0.5 becomes 0.008, and 0.9 only 0.48.
    const float brilliance = std::pow(random.Value(), 7.0f);
    const float size = Lerp(0.0022f, 0.0048f, brilliance);
    const float throughHaze = SmoothStep(0.01f, 0.16f, height);
    builder.Paint(WithAlpha(Lerp(kCoolStar, kWarmStar, random.Value()), Lerp(0.4f, 1.0f, brilliance) * throughHaze));
    const auto corner = [&](float x, float y) { return bearing * Vec3(x * size, y * size, 1); };
    builder.Quad(corner(-1, -1), corner(-1, 1), corner(1, 1), corner(1, -1));
  }
  return builder.Build();
});

constexpr int kAtlasCells = 4;
constexpr int kCellSize = 128;

/// The thickness of one puff, as billows that bud from billows. Places and radii are in widths of the cell.
class Puff {
public:
  // One billow, with five buds on each for three generations, makes 1 + 5 + 25 + 125 = 156 splats.
  explicit Puff(int seed) : random(seed) { Billow(Vec2(0.5f), 0.25f, 3); }
  float At(int x, int y) const { return std::sqrt(squares[y * kCellSize + x]); }

private:
  void Billow(Vec2 centre, float radius, int generations) {
    Splat(centre * float(kCellSize), radius * kCellSize);
    for (int bud = 0; generations > 0 && bud < 5; ++bud) {
      const float bearing = random.Range(0.0f, 2 * kPi);
      const float size = random.Range(0.35f, 0.56f);
      Billow(centre + Vec2(std::cos(bearing), std::sin(bearing)) * radius * 0.72f, radius * size, generations - 1);
    }
  }

  void Splat(Vec2 centre, float radius) {
    // Holds the splat to pixels 1 to 126, so that a blank edge remains and neighbouring cells of
    // the atlas do not bleed into each other when filtered.
    const glm::ivec2 low = glm::max(centre - radius, 1.0f), high = glm::min(centre + radius, kCellSize - 2.0f);
    for (int y = low.y; y <= high.y; ++y) {
      for (int x = low.x; x <= high.x; ++x) {
        const float inside = std::max(0.0f, 1 - LengthSquared(Vec2(x, y) - centre) / Square(radius));
        // The sum is of squares, and At takes its root, so overlapping billows thicken less than
        // by plain addition. The first billow, 32 pixels in radius, adds 32 * 2.2 / 128 = 0.55 at
        // its centre, which alone reads back as 0.74.
        squares[y * kCellSize + x] += Square(inside) * radius * (2.2f / kCellSize);
      }
    }
  }

  RandomStream random;
  std::vector<float> squares = std::vector<float>(kCellSize * kCellSize);
};

const TextureGenerator puffs("sky/puffs", [] {
  auto atlas = std::make_shared<Texture>(kAtlasCells * kCellSize, kAtlasCells * kCellSize, kClear);
  for (int cell = 0; cell < kAtlasCells * kAtlasCells; ++cell) {
    const Puff puff(cell);
    const int left = cell % kAtlasCells * kCellSize, bottom = cell / kAtlasCells * kCellSize;
    for (int y = 0; y < kCellSize; ++y) {
      for (int x = 0; x < kCellSize; ++x) atlas->SetPixel(left + x, bottom + y, Color(puff.At(x, y)));
    }
  }
  return atlas;
});

const TextureGenerator rain("sky/rain", [] {
  constexpr int kSize = 512, kDropCount = 520;
  auto texture = std::make_shared<Texture>(kSize, kSize, WithAlpha(kWhite, 0));
  texture->mipmaps = false;
  RandomStream random(5);
  for (int drop = 0; drop < kDropCount; ++drop) {
    const int x = random.Range(0, kSize);
    const int y = random.Range(0, kSize);
    const float nearness = std::pow(random.Value(), 3.0f);
    const int length = RoundToInt(Lerp(22.0f, 75.0f, nearness));
    for (int along = 0; along < length; ++along) {
      const float alpha = Lerp(0.3f, 1.0f, nearness) * std::sin(kPi * float(along) / float(length));
      // Rows wrap, so that the texture tiles from top to bottom: a drop of 30 from row 500 fills
      // 500 to 511 and 0 to 17.
      texture->SetPixel(x, (y + along) % kSize, WithAlpha(kWhite, alpha));
    }
  }
  return texture;
});

}  // namespace
