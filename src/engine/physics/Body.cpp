/*
 * Advances a body's velocities and moves bodies that no solver handles. `Fly` calls `Accelerate`
 * once for the whole step, while `Solids` calls it once a stride and lets Bullet do the moving.
 */
#include "engine/physics/Body.h"

#include "engine/Engine.h"
#include "engine/physics/ColliderIndex.h"

COMPONENT(Body, FIELDS(velocity, angularVelocity, mass, drag, angularDrag, friction, bounciness, gravity, kinematic,
                       freezeHeight, freezeRotation));

void Body::Accelerate(float seconds) {
  velocity += Physics::kGravity * (gravity * seconds);
  // Dividing keeps the velocity's sign however long the step: drag 2 over 1 s leaves a third,
  // where multiplying by `1 - drag * seconds` would turn it round.
  velocity /= 1 + drag * seconds;
  angularVelocity /= 1 + angularDrag * seconds;
  if (freezeHeight) velocity.y = 0;
  if (freezeRotation) angularVelocity = kZero;
}

void Body::Fly(float seconds) {
  // The mean velocity gives the same arc at any frame rate.
  const Vec3 before = freezeHeight ? WithY(velocity, 0) : velocity;
  Accelerate(seconds);
  flight = (before + velocity) * (seconds / 2);
  if (flight != kZero) object->Move(flight);
  if (angularVelocity != kZero)
    object->RotateInWorld(Normalize(angularVelocity), Length(angularVelocity) * seconds * kRadToDeg);
}

void Body::OnEnabled() { ColliderIndex::Shared().Add(*this); }
void Body::OnDisabled() { ColliderIndex::Shared().Remove(*this); }
