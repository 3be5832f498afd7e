/*
 * Helpers that show effects for a limited time and move things on or into the water, whose surface
 * they take as height 0. Tumble is a task that works a frame at a time; the others do their work
 * at once.
 */
#include "sea/weapons/Effects.h"

namespace {

/// More than the real thing, which would look slow at this scale.
constexpr float kTumbleGravity = 15;
constexpr float kBobHeight = 0.15f;
constexpr float kRippleHeight = 0.1f;

}  // namespace

Object* Effects::Show(const Object* prefab, Vec3 position, float seconds, Quat rotation) {
  if (!prefab) return nullptr;
  Object* effect = prefab->Clone(position, rotation);
  effect->Destroy(seconds);
  return effect;
}

void Effects::Splash(Vec3 position) {
  Show(Templates::Load("ExplWater"), WithY(position, kSplashHeight), kBurstSeconds);
}

Vec3 Effects::RandomSpin() {
  Vec3 spin;
  for (int axis = 0; axis < 3; ++axis) spin[axis] = float(Random::Range(100, 200));
  return spin;
}

Task Effects::Tumble(Ref<Object> thrown, Vec3 velocity, Vec3 spin) {
  // An object that starts at or below 0 ends the task without moving. Thrown up at 15, it climbs
  // for one second against this gravity.
  while (thrown->Position().y > 0) {
    const float dt = Time::Delta();
    thrown->Move(velocity * dt);
    thrown->Rotate(spin.x * dt, spin.y * dt, spin.z * dt);
    velocity.y -= kTumbleGravity * dt;
    co_await NextFrame();
  }
}

void Effects::Float(Object& floating, float height, Object* ripples) {
  floating.SetPosition(WithY(floating.Position(), height));
  if (!ripples) return;
  ripples->SetPosition(WithY(floating.Position(), kRippleHeight));
  ripples->SetRotation(kNoRotation);
}

void Effects::Bob(Object& floating, float phase, Object* ripples) {
  // The sine keeps the height within 0.15 of the surface, and one swing takes about 3.5 seconds
  // (2π / 1.8).
  Float(floating, std::sin(Time::Now() * kBobRate + phase) * kBobHeight, ripples);
}
