/*
 * Draws repeatable random numbers from a counter and shapes them into ranges, directions and
 * rotations. The functions in Random share one stream, so each draw moves the sequence on for the
 * next caller, and restoring a saved copy replays it from there.
 */
#include "engine/core/Random.h"

#include <stb_perlin.h>

namespace {

RandomStream shared;

}  // namespace

RandomStream::RandomStream(int seed) : state(uint32_t(seed)) {}

// SplitMix64: its output is a hash of a counter, so neighbouring seeds give unrelated numbers.
uint32_t RandomStream::Next() {
  uint64_t mixed = state += 0x9E3779B97F4A7C15u;
  mixed = (mixed ^ mixed >> 30) * 0xBF58476D1CE4E5B9u;
  mixed = (mixed ^ mixed >> 27) * 0x94D049BB133111EBu;
  return uint32_t((mixed ^ mixed >> 31) >> 32);
}

int RandomStream::Range(int from, int to) {
  const int64_t span = int64_t(to) - from;
  // The high half of the product stays below any non-zero span: a draw of 0x80000000 with span 10
  // gives 5. From 5 to 2 the steps are 0 to 2, hence 5, 4 or 3.
  const int64_t step = int64_t(uint64_t(Next()) * uint64_t(std::abs(span)) >> 32);
  return int(span < 0 ? from - step : from + step);
}

float RandomStream::Range(float from, float to) {
  constexpr float kLargest24Bits = (1 << 24) - 1;
  const float value = from + (to - from) * (float(Next() >> 8) / kLargest24Bits);
  return Clamp(value, std::min(from, to), std::max(from, to));
}

void Random::Seed(int seed) { shared = RandomStream(seed); }
RandomStream Random::State() { return shared; }
void Random::Restore(const RandomStream& state) { shared = state; }
int Random::Range(int from, int to) { return shared.Range(from, to); }
float Random::Range(float from, float to) { return shared.Range(from, to); }
float Random::Value() { return shared.Value(); }

Vec3 Random::OnUnitSphere() {
  // Slices of equal height have equal area on a sphere, so an even height spreads the points
  // evenly.
  const float height = Range(-1.0f, 1.0f);
  const float angle = Range(0.0f, 2 * kPi);
  const float radius = std::sqrt(1 - height * height);
  return {radius * std::cos(angle), height, radius * std::sin(angle)};
}

Vec3 Random::InsideUnitSphere() {
  const Vec3 direction = OnUnitSphere();
  // Volume grows with the cube of the radius, so 0.125 must give radius 0.5.
  return direction * std::cbrt(Value());
}

Quat Random::Rotation() {
  const Quat aim = FromToRotation(kForward, OnUnitSphere());
  return aim * AngleAxis(Range(0.0f, 360.0f), kForward);
}

float PerlinNoise(float x, float y) { return 0.5f + 0.65f * stb_perlin_noise3(x, y, 0, 0, 0, 0); }
