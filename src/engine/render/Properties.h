#pragma once

#include "engine/core/Math.h"

#include <cstdint>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

class Texture;

/// The name of a shader property, kept as its hash. Pass a string wherever one is asked for.
struct PropertyName {
  constexpr PropertyName(std::string_view name) { Append(name); }
  constexpr PropertyName(const char* name) { Append(name); }
  PropertyName(const std::string& name) { Append(name); }

  /// The vector that holds this texture's tiling (xy) and offset (zw): "_MainTex_ST".
  constexpr PropertyName Placement() const {
    PropertyName placement = *this;
    placement.Append("_ST");
    return placement;
  }
  bool operator==(const PropertyName&) const = default;

  std::uint64_t hash = 0xCBF29CE484222325;

private:
  constexpr void Append(std::string_view text) {
    for (const char letter : text) hash = (hash ^ std::uint8_t(letter)) * 0x100000001B3;
  }
};

/// Named values for the uniforms of a shader: a material's own, or `Graphics::globals`.
/// What was never set reads as zero, but tiling as (1, 1).
class Properties {
public:
  bool Has(PropertyName name) const { return FindValue(name) || FindTexture(name); }

  float GetFloat(PropertyName name) const { return GetVector(name).x; }
  Color GetColor(PropertyName name) const { return GetVector(name); }
  Vec4 GetVector(PropertyName name) const;
  void SetFloat(PropertyName name, float value) { SetVector(name, Vec4(value, 0, 0, 0)); }
  void SetColor(PropertyName name, Color value) { SetVector(name, value); }
  void SetVector(PropertyName name, Vec4 value);

  std::shared_ptr<Texture> GetTexture(PropertyName name = "_MainTex") const;
  Vec2 GetTextureOffset(PropertyName name = "_MainTex") const;
  Vec2 GetTextureScale(PropertyName name = "_MainTex") const;
  void SetTexture(PropertyName name, std::shared_ptr<Texture> texture);
  void SetTextureOffset(PropertyName name, Vec2 offset);
  void SetTextureScale(PropertyName name, Vec2 scale);

  /// Takes a value as content writes it: one to four numbers, a colour, or a texture's path.
  /// False when it is none of these.
  bool SetFromText(PropertyName name, std::string_view text);

  const Vec4* FindValue(PropertyName name) const;
  Texture* FindTexture(PropertyName name) const;

private:
  Vec4 GetPlacement(PropertyName texture) const;

  std::vector<std::pair<PropertyName, Vec4>> values;
  std::vector<std::pair<PropertyName, std::shared_ptr<Texture>>> textures;
};
