/*
 * Throws its object upward with a random drift and spin, waits while it tumbles, then splashes and
 * destroys it.
 */
#include "sea/weapons/CannonFly.h"

#include "sea/weapons/Effects.h"

COMPONENT(CannonFly);

Task CannonFly::Fly() {
  const Vec3 spin = Effects::RandomSpin();
  Vec3 velocity;
  velocity.x = float(Random::Range(-10, 10));
  velocity.y = float(Random::Range(15, 20));
  velocity.z = float(Random::Range(-10, 10));
  co_await Effects::Tumble(object, velocity, spin);
  Effects::Splash(object->Position());
  object->Destroy();
}
