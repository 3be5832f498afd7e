#pragma once

#include "Signal.h"

#include <pugixml.hpp>

namespace sound {

/// Synthesises one take of a `<Sound>` of `content/sounds/` as mono samples. Takes with different
/// seeds differ in all that the recipe leaves to chance. docs/sound.md describes the format.
/// Throws std::runtime_error for a faulty recipe.
Samples RenderRecipe(pugi::xml_node recipe, uint32_t seed);

}  // namespace sound
