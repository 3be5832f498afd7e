/*
 * Turns an XML recipe into one finished take of mono samples. RenderRecipe wraps the root element
 * in a Layer; a layer that mixes others makes a new Layer for each sounding of a child, so the
 * recursion follows the tree and pitch multiplies on the way down. A sounding is normalised before
 * its parent adds it to its own buffer. One random generator is shared by the whole tree, so the
 * order of draws shapes the result. The take is then cut as a loop, or trimmed and faded, and
 * levelled last.
 */
#include "Recipe.h"

#include "Speech.h"

#include <algorithm>
#include <cmath>
#include <optional>
#include <sstream>
#include <stdexcept>
#include <string>

namespace sound {
namespace {

constexpr float kLoopOverlapSeconds = 0.5f;
constexpr float kLowestAudibleHertz = 25;
// About one over the square root of two: a low or high pass with this q has no bump at its cutoff.
constexpr float kFlatQ = 0.707f;

// A missing or empty attribute gives an empty list, which callers test for. Reading stops at the
// first word that is no number, so "200 x" leaves text over and throws.
std::vector<float> Numbers(pugi::xml_node node, const char* name) {
  std::istringstream text(node.attribute(name).value());
  std::vector<float> numbers;
  for (float number = 0; text >> number;) numbers.push_back(number);
  if (!text.eof()) throw std::runtime_error(std::string(name) + " must be a list of numbers");
  return numbers;
}

float Number(pugi::xml_node node, const char* name, float fallback) { return node.attribute(name).as_float(fallback); }

/// One sounding of a layer: its source, then its filters, its envelope and its effects.
class Layer {
public:
  /// `pitch` multiplies every frequency; `count` is the length unless the layer names its own.
  Layer(pugi::xml_node node, size_t count, float pitch, Chance& chance)
      : node(node),
        count(node.attribute("length") ? SampleCount(Number(node, "length", 0)) : count),
        pitch(pitch * std::exp2(Number(node, "vary", 0) * chance.Signed())),
        chance(chance) {}

  // The buffer keeps exactly `count` samples throughout. Drive follows the envelope, so quiet
  // stretches are distorted less than loud ones. The last step sets the peak to 1, which lets
  // `gain` in Scatter mean the peak within the parent's mix.
  Samples Render() {
    Samples samples = Source();
    ApplyFilters(samples);
    ApplyEnvelope(samples);
    if (node.attribute("drive")) Saturate(samples, Number(node, "drive", 1));
    if (const auto reverb = Pair("reverb")) Reverberate(samples, reverb->first, reverb->second);
    Normalise(samples, 1);
    return samples;
  }

private:
  Samples Source() {
    const std::string kind = node.name();
    if (kind == "Noise") return Noise(count, chance);
    if (kind == "Sine") return Oscillate(Wave::Sine, Frequencies("hz"));
    if (kind == "Saw") return Oscillate(Wave::Saw, Frequencies("hz"));
    if (kind == "Pulse") return Oscillate(Wave::Pulse, Frequencies("hz"));
    if (kind == "Ring") return Ring();
    if (kind == "Say") return Say();
    // Only the children of the part sound; filters, envelope and effects are read from the `Use`
    // element, not from the part.
    if (kind == "Use") return Mix(Part());
    if (kind == "Mix" || kind == "Sound") return Mix(node);
    throw std::runtime_error("unknown layer <" + kind + ">");
  }

  /// A struck body: partials that die away, the higher the sooner.
  Samples Ring() {
    // Here the numbers are partials that sound together, not the points of a glide as in
    // Frequencies.
    const std::vector<float> partials = Numbers(node, "hz");
    Samples samples(count);
    for (const float hertz : partials) {
      Samples partial = Oscillate(Wave::Sine, Samples(count, hertz * pitch));
      // With partials "200 800" the second has a lowness of 0.5: it dies away in half the time and
      // is at most half as loud.
      const float lowness = std::sqrt(partials.front() / hertz);
      Decay(partial, Number(node, "ring", 0.1f) * lowness);
      MixInto(samples, partial, 0, lowness * (0.6f + 0.4f * chance.Unit()));
    }
    return samples;
  }

