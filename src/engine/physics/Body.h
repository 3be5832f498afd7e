#pragma once

#include "engine/core/Math.h"
#include "engine/scene/Component.h"

/// Lets physics move its object. The colliders on and below the object make up its shape: solid ones
/// push and are pushed, and a body with only triggers flies freely. Every field may be changed at any
/// time, and so may the object's placement, which jumps without touching anything on the way.
class Body : public Component {
public:
  Vec3 velocity;
  Vec3 angularVelocity;  ///< Radians a second, about the world's axes.
  float mass = 1;
  /// The share of the velocity that is lost in a second.
  float drag = 0;
  float angularDrag = 0.05f;
  float friction = 0.5f;
  float bounciness = 0;
  /// The share of the world's gravity that it feels.
  float gravity = 1;
  /// Physics does not move it; it still pushes other bodies and sets off triggers.
  bool kinematic = false;
  /// Keeps it afloat: it neither rises nor sinks, and whatever it strikes pushes it sideways.
  bool freezeHeight = false;
  bool freezeRotation = false;

private:
  friend class Solids;
  friend class Triggers;

  /// Applies gravity, drag and what is frozen to the velocities.
  void Accelerate(float seconds);
  /// Moves a body that nothing can stop.
  void Fly(float seconds);

  void OnEnabled() override;
  void OnDisabled() override;

  /// How far it flew in the last step.
  Vec3 flight;
};
