// The arithmetic of the free-colour editor.
#pragma once

#include "engine/Engine.h"

/// The same hue and saturation at full brightness; black stays black.
Color GetFullColorForGradient(Color customColor);
/// A point of the brightness square, each axis from 0 to 1: white at top left, `full` at top right, black below.
Color GradientColorAt(Color full, Vec2 point);
/// Every hue from left to right, paling to white above and darkening to black below, for a picture of this many pixels.
std::shared_ptr<Texture> CreateCustomizePaletteTexture(Vec2 pixels);
