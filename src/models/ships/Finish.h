// How the ship shader finishes a surface. A vertex's colour tints one of the material's paints, and
// its alpha says which paint that is and what pattern is drawn over it.
#pragma once

#include "engine/core/Math.h"

/// The material's "_Color1" to "_Color4" and "_ColorS", by what they mean on each kind of part.
enum class Coat {
  own = 0,  ///< The vertex colour alone.
  deck = 1,
  hull = 2,
  rim = 3,
  side = 4,
  gilt = 5,

  cabinRim = 1,
  cabinWall = 2,
  cabinSide = 3,

  mast = 2,
  spar = 4,
  portLid = 2,

  skin = 1,
  shirt = 2,
  trousers = 3,
  headgear = 4,
};

enum class Pattern { plain, planks, deckPlanks, panes, grating, carving, panelling };

constexpr Color Finish(Coat coat, Pattern pattern = Pattern::plain, Color tint = kWhite) {
  return {tint.x, tint.y, tint.z, float(int(coat) + 8 * int(pattern)) / 255};
}
constexpr Color Finish(Color own, Pattern pattern = Pattern::plain) { return Finish(Coat::own, pattern, own); }
constexpr Color Shaded(Color finish, float light) {
  return {finish.x * light, finish.y * light, finish.z * light, finish.w};
}

namespace Finishes {

inline constexpr Color kGilt = Finish(Coat::gilt);
inline constexpr Color kIron = Finish(Hex(0x2B2B30));
inline constexpr Color kOak = Finish(Hex(0x8A6238));
inline constexpr Color kDarkOak = Finish(Hex(0x4A3322));
inline constexpr Color kPine = Finish(Hex(0xC9A56E));
inline constexpr Color kRedLead = Finish(Hex(0x8E3324));
inline constexpr Color kWhiteLead = Finish(Hex(0xE8E0CC));
inline constexpr Color kHemp = Finish(Hex(0x9A8058));
inline constexpr Color kGloom = Finish(Hex(0x0E0B0A));
inline constexpr Color kGlass = Finish(Hex(0x27465C), Pattern::panes);

}  // namespace Finishes
