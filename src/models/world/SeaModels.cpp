// The meshes of the sea, and the texture of its ripples.
#include <complex>

#include "engine/Engine.h"
#include "engine/render/MeshBuilder.h"
#include "engine/render/Texture.h"

namespace {

constexpr float kHorizonMetres = 12000;

/// Radii that rise by `step` up to `evenReach`, and from there by a factor.
std::vector<float> Rings(float step, float evenReach, float growth) {
  std::vector<float> radii{0};
  while (radii.back() < kHorizonMetres)
    radii.push_back(radii.back() < evenReach ? radii.back() + step : radii.back() * growth);
  return radii;
}

/// Level water around the origin. The inner rings come first, so that a near wave hides a far one before it is shaded.
/// u is how much of the swell a vertex takes.
std::shared_ptr<Mesh> Disc(const std::vector<float>& radii, int sectors, float swellReach) {
  MeshBuilder builder;
  for (const float radius : radii) {
    const float swell = swellReach > 0 ? 1 - SmoothStep(0.6f * swellReach, swellReach, radius) : 0;
    for (int sector = 0; sector <= sectors; ++sector) {
      // Wrapped, so that the circle closes exactly.
      const float bearing = 2 * kPi * float(sector % sectors) / float(sectors);
      const int corner = builder.Vertex(Vec3(std::sin(bearing), 0, std::cos(bearing)) * radius, kUp, {swell, 0});
      const int inner = corner - sectors - 1;
      if (radius > 0 && sector > 0) builder.Face(inner - 1, corner - 1, corner, inner);
    }
  }
  return builder.Build();
}

const MeshGenerator seaLow("sea-low", [] { return Disc(Rings(40, 120, 1.5f), 24, 0); });
const MeshGenerator seaHigh("sea-high", [] { return Disc(Rings(5, 110, 1.35f), 56, 150); });

// The ripples are a sum of waves that each fit the texture a whole number of times.

constexpr int kRippleSize = 256;
constexpr int kShortestWave = 44;  // Crests across the texture.
constexpr float kStrongestWave = 5;

using Complex = std::complex<float>;

struct Wave {
  int x = 0, y = 0;  ///< Crests along each axis.
  Complex amplitude;
};

/// A wind sea that runs along x.
std::vector<Wave> Spectrum() {
  RandomStream random(7);
  std::vector<Wave> waves;
  for (int x = 0; x <= kShortestWave; ++x) {
    for (int y = -kShortestWave; y <= kShortestWave; ++y) {
      const float crests = Length(Vec2(x, y));
      if (crests < 1 || crests > kShortestWave) continue;
      const float alongWind = 0.25f + 0.75f * Square(float(x) / crests);
      const float height = alongWind * std::exp(-Square(kStrongestWave / crests)) * std::pow(crests, -2.25f);
      const float strength = random.Range(0.3f, 1.0f);
      waves.push_back({x, y, std::polar(height * strength, random.Range(0.0f, 2 * kPi))});
    }
  }
  return waves;
}

/// Sums the waves, each times `filter`, first along y and then along x. Scaled to a standard deviation of 1.
std::vector<float> SumWaves(const std::vector<Wave>& waves, Complex (*filter)(const Wave&)) {
  std::array<Complex, kRippleSize> turns;
  for (int i = 0; i < kRippleSize; ++i) turns[i] = std::polar(1.0f, 2 * kPi * float(i) / kRippleSize);
  const auto turn = [&](int steps) { return turns[unsigned(steps) % kRippleSize]; };

  std::vector<std::array<Complex, kShortestWave + 1>> rows(kRippleSize);
  float variance = 0;
  for (const Wave& wave : waves) {
    const Complex amplitude = wave.amplitude * filter(wave);
    variance += std::norm(amplitude) / 2;
    for (int y = 0; y < kRippleSize; ++y) rows[y][wave.x] += amplitude * turn(wave.y * y);
  }
  std::vector<float> field;
  for (const auto& row : rows) {
    for (int x = 0; x < kRippleSize; ++x) {
      float sum = 0;
      for (int crests = 0; crests <= kShortestWave; ++crests)
        sum += row[crests].real() * turn(crests * x).real() - row[crests].imag() * turn(crests * x).imag();
      field.push_back(sum / std::sqrt(variance));
    }
  }
  return field;
}

/// The slope in red and green, the height in blue, and in alpha how sharp a crest is; 0.5 is the mean of each.
std::shared_ptr<Texture> Ripples() {
  const std::vector<Wave> waves = Spectrum();
  const auto slopeX = SumWaves(waves, [](const Wave& wave) { return Complex(0, float(wave.x)); });
  const auto slopeY = SumWaves(waves, [](const Wave& wave) { return Complex(0, float(wave.y)); });
  const auto height = SumWaves(waves, [](const Wave&) { return Complex(1); });
  const auto crest =
      SumWaves(waves, [](const Wave& wave) { return Complex(std::pow(Length(Vec2(wave.x, wave.y)), 1.5f)); });

  constexpr float kContrast = 0.15f;
  auto texture = std::make_shared<Texture>(kRippleSize, kRippleSize);
  for (int i = 0; i < kRippleSize * kRippleSize; ++i) {
    // Real crests are peaked and real troughs flat.
    const float steepness = std::exp(0.25f * height[i]);
    const Vec4 texel(slopeX[i] * steepness, 0.7f * slopeY[i] * steepness, height[i], crest[i]);
    texture->SetPixel(i % kRippleSize, i / kRippleSize, 0.5f + kContrast * texel);
  }
  return texture;
}

const TextureGenerator ripples("sea/ripples", Ripples);
/// Blank, for `WaveGenerator` to fill.
const TextureGenerator waveSets("sea/sets", [] { return std::make_shared<Texture>(64, 64); });

}  // namespace
