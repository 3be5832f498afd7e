/*
 * Generates, filters and levels mono sample buffers. Line, Glide and Drift make control curves;
 * Oscillate and Filter take a frequency for each sample from such curves, so pitch and cutoff can
 * move during a sound. Most of the rest changes a buffer in place, and levelling builds on the
 * other steps: Level tries Saturate at rising strength and measures each try with Loudness, which
 * itself uses Filter. Nothing is kept between calls, and random values come from the caller's
 * Chance.
 */
#include "Signal.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <numbers>
#include <numeric>

namespace sound {
namespace {

constexpr float kPi = std::numbers::pi_v<float>;

// The tiny starting value keeps the result above zero, so that Reverberate can divide by it for a
// silent sound.
float Energy(const Samples& samples) {
  return std::inner_product(samples.begin(), samples.end(), samples.begin(), 1e-12f);
}

/// Rounds off a sawtooth's jump, which would otherwise fold back as a whistle.
float JumpCorrection(float phase, float step) {
  // Just after the jump the correction runs from -1 to 0, just before it from 0 to 1. At phase 0
  // the saw's -1 thus becomes 0, the middle of the jump.
  if (phase < step) {
    const float t = phase / step;
    return 2 * t - t * t - 1;
  }
  if (phase > 1 - step) {
    const float t = (phase - 1) / step;
    return t * t + 2 * t + 1;
  }
  return 0;
}

/// One train of ever duller echoes, `delay` samples apart.
void AddEchoes(Samples& tail, const Samples& dry, size_t delay, float decaySeconds) {
  constexpr float kBrightness = 0.4f;
  // The gain for one trip round the delay, chosen so that the echoes fall to a thousandth after
  // `decaySeconds`. With 1600 samples and half a second it is about 0.5.
  const float feedback = std::pow(0.001f, static_cast<float>(delay) / kSampleRate / decaySeconds);
  Samples line(delay);
  float dulled = 0;
  for (size_t i = 0; i < dry.size(); ++i) {
    // The slot still holds what was stored `delay` samples ago, so it must be read before it is
    // overwritten below.
    float& slot = line[i % delay];
    tail[i] += slot;
    dulled += kBrightness * (slot - dulled);
    slot = dry[i] + dulled * feedback;
  }
}

/// Smears single echoes into a wash without colouring them.
void Diffuse(Samples& samples, size_t delay) {
  constexpr float kFeedback = 0.6f;
  Samples line(delay);
  for (size_t i = 0; i < samples.size(); ++i) {
    float& slot = line[i % delay];
    // An all-pass: the same factor feeds back here and is subtracted below, which leaves all
    // frequencies equally loud. Unequal factors would colour the sound.
    const float stored = samples[i] + slot * kFeedback;
    samples[i] = slot - stored * kFeedback;
    slot = stored;
  }
}

}  // namespace

Samples Line(std::span<const float> points, size_t count) {
  Samples line(count, points.front());
  if (points.size() == 1) return line;
  // Divides by `count`, not `count - 1`, so the last point is approached but not reached and `from
  // + 1` stays in range. Points 0 and 1 over 4 samples give 0, 0.25, 0.5 and 0.75.
  const double step = static_cast<double>(points.size() - 1) / static_cast<double>(count);
  for (size_t i = 0; i < count; ++i) {
    const double place = step * static_cast<double>(i);
    const auto from = static_cast<size_t>(place);
    const auto part = static_cast<float>(place - static_cast<double>(from));
    line[i] = points[from] + (points[from + 1] - points[from]) * part;
  }
  return line;
}

Samples Glide(std::span<const float> hertz, size_t count) {
  if (hertz.size() == 1) return Samples(count, hertz.front());
  std::vector<float> octaves;
  // Halfway from 200 to 800 lies 400, not 500. Points must be above zero for the logarithm.
  for (const float point : hertz) octaves.push_back(std::log2(point));
  Samples glide = Line(octaves, count);
  for (float& value : glide) value = std::exp2(value);
  return glide;
}

Samples Drift(float rate, size_t count, Chance& chance) {
  Samples drift(count);
  float from = chance.Signed();
  float to = chance.Signed();
  float phase = 0;
  float pace = 1;
  for (float& value : drift) {
    // The curve is flat at both ends, so one stretch joins the next without a kink.
    value = from + (to - from) * phase * phase * (3 - 2 * phase);
    phase += pace * rate / kSampleRate;
    if (phase < 1) continue;
    phase = 0;
    from = to;
    to = chance.Signed();
    pace = 0.6f + 0.8f * chance.Unit();
  }
  return drift;
}

Samples Oscillate(Wave wave, const Samples& hertz) {
  Samples samples(hertz.size());
  float phase = 0;
  for (size_t i = 0; i < samples.size(); ++i) {
    // The phase is summed step by step, so a changing frequency causes no jump. The limit stays
    // under half the sample rate, and one subtraction is enough to wrap the phase.
    const float step = std::min(hertz[i] / kSampleRate, 0.49f);
    switch (wave) {
      case Wave::Sine: samples[i] = std::sin(2 * kPi * phase); break;
      case Wave::Saw: samples[i] = 2 * phase - 1 - JumpCorrection(phase, step); break;
      // True for one sample in each cycle, which makes a train of clicks: at 100 hertz, one in
      // every 320 samples.
      case Wave::Pulse: samples[i] = phase < step ? 1 : 0; break;
    }
    phase += step;
    if (phase >= 1) phase -= 1;
  }
  return samples;
}

Samples Noise(size_t count, Chance& chance) {
  Samples samples(count);
  for (float& sample : samples) sample = chance.Signed();
  return samples;
}

void Filter(Samples& samples, Pass pass, const Samples& hertz, float q) {
  constexpr size_t kRetuneEvery = 16;
  const float damping = 1 / q;
  float tuning = 0;
  float bandState = 0;
  float lowState = 0;
  for (size_t i = 0; i < samples.size(); ++i) {
    // The tangent is renewed only every 16 samples, half a millisecond. The limit keeps it away
    // from half the sample rate, where it grows without bound. `hertz` must be as long as
    // `samples`.
    if (i % kRetuneEvery == 0) tuning = std::tan(kPi * std::min(hertz[i] / kSampleRate, 0.47f));
    const float band = (bandState + tuning * (samples[i] - lowState)) / (1 + tuning * (tuning + damping));
    const float low = lowState + tuning * band;
    bandState = 2 * band - bandState;
    lowState = 2 * low - lowState;
    switch (pass) {
      case Pass::Low: samples[i] = low; break;
      // The factor gives a gain of 1 at the centre frequency, whatever the q.
      case Pass::Band: samples[i] = band * damping; break;
      case Pass::High: samples[i] -= damping * band + low; break;
    }
  }
}

void Saturate(Samples& samples, float amount) {
  // Makes the distortion independent of the incoming level. The output peaks at tanh(amount),
  // about 0.76 for 1.
  Normalise(samples, amount);
  for (float& sample : samples) sample = std::tanh(sample);
}

void Reverberate(Samples& samples, float seconds, float wet) {
  // Lengths in samples that share no factor, so that the echoes never line up into a pitch.
  constexpr std::array<size_t, 8> kEchoDelays{1123, 1361, 1583, 1867, 2141, 2437, 2789, 3163};
  constexpr std::array<size_t, 4> kDiffusionDelays{163, 277, 409, 613};
  Samples tail(samples.size());
  // The echo trains run side by side on the dry sound, while the diffusers below run one after
  // another on their sum. The tail is no longer than the sound, so any echo past its end is lost.
  for (const size_t delay : kEchoDelays) AddEchoes(tail, samples, delay, seconds);
  for (const size_t delay : kDiffusionDelays) Diffuse(tail, delay);
  MixInto(samples, tail, 0, wet * std::sqrt(Energy(samples) / Energy(tail)));
}

void MixInto(Samples& target, const Samples& source, size_t start, float gain) {
  for (size_t i = 0; i < source.size() && start + i < target.size(); ++i) target[start + i] += source[i] * gain;
}

void Normalise(Samples& samples, float peak) {
  // The small floor keeps silence silent instead of dividing by zero.
  float loudest = 1e-9f;
  for (const float sample : samples) loudest = std::max(loudest, std::abs(sample));
  for (float& sample : samples) sample *= peak / loudest;
}

float Loudness(const Samples& samples) {
  constexpr size_t kWindow = SampleCount(0.4f);
  constexpr float kPiercingHertz = 1700, kPiercing = 0.58f;
  Samples heard = samples, high = samples;
  Filter(high, Pass::High, Samples(high.size(), kPiercingHertz), 0.707f);
  MixInto(heard, high, 0, kPiercing);
  double energy = 0, most = 0;
  for (size_t i = 0; i < heard.size(); ++i) {
    energy += heard[i] * heard[i];
    // Keeps a running sum over the last 12800 samples. The division below is always by the full
    // window, so a steady tone of 0.1 seconds counts as half as loud as a long one.
    if (i >= kWindow) energy -= heard[i - kWindow] * heard[i - kWindow];
    most = std::max(most, energy);
  }
  return static_cast<float>(std::sqrt(most / kWindow));
}

void Level(Samples& samples, float loudness, float peak) {
  constexpr float kMostPressure = 8;
  // Each try starts from this copy; pressing the last result again would pile up distortion.
  const Samples natural = samples;
  Normalise(samples, peak);
  for (float pressure = 0.5f; Loudness(samples) < loudness && pressure < kMostPressure; pressure *= 1.1f) {
    samples = natural;
    Saturate(samples, pressure);
    Normalise(samples, peak);
  }
  // Never below 1, so this only turns down. A sound still too quiet at the strongest pressure
  // stays below the target.
  const float excess = std::max(1.0f, Loudness(samples) / loudness);
  for (float& sample : samples) sample /= excess;
}

void FadeOut(Samples& samples, size_t count) {
  count = std::min(count, samples.size());
  // A count of 4 scales the last four samples by 0.75, 0.5, 0.25 and 0.
  for (size_t i = 0; i < count; ++i)
    samples[samples.size() - 1 - i] *= static_cast<float>(i) / static_cast<float>(count);
}

void CloseLoop(Samples& samples, size_t overlap) {
  const size_t length = samples.size() - overlap;
  for (size_t i = 0; i < overlap; ++i) {
    // The first sample becomes the one that followed the new last sample in the take, so the seam
    // is continuous. Sine and cosine keep the power steady through the blend. `overlap` must not
    // exceed the buffer.
    const float angle = kPi / 2 * static_cast<float>(i) / static_cast<float>(overlap);
    samples[i] = samples[i] * std::sin(angle) + samples[length + i] * std::cos(angle);
  }
  samples.resize(length);
}

}  // namespace sound
