/*
 * Flies a ship's shot and settles what it meets. On creation it takes damage and party from the
 * statics that the gun has just set; its type then decides its speed and whether it spins or
 * weakens in flight.
 */
#include "sea/weapons/CannonBall.h"

#include "engine/physics/Collider.h"
#include "sea/camera/CameraMovement.h"
#include "ships/Ship_Collision.h"

COMPONENT(CannonBall, BASE(Projectile));

namespace {

constexpr float kRoundShotSpeed = 100;  // metres a second
constexpr float kOtherShotSpeed = 80;
constexpr float kForceLostPerSecond = 0.5f;
constexpr float kSpentBelow = -1;

}  // namespace

void CannonBall::OnCreated() {
  damage *= damageMul;
  party = fireParty;
}

void CannonBall::Start() {
  Launch(type == hpType::hull ? kRoundShotSpeed : kOtherShotSpeed);
  if (!CameraMovement::spyglass) FaceCamera();
  if (type != hpType::sail) return;
  rot = float(Random::Range(555, 999));
  if (Random::Range(0, 2) == 0) rot = -rot;
}

void CannonBall::Update() {
  SplashBelow(kSpentBelow);
  if (type == hpType::sail) {
    object->Rotate(0, 0, rot * Time::Delta());
  } else {
    // A share of what is left goes each frame: 10 falls to about 6 in a second.
    damage -= damage * kForceLostPerSecond * Time::Delta();
  }
}

void CannonBall::OnTriggerEnter(Collider& other) {
  if (exit) return;
  auto* zone = other.object->Get<Ship_Collision>();
  if (!zone) return Bum();
  // A zone that may not be hit leaves the ball flying.
  if (zone->CanHit(party)) Strike(*zone);
}
