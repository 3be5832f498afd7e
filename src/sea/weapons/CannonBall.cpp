#include "sea/weapons/CannonBall.h"

#include "engine/physics/Body.h"
#include "engine/physics/Collider.h"
#include "engine/physics/Physics.h"
#include "sea/camera/CameraMovement.h"
#include "sea/weapons/Projectile.h"
#include "ships/Ship_Collision.h"

COMPONENT(CannonBall, BASE(Projectile));

namespace {

constexpr float kRoundShotSpeed = 100;  // metres a second
constexpr float kOtherShotSpeed = 80;
constexpr float kForceLostPerSecond = 0.5f;
constexpr float kSpentBelow = -1;

float LaunchSpeed(const CannonBall& shot) { return shot.type == hpType::hull ? kRoundShotSpeed : kOtherShotSpeed; }

/// How far a shot has fallen after it would have flown for so many seconds without any drag.
float FallAfter(float seconds, const Body& shot) {
  const float gravity = -Physics::kGravity.y * shot.gravity;
  if (shot.drag <= 0) return gravity * Square(seconds) / 2;
  const float slowed = -std::log(std::max(1 - shot.drag * seconds, 0.01f)) / shot.drag;
  return gravity * (slowed - seconds) / shot.drag;
}

}  // namespace

float CannonBall::ElevationFor(const Object& shot, float metres, float rise) {
  const float speed = LaunchSpeed(shot.Require<CannonBall>());
  float slope = 0;
  // The steeper it climbs, the longer it flies; this settles within a few rounds.
  for (int round = 0; round < 5; ++round) {
    const float path = metres * std::sqrt(1 + Square(slope));
    slope = (rise + FallAfter(path / speed, shot.Require<Body>())) / metres;
  }
  return std::atan(slope) * kRadToDeg;
}

void CannonBall::OnCreated() {
  damage *= damageMul;
  party = fireParty;
}

void CannonBall::Start() {
  Launch(LaunchSpeed(*this));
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
    damage -= damage * kForceLostPerSecond * Time::Delta();
  }
}

void CannonBall::OnTriggerEnter(Collider& other) {
  if (exit) return;
  auto* zone = other.object->Get<Ship_Collision>();
  if (!zone) return Bum();
  if (zone->CanHit(party)) Strike(*zone);
}
