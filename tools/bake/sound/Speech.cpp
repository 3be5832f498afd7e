#include "Speech.h"

#include <flite/flite.h>

#include <algorithm>
#include <cmath>
#include <cstdlib>
#include <memory>
#include <mutex>
#include <stdexcept>

// Flite installs no headers for its voices.
extern "C" cst_voice* register_cmu_us_awb(const char* folder);
extern "C" cst_voice* register_cmu_us_rms(const char* folder);

namespace sound {
namespace {

/// How far a call strays from its middle pitch: much more than read speech does.
constexpr float kLiveliness = 0.16f;

cst_voice* FindVoice(const std::string& name) {
  [[maybe_unused]] static const int started = flite_init();
  if (name == "bosun") return register_cmu_us_awb(nullptr);
  if (name == "mate") return register_cmu_us_rms(nullptr);
  throw std::runtime_error("unknown voice " + name);
}

using Recording = std::unique_ptr<cst_wave, decltype(&delete_wave)>;

Recording Record(const SpokenLine& line) {
  // Flite's voices and dictionaries are shared and not safe for threads.
  static std::mutex flite;
  const std::scoped_lock lock(flite);
  // It draws its breath from std::rand: a line sounds the same whichever was spoken before it.
  std::srand(1);
  cst_voice* voice = FindVoice(line.voice);
  feat_set_float(voice->features, "int_f0_target_mean", line.hertz / line.throat);
  feat_set_float(voice->features, "int_f0_target_stddev", line.hertz / line.throat * kLiveliness);
  feat_set_float(voice->features, "duration_stretch", line.throat / line.speed);
  Recording recording(flite_text_to_wave(line.text.c_str(), voice), delete_wave);
  if (!recording) throw std::runtime_error("cannot speak: " + line.text);
  // Spoken low and slow, then played faster.
  recording->sample_rate = static_cast<int>(static_cast<float>(recording->sample_rate) * line.throat);
  return recording;
}

}  // namespace

Samples Speak(const SpokenLine& line) {
  const Recording recording = Record(line);
  cst_wave_resample(recording.get(), kSampleRate);
  Samples samples(recording->samples, recording->samples + recording->num_samples);
  Normalise(samples, 1);

  constexpr float kAudible = 0.02f;
  constexpr auto kBreath = static_cast<ptrdiff_t>(SampleCount(0.04f));
  const auto onset = std::ranges::find_if(samples, [](float s) { return std::abs(s) > kAudible; });
  samples.erase(samples.begin(), onset - std::min(kBreath, onset - samples.begin()));
  return samples;
}

}  // namespace sound