  Samples Say() {
    Samples samples = Speak({.text = node.text().get(),
                             .voice = node.attribute("voice").value(),
                             .hertz = Number(node, "hz", 130) * pitch,
                             .speed = Number(node, "speed", 1),
                             .throat = Number(node, "throat", 1)});
    // Cuts long speech and pads short speech with silence, because later steps index up to
    // `count`.
    samples.resize(count);
    return samples;
  }

  pugi::xml_node Part() const {
    const char* name = node.attribute("part").value();
    const auto part = node.root().first_child().find_child_by_attribute("Part", "name", name);
    if (!part) throw std::runtime_error(std::string("unknown part ") + name);
    return part;
  }

  Samples Mix(pugi::xml_node parent) {
    Samples samples(count);
    for (const pugi::xml_node child : parent.children()) Scatter(child, samples);
    return samples;
  }

  /// Sounds a layer as often as it asks: at a steady beat, at random moments, or both.
  void Scatter(pugi::xml_node layer, Samples& samples) {
    const int repeats = layer.attribute("repeat").as_int(1);
    const float spread = Number(layer, "spread", 0);
    for (int i = 0; i < repeats; ++i) {
      // Each repeat falls at random within its own slot: the third of four lands between 0.5 and
      // 0.75 of `spread`. As long as `spread` and `every` are not negative, start times rise with
      // `i`, so the first one past the end means that the rest would miss too.
      const float progress = (static_cast<float>(i) + chance.Unit()) / static_cast<float>(repeats);
      const float seconds =
          Number(layer, "at", 0) + spread * progress + Number(layer, "every", 0) * static_cast<float>(i);
      const size_t start = SampleCount(seconds);
      if (start >= count) return;
      // A `fade` of 0.25 gives half the gain at a progress of 0.5 and nears a quarter at the end.
      float gain = Number(layer, "gain", 1) * std::pow(Number(layer, "fade", 1), progress);
      if (spread > 0) gain *= 0.4f + 0.6f * chance.Unit();
      const float layerPitch = pitch * Number(layer, "pitch", 1);
      Samples sounding = Layer(layer, count - start, layerPitch, chance).Render();
      // A layer may be cut short by the end of its parent; the fade over its last fifth, at most
      // 0.1 seconds, keeps that cut from clicking.
      FadeOut(sounding, std::min(sounding.size() / 5, SampleCount(0.1f)));
      MixInto(samples, sounding, start, gain);
    }
  }

  void ApplyFilters(Samples& samples) {
    if (node.attribute("formants")) samples = Resonate(samples);
    if (node.attribute("band")) Filter(samples, Pass::Band, Frequencies("band"), Number(node, "q", 1));
    if (node.attribute("high")) Filter(samples, Pass::High, Frequencies("high"), kFlatQ);
    if (node.attribute("low")) {
      // Worked out once for both passes: with `wander`, a second call would draw another drift and
      // the two cutoffs would part. Two passes make the slope twice as steep.
      const Samples hertz = Frequencies("low");
      Filter(samples, Pass::Low, hertz, kFlatQ);
      Filter(samples, Pass::Low, hertz, kFlatQ);
    }
  }

  /// The fixed resonances of a throat or a timber.
  Samples Resonate(const Samples& source) const {
    // The resonances work side by side, each on its own copy of the source. In series, each would
    // remove what the others let through.
    Samples sum(count);
    for (const float hertz : Numbers(node, "formants")) {
      Samples resonance = source;
      Filter(resonance, Pass::Band, Samples(count, hertz * pitch), Number(node, "q", 8));
      MixInto(sum, resonance, 0, 1);
    }
    return sum;
  }

