// What both kinds of palm generator share: finding ground, and the layout of the atlas.
#pragma once

#include "engine/Engine.h"
#include "engine/physics/Physics.h"

/// Where palms take root.
struct PalmGround {
  float spread = 0;           ///< Metres between tries.
  float leastLevelness = 0;   ///< Of the ground's normal, its y.
  float treeLine = 0;         ///< Metres above the sea.
  bool hurryOverSea = false;  ///< Tries only every other cell while it finds no land.
  bool takesFrames = false;   ///< A few rows in each, so that none is held up. Else all is done at once.
};

/// Tries a jittered raster over `bounds`, and calls `plant` wherever an island offers such ground.
Task ScatterPalms(Bounds bounds, PalmGround ground, std::function<void(const RayHit&)> plant);

/// The corners of a picture in the 3 x 2 atlas, the foot's two first; `height` is the share of its cell that it fills.
std::array<Vec2, 4> PalmPictureUv(int kind, float height);

/// Where the palms are seen from.
Vec3 PalmViewpoint();

/// How long the land gets to take shape before it is planted.
inline constexpr int kFramesBeforePalms = 5;
