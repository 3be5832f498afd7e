#pragma once

#include "engine/Engine.h"

inline constexpr int kMaxLanguageButtons = 14;

/// Where the buttons of `count` languages go and, last, the back button; in thirds of the distance
/// from the centre of their area to its edge.
std::vector<Vec2> LanguageButtonPositions(int count);