  void ApplyEnvelope(Samples& samples) {
    // The default attack is 16 samples, enough to start from zero without a click. The minimum
    // keeps the ramp inside a very short buffer.
    const size_t attack = std::min(count, SampleCount(Number(node, "attack", 0.0005f)));
    for (size_t i = 0; i < attack; ++i) samples[i] *= static_cast<float>(i) / static_cast<float>(attack);
    if (node.attribute("decay")) Decay(samples, Number(node, "decay", 1));
    if (const std::vector<float> points = Numbers(node, "shape"); !points.empty()) {
      const Samples shape = Line(points, count);
      for (size_t i = 0; i < count; ++i) samples[i] *= shape[i];
    }
    if (const auto flutter = Pair("flutter")) Modulate(samples, flutter->first, flutter->second);
  }

  static void Decay(Samples& samples, float timeConstant) {
    constexpr float kInaudible = 1e-6f;
    // After `timeConstant` seconds the level is 1/e, about 0.37. Below a millionth it drops to
    // exactly 0 and stays there.
    const float factor = std::exp(-1 / (timeConstant * kSampleRate));
    float level = 1;
    for (float& sample : samples) {
      sample *= level;
      level = level > kInaudible ? level * factor : 0;
    }
  }

  /// Lets the values drift by up to `doublings` factors of two either way.
  void Modulate(Samples& values, float rate, float doublings) {
    const Samples drift = Drift(rate, count, chance);
    for (size_t i = 0; i < count; ++i) values[i] *= std::exp2(drift[i] * doublings);
  }

  Samples Frequencies(const char* name) {
    std::vector<float> points = Numbers(node, name);
    if (points.empty()) throw std::runtime_error(std::string(node.name()) + " needs " + name);
    // Scaled before the glide: at a pitch of 2, "200 400" glides from 400 to 800.
    for (float& point : points) point *= pitch;
    Samples hertz = Glide(points, count);
    if (const auto wander = Pair("wander")) Modulate(hertz, wander->first, wander->second);
    return hertz;
  }

  // Gives nothing when the attribute is absent, which switches the effect off; any count other
  // than two throws.
  std::optional<std::pair<float, float>> Pair(const char* name) const {
    if (!node.attribute(name)) return std::nullopt;
    const std::vector<float> numbers = Numbers(node, name);
    if (numbers.size() != 2) throw std::runtime_error(std::string(name) + " needs two numbers");
    return std::pair(numbers[0], numbers[1]);
  }

  pugi::xml_node node;
  size_t count;
  float pitch;
  // Shared by every layer of the take. A draw added or moved anywhere changes all that is drawn
  // after it.
  Chance& chance;
};

/// A voice line holds its channel, and keeps its group quiet, for as long as its clip lasts.
void TrimSilence(Samples& samples) {
  constexpr float kSilence = 0.002f;
  while (samples.size() > 1 && std::abs(samples.back()) < kSilence) samples.pop_back();
}

}  // namespace

Samples RenderRecipe(pugi::xml_node recipe, uint32_t seed) {
  const bool loops = recipe.attribute("loop").as_bool();
  // A loop of 4 seconds is rendered as 5.5: half a second is cut from either end, and CloseLoop
  // uses up the third half.
  const size_t count = SampleCount(Number(recipe, "seconds", 4));
  // A loop is cut from the middle of a longer take, clear of its layers' starts and ends.
  const size_t margin = loops ? SampleCount(kLoopOverlapSeconds) : 0;

  Chance chance(seed);
  Samples samples = Layer(recipe, count + 3 * margin, 1, chance).Render();
  // Also takes out a constant offset, such as the one that Pulse has with its samples of 0 and 1,
  // before it can use up the peak.
  Filter(samples, Pass::High, Samples(samples.size(), kLowestAudibleHertz), kFlatQ);
  if (loops) {
    samples = Samples(samples.begin() + margin, samples.end() - margin);
    CloseLoop(samples, margin);
  } else {
    // Trimming comes first, so that the fade falls on the audible end and not on silence.
    TrimSilence(samples);
    FadeOut(samples, samples.size() / 8);
  }
  // A `loudness` on the parent element applies to all recipes under it; without one, only the peak
  // is set.
  const float peak = Number(recipe, "peak", 0.8f);
  if (const pugi::xml_attribute loudness = recipe.parent().attribute("loudness"))
    Level(samples, loudness.as_float(), peak);
  else
    Normalise(samples, peak);
  return samples;
}

}  // namespace sound
