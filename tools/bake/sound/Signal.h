#pragma once

#include <cstdint>
#include <random>
#include <span>
#include <vector>

/// The signal processing that sound recipes are made of.
namespace sound {

constexpr int kSampleRate = 32000;

using Samples = std::vector<float>;

constexpr size_t SampleCount(float seconds) { return static_cast<size_t>(seconds * kSampleRate); }

/// Chance that falls the same way in every bake.
class Chance {
public:
  explicit Chance(uint32_t seed) : generator(seed) {}

  /// Between 0 and 1.
  float Unit() { return static_cast<float>(generator() >> 8) / (1 << 24); }
  /// Between -1 and 1.
  float Signed() { return 2 * Unit() - 1; }

private:
  std::mt19937 generator;
};

/// A line through evenly spaced points, `count` samples long.
Samples Line(std::span<const float> points, size_t count);
/// The same for frequencies, which glide by equal ratios.
Samples Glide(std::span<const float> hertz, size_t count);
/// A smooth random walk between -1 and 1 that turns about `rate` times a second.
Samples Drift(float rate, size_t count, Chance& chance);

enum class Wave { Sine, Saw, Pulse };
Samples Oscillate(Wave wave, const Samples& hertz);
Samples Noise(size_t count, Chance& chance);

enum class Pass { Low, Band, High };
/// A resonant two-pole filter whose frequency may change with every sample.
void Filter(Samples& samples, Pass pass, const Samples& hertz, float q);
/// Soft distortion; at an `amount` of 1 it is barely heard.
void Saturate(Samples& samples, float amount);
/// Adds a tail that dies away in `seconds` and is `wet` times as loud as the sound.
void Reverberate(Samples& samples, float seconds, float wet);

/// Adds `source` from sample `start` on; what does not fit is dropped.
void MixInto(Samples& target, const Samples& source, size_t start, float gain);
void Normalise(Samples& samples, float peak);
/// How loud the loudest 0.4 seconds are to the ear, which is keener on high notes.
float Loudness(const Samples& samples);
/// Brings it to that loudness within a peak: turned down, or pressed together.
void Level(Samples& samples, float loudness, float peak);
void FadeOut(Samples& samples, size_t count);
/// Blends the last `overlap` samples into the first and drops them, so that the end meets the start.
void CloseLoop(Samples& samples, size_t overlap);

}  // namespace sound
