#include "Sounds.h"

#include <fmt/format.h>

#include <algorithm>
#include <cmath>
#include <memory>
#include <pugixml.hpp>
#include <sndfile.hh>
#include <sstream>

#include "Bakery.h"
#include "sound/Band.h"
#include "sound/Recipe.h"

namespace {

using Document = std::shared_ptr<pugi::xml_document>;

/// Raise this when the synthesiser changes, so that everything is made again.
constexpr int kSynthesiserVersion = 3;
constexpr uint32_t kOtherEar = 0x9e3779b9;
constexpr float kMusicPeak = 0.35f;
/// What a player's decoder may be given at most; beyond 1 it would crackle.
constexpr float kLoudest = 0.95f;

Document Parse(const Bakery::Path& file) {
  auto document = std::make_shared<pugi::xml_document>();
  if (const pugi::xml_parse_result result = document->load_file(file.c_str()); !result)
    throw std::runtime_error(fmt::format("{}: {}", file.string(), result.description()));
  return document;
}

/// All that a clip depends on: its own element, the loudness of its folder, and the parts that it may use.
std::string RecipeText(pugi::xml_node clip) {
  std::ostringstream text;
  text << kSynthesiserVersion << clip.parent().attribute("loudness").value();
  clip.print(text);
  for (const pugi::xml_node part : clip.parent().children("Part")) part.print(text);
  return text.str();
}

std::string OutputOf(pugi::xml_node clip, const std::string& take = "") {
  return fmt::format("sounds/{}/{}{}.ogg", clip.parent().attribute("folder").value(), clip.attribute("name").value(),
                     take);
}

void Encode(const Bakery::Path& file, const sound::Samples& samples, int channels) {
  // The encoder puts all that it is given at once on the stack.
  constexpr size_t kChunk = 8192;
  SndfileHandle out(file.c_str(), SFM_WRITE, SF_FORMAT_OGG | SF_FORMAT_VORBIS, channels, sound::kSampleRate);
  for (size_t at = 0; at < samples.size(); at += kChunk) {
    const auto count = sf_count_t(std::min(kChunk, samples.size() - at));
    if (out.write(samples.data() + at, count) != count) throw std::runtime_error(out.strError());
  }
}

float DecodedPeak(const Bakery::Path& file) {
  SndfileHandle in(file.c_str());
  sound::Samples samples(in.frames() * in.channels());
  in.readf(samples.data(), in.frames());
  return std::abs(*std::ranges::max_element(samples, {}, [](float sample) { return std::abs(sample); }));
}

/// The encoder may overshoot a clip's own peak by a quarter. Such a clip is written again, softer.
void WriteVorbis(const Bakery::Path& file, sound::Samples samples, int channels) {
  Encode(file, samples, channels);
  for (float peak = DecodedPeak(file); peak > kLoudest; peak = DecodedPeak(file)) {
    for (float& sample : samples) sample *= 0.95f * kLoudest / peak;
    Encode(file, samples, channels);
  }
}

// A job holds on to the document in which its element lives.

void AddTune(Bakery& bakery, const Document& document, pugi::xml_node tune) {
  bakery.Add(OutputOf(tune), RecipeText(tune), [held = document, tune](const Bakery::Path& file) {
    sound::Samples stereo = sound::Perform(sound::Score::Read(tune));
    sound::Normalise(stereo, tune.attribute("peak").as_float(kMusicPeak));
    stereo.resize(stereo.size() + 2 * sound::SampleCount(tune.attribute("rest").as_float()));
    WriteVorbis(file, stereo, 2);
  });
}

/// Wind and water all around: each ear hears a take of its own.
sound::Samples RenderWide(pugi::xml_node recipe, uint32_t seed) {
  const sound::Samples left = sound::RenderRecipe(recipe, seed);
  sound::Samples right = sound::RenderRecipe(recipe, seed ^ kOtherEar);
  right.resize(left.size());
  sound::Samples stereo;
  for (size_t i = 0; i < left.size(); ++i) stereo.insert(stereo.end(), {left[i], right[i]});
  return stereo;
}

void AddTakes(Bakery& bakery, const Document& document, pugi::xml_node recipe) {
  const int takes = recipe.attribute("takes").as_int(1);
  for (int take = 1; take <= takes; ++take) {
    const std::string output = OutputOf(recipe, takes > 1 ? std::to_string(take) : "");
    const auto seed = uint32_t(std::hash<std::string>{}(output));
    bakery.Add(output, RecipeText(recipe), [held = document, recipe, seed](const Bakery::Path& file) {
      if (recipe.attribute("wide").as_bool())
        WriteVorbis(file, RenderWide(recipe, seed), 2);
      else
        WriteVorbis(file, sound::RenderRecipe(recipe, seed), 1);
    });
  }
}

}  // namespace

void AddSounds(Bakery& bakery) {
  for (const Bakery::Path& file : Bakery::Find(bakery.Content() / "music", ".xml")) {
    const Document document = Parse(file);
    for (const pugi::xml_node tune : document->first_child().children("Tune")) AddTune(bakery, document, tune);
  }
  for (const Bakery::Path& file : Bakery::Find(bakery.Content() / "sounds", ".xml")) {
    const Document document = Parse(file);
    for (const pugi::xml_node recipe : document->first_child().children("Sound")) AddTakes(bakery, document, recipe);
  }
}
