#pragma once

#include <optional>

#include "engine/core/Math.h"
#include "engine/physics/Body.h"
#include "engine/physics/Collider.h"
#include "engine/scene/Layers.h"

/// Where a cast met a collider. A default one stands for a miss.
struct RayHit {
  Collider* collider = nullptr;
  Object* object = nullptr;  ///< The collider's.
  Vec3 point;
  Vec3 normal;
  /// How far the ray, or the sphere's centre, went.
  float distance = 0;
};

/// Two solid colliders touching, as one of them sees it.
struct Contact {
  Collider* own = nullptr;
  Collider* other = nullptr;
  Vec3 point;
  Vec3 normal;  ///< From the other towards the own.
  /// The other's velocity less the own, before they struck.
  Vec3 relativeVelocity;
};

/// Casts, and the passing of time for bodies.
///
/// Casts see every enabled collider, triggers too, where it is at that moment, also in a pause; one
/// that a cast starts inside is passed over. To shift the whole world, just move its objects: only the
/// motion that physics makes itself can strike anything, and contacts under way carry on.
namespace Physics {

inline constexpr Vec3 kGravity{0, -9.81f, 0};

/// The nearest hit.
std::optional<RayHit> Raycast(const Ray& ray, float maxDistance, LayerMask layers = LayerMask::All());
std::optional<RayHit> SphereCast(const Ray& ray, float radius, float maxDistance, LayerMask layers = LayerMask::All());

/// Moves the bodies and calls the contact and trigger hooks. The frame loop calls it once a frame with
/// the frame's scaled time, so that motion is smooth at any frame rate; it divides long frames itself.
void Step(float seconds);

}  // namespace Physics
