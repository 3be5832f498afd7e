/*
 * Turns layer names and numbers into indices and bit masks. The name table and the contact masks
 * are each built from layers.xml on first use and then kept, and the masks resolve their names
 * through the table. Find and Parse answer an unknown name with nullopt, while Index and Mask
 * throw.
 */
#include "engine/scene/Layers.h"

#include <fmt/core.h>

#include <array>

#include "engine/core/Content.h"
#include "engine/core/Str.h"

namespace {

constexpr int kLayerCount = 32;

const std::vector<XmlElement>& Declared() { return Content::Xml("layers.xml").children; }

const std::array<std::string, kLayerCount>& Names() {
  static const auto names = [] {
    std::array<std::string, kLayerCount> found;
    for (const XmlElement& layer : Declared()) {
      const int index = Str::ParseInt(layer.Get("index")).value_or(-1);
      if (index < 0 || index >= kLayerCount) throw ContentError(layer.place, "a layer's index runs from 0 to 31");
      found[index] = layer.Get("name");
    }
    return found;
  }();
  return names;
}

}  // namespace

// Words apply from left to right: "all -3" gives every bit but bit 3, while "-3 all" gives all 32.
std::optional<LayerMask> LayerMask::Parse(std::string_view text) {
  LayerMask mask;
  for (const std::string& word : Str::Words(text, " ,")) {
    const bool without = word.starts_with('-');
    if (word == "all") {
      mask = All();
    } else if (const std::optional<int> layer = Layers::Find(word.substr(without))) {
      mask = without ? mask.Without(1u << *layer) : mask | 1u << *layer;
    } else {
      return std::nullopt;
    }
  }
  return mask;
}

std::optional<int> Layers::Find(std::string_view name) {
  for (int index = 0; index < kLayerCount; ++index) {
    // Undeclared layers have empty names, which an empty search must not match.
    if (!name.empty() && Names()[index] == name) return index;
  }
  const std::optional<int> number = Str::ParseInt(name);
  // An empty optional fails the first comparison, so text that is no number gives nullopt.
  return number >= 0 && number < kLayerCount ? number : std::nullopt;
}

int Layers::Index(std::string_view name) {
  if (const std::optional<int> layer = Find(name)) return *layer;
  throw ContentError(fmt::format("there is no layer \"{}\"", name));
}

LayerMask Layers::Mask(std::string_view name) { return 1u << Index(name); }

LayerMask Layers::ContactMask(int layer) {
  static const auto masks = [] {
    std::array<LayerMask, kLayerCount> found;
    for (const XmlElement& declared : Declared()) {
      const int own = Index(declared.Get("name"));
      for (const std::string& name : Str::Words(declared.Get("meets"))) {
        const int other = Index(name);
        // One declaration serves both sides: if layer 2 meets 5, mask 2 gains 32 and mask 5 gains
        // 4.
        found[own].bits |= 1u << other;
        found[other].bits |= 1u << own;
      }
    }
    return found;
  }();
  return masks.at(layer);
}
