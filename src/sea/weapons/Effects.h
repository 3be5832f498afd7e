#pragma once

#include "engine/Engine.h"

/// The small motions and passing sights that shot, barrels and flotsam share.
namespace Effects {

inline constexpr float kBobRate = 1.8f;  ///< Radians a second.
inline constexpr float kSplashHeight = 0.3f;
inline constexpr float kBurstSeconds = 3;

/// A copy of `prefab` that is gone after `seconds` at the latest. Without a template nothing happens.
Object* Show(const Object* prefab, Vec3 position, float seconds, Quat rotation = kNoRotation);
/// Where something heavy fell in.
void Splash(Vec3 position);

/// Degrees a second about each axis.
Vec3 RandomSpin();
/// Throws an object, and ends when it reaches the water.
Task Tumble(Ref<Object> thrown, Vec3 velocity, Vec3 spin);

/// Sets the height of something afloat, and keeps its ripples, if it has any, flat on the water.
void Float(Object& floating, float height, Object* ripples);
void Bob(Object& floating, float phase, Object* ripples);

}  // namespace Effects
