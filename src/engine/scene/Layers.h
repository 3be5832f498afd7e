#pragma once

#include <cstdint>
#include <optional>
#include <string_view>

/// A set of layers, one bit each. Content writes it as names, "Default Ships", or as "all -MUI -Sky".
struct LayerMask {
  uint32_t bits = 0;

  constexpr LayerMask(uint32_t bits = 0) : bits(bits) {}
  static constexpr LayerMask All() { return ~0u; }
  static std::optional<LayerMask> Parse(std::string_view text);

  constexpr bool Has(int layer) const { return bits >> layer & 1; }
  constexpr bool IsEmpty() const { return bits == 0; }
  constexpr LayerMask operator|(LayerMask other) const { return bits | other.bits; }
  constexpr LayerMask Without(LayerMask other) const { return bits & ~other.bits; }
  constexpr bool operator==(const LayerMask&) const = default;
};

/// The 32 layers that sort objects for cameras, casts and contacts, as `layers.xml` names them.
namespace Layers {

/// Takes a name or a number.
std::optional<int> Find(std::string_view name);
/// These two throw ContentError for an unknown name.
int Index(std::string_view name);
LayerMask Mask(std::string_view name);
/// The layers whose colliders meet those of this one. Symmetric.
LayerMask ContactMask(int layer);

}  // namespace Layers
