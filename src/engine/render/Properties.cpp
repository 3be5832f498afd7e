/*
 * Keeps named shader values in two flat lists, one of vectors and one of textures, searched by the
 * hash of the name. Floats, colours and tiling all live in the vector list, where a texture's
 * scale and offset share one entry under a name derived from the texture's. Text from content is
 * sorted into one of these kinds and goes through the same setters.
 */
#include "engine/render/Properties.h"

#include "engine/core/Content.h"
#include "engine/core/Str.h"
#include "engine/render/Texture.h"
#include "engine/scene/Reflection.h"

namespace {

// The result points into the vector, so adding an entry may invalidate it. Null means that the
// name was never set.
auto* FindEntry(auto& entries, PropertyName name) {
  auto* entry = entries.data();
  auto* const end = entry + entries.size();
  while (entry != end && entry->first.hash != name.hash) ++entry;
  return entry != end ? &entry->second : nullptr;
}

template <class Value>
void SetEntry(std::vector<std::pair<PropertyName, Value>>& entries, PropertyName name, Value value) {
  if (Value* known = FindEntry(entries, name)) {
    *known = std::move(value);
  } else {
    entries.emplace_back(name, std::move(value));
  }
}

/// Three numbers may be a colour, so they get an alpha of 1.
std::optional<Vec4> ParseNumbers(std::string_view text) {
  const std::vector<std::string> words = Str::Words(text);
  if (words.empty() || words.size() > 4) return std::nullopt;
  // "1 0 0" becomes (1, 0, 0, 1), but "0.5" becomes (0.5, 0, 0, 0).
  Vec4 vector(0, 0, 0, words.size() == 3 ? 1 : 0);
  for (int i = 0; i < int(words.size()); ++i) {
    const std::optional<float> number = Str::ParseFloat(words[i]);
    if (!number) return std::nullopt;
    vector[i] = *number;
  }
  return vector;
}

}  // namespace

const Vec4* Properties::FindValue(PropertyName name) const { return FindEntry(values, name); }

Texture* Properties::FindTexture(PropertyName name) const {
  const auto* texture = FindEntry(textures, name);
  return texture ? texture->get() : nullptr;
}

Vec4 Properties::GetVector(PropertyName name) const {
  const Vec4* value = FindValue(name);
  return value ? *value : Vec4();
}

void Properties::SetVector(PropertyName name, Vec4 value) { SetEntry(values, name, value); }

std::shared_ptr<Texture> Properties::GetTexture(PropertyName name) const {
  const auto* texture = FindEntry(textures, name);
  return texture ? *texture : nullptr;
}

void Properties::SetTexture(PropertyName name, std::shared_ptr<Texture> texture) {
  SetEntry(textures, name, std::move(texture));
}

Vec4 Properties::GetPlacement(PropertyName texture) const {
  const Vec4* placement = FindValue(texture.Placement());
  return placement ? *placement : Vec4(1, 1, 0, 0);
}

Vec2 Properties::GetTextureScale(PropertyName name) const { return GetPlacement(name); }

Vec2 Properties::GetTextureOffset(PropertyName name) const {
  const Vec4 placement = GetPlacement(name);
  return {placement.z, placement.w};
}

void Properties::SetTextureScale(PropertyName name, Vec2 scale) {
  // The entry is replaced whole, so the other half is read back first. A scale of (2, 1) on a
  // texture without placement stores (2, 1, 0, 0).
  SetVector(name.Placement(), Vec4(scale, GetTextureOffset(name)));
}

void Properties::SetTextureOffset(PropertyName name, Vec2 offset) {
  SetVector(name.Placement(), Vec4(GetTextureScale(name), offset));
}

bool Properties::SetFromText(PropertyName name, std::string_view text) {
  // Numbers are tried first, then colours; whatever is left counts as a texture's path. Only the
  // first word is looked up in the palette, so an alpha may follow, as in "ink 0.3".
  if (const std::optional<Vec4> numbers = ParseNumbers(text)) {
    SetVector(name, *numbers);
  } else if (text.starts_with('#') || Content::PaletteColor(text.substr(0, text.find(' ')))) {
    Color color;
    ReadValue(color, text);
    SetColor(name, color);
  } else {
    SetTexture(name, text.empty() ? nullptr : Texture::Load(text));
    // Empty text clears the texture and succeeds. After a failed load the result is false, but the
    // former texture is already replaced.
    return text.empty() || FindTexture(name);
  }
  return true;
}
