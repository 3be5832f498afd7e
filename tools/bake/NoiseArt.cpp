/*
 * Draws square noise textures that tile, each from an XML recipe. Each Channel element is summed
 * from octaves, stretched over its own range of values and written to the colour letters it names.
 * Elements are applied in order, so a later one overwrites an earlier one that names the same
 * letter. The recipe's text is read when the job is added, but parsed only when the job runs.
 */
#include "NoiseArt.h"

#include "Bakery.h"
#include "Picture.h"

#include <stb/stb_perlin.h>
#include <pugixml.hpp>

#include <algorithm>
#include <bit>
#include <cmath>

namespace {

constexpr int kMaxPeriod = 256;  // the longest that the gradient noise can wrap at

/// One octave at a point of a lattice that repeats every `period` cells.
using Octave = float (*)(float x, float y, int period, int seed);

float Smooth(float x, float y, int period, int seed) {
  // Gradient noise is zero at lattice corners, and a z between two whole numbers keeps the slice
  // off them.
  return stb_perlin_noise3_seed(x, y, 0.37f, period, period, 0, seed);
}

float Ridged(float x, float y, int period, int seed) { return -std::abs(Smooth(x, y, period, seed)); }

float Scatter(std::uint32_t bits) {
  for (const std::uint32_t factor : {0x7FEB352Du, 0x846CA68Bu}) bits = (bits ^ bits >> 16) * factor;
  // 24 bits fit a float exactly, so the result stays below 1.
  return float(bits >> 8) / float(1 << 24);
}

/// The distance to the nearest of a scatter of points, one to a cell.
float Cells(float x, float y, int period, int seed) {
  // More than any real result, since the point in the cell itself is at most about 1.42 away.
  float nearest = 2;
  for (int j = int(y) - 1; j <= int(y) + 1; ++j)
    for (int i = int(x) - 1; i <= int(x) + 1; ++i) {
      // The cell number wraps but the position below does not, so the edges match: with a period
      // of 4, column -1 uses the point of column 3. Doubling leaves two numbers per cell, one for
      // each axis.
      const std::uint32_t cell = ((seed * period + (j + period) % period) * period + (i + period) % period) * 2;
      nearest = std::min(nearest, std::hypot(i + Scatter(cell) - x, j + Scatter(cell + 1) - y));
    }
  return nearest;
}

Octave OctaveNamed(const std::string& kind) {
  if (kind == "smooth") return Smooth;
  if (kind == "ridged") return Ridged;
  if (kind == "cells") return Cells;
  throw std::runtime_error("unknown kind of noise: " + kind);
}

std::vector<float> SumOctaves(pugi::xml_node channel, int size) {
  const Octave octave = OctaveNamed(channel.attribute("kind").as_string("smooth"));
  int period = channel.attribute("frequency").as_int(4);
  if (!std::has_single_bit(unsigned(period)) || period > kMaxPeriod)
    throw std::runtime_error("a frequency must be a power of two up to 256");
  const int octaves = channel.attribute("octaves").as_int(4);
  const int seed = channel.attribute("seed").as_int();
  std::vector<float> values(size * size);
  float weight = 1;
  // The frequency doubles until it passes the limit, so 64 with four octaves yields only 64, 128
  // and 256.
  for (int n = 0; n < octaves && period <= kMaxPeriod; ++n, period *= 2) {
    // The picture spans exactly `period` cells, which makes it tile.
    const float step = float(period) / size;
    for (int y = 0; y < size; ++y) {
      for (int x = 0; x < size; ++x) values[y * size + x] += weight * octave(x * step, y * step, period, seed * 8 + n);
    }
    weight *= channel.attribute("roughness").as_float(0.5f);
  }
  return values;
}

void FillChannel(pugi::xml_node channel, Picture& picture) {
  const std::vector<float> values = SumOctaves(channel, picture.width);
  const auto [least, most] = std::ranges::minmax(values);
  const float low = channel.attribute("low").as_float(0);
  const float high = channel.attribute("high").as_float(1);
  for (const char letter : std::string_view(channel.attribute("into").as_string("rgb"))) {
    const auto index = std::string_view("rgba").find(letter);
    if (index == std::string_view::npos) throw std::runtime_error("into takes r, g, b and a");
    for (std::size_t i = 0; i < values.size(); ++i) {
      // The least value lands on low and the most on high. With values from -0.6 to 0.6, low 0.2
      // and high 1, a 0 becomes 0.6 and is stored as 153. The floor avoids dividing by zero when
      // all values are equal.
      const float level = std::lerp(low, high, (values[i] - least) / std::max(most - least, 1e-6f));
      picture.pixels[i][index] = std::uint8_t(std::lround(255 * std::clamp(level, 0.0f, 1.0f)));
    }
  }
}

Picture Draw(const std::string& recipe) {
  pugi::xml_document document;
  if (const auto parsed = document.load_string(recipe.c_str()); !parsed) throw std::runtime_error(parsed.description());
  const pugi::xml_node noise = document.child("Noise");
  const int size = std::max(1, noise.attribute("size").as_int(256));
  Picture picture(size, size);
  // Letters that no channel names stay at 255, so a picture is opaque by default.
  std::ranges::fill(picture.pixels, Picture::Pixel{255, 255, 255, 255});
  for (const pugi::xml_node channel : noise.children("Channel")) FillChannel(channel, picture);
  return picture;
}

}  // namespace

void AddNoiseArt(Bakery& bakery) {
  for (const Bakery::Path& source : Bakery::Find(bakery.Content() / "art", ".noise")) {
    const auto output = source.lexically_relative(bakery.Content()).replace_extension(".png");
    const std::string recipe = Bakery::Read(source);
    bakery.Add(output.string(), recipe, [recipe](const Bakery::Path& file) { Draw(recipe).Save(file); });
  }
}
