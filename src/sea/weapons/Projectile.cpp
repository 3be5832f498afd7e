/*
 * Launches shot and ends its flight, either in a burst or in a splash. Both endings destroy the
 * object, and both first check that it is not doomed already, so that it shows one effect only.
 */
#include "sea/weapons/Projectile.h"

#include "engine/physics/Body.h"
#include "sea/camera/CameraMovement.h"
#include "sea/weapons/CannonBall.h"
#include "sea/weapons/Effects.h"
#include "ships/Ship_Collision.h"

COMPONENT(Projectile, FIELDS(type, damage, waterExpl, expl, sailExpl, streak));

namespace {

constexpr float kSplashSeconds = 2.9f;

}  // namespace

void Projectile::Launch(float metresPerSecond) {
  object->Require<Body>().velocity = object->Forward() * metresPerSecond;
}

void Projectile::FaceCamera() {
  if (!CameraMovement::t) return;
  // Taken before LookAt overwrites it, so that the streak can be turned back to it.
  const Quat lineOfFire = object->Rotation();
  object->LookAt(CameraMovement::t->Position());
  if (streak) streak->SetRotation(lineOfFire);
}

void Projectile::Strike(Ship_Collision& zone) {
  // Where the blow fell is set before Hit, and Burst comes last because it destroys the object.
  CannonBall::hitPos = object->Position();
  zone.Hit(damage, type, party);
  Burst(zone.type == hpType::sail ? sailExpl : expl);
}

void Projectile::SplashBelow(float height) {
  if (object->Position().y >= height || object->IsDoomed()) return;
  Effects::Show(waterExpl, WithY(object->Position(), Effects::kSplashHeight), kSplashSeconds);
  object->Destroy();
}

void Projectile::Burst(const Object* effect) {
  // Set before the check, so that it holds for a doomed object too.
  exit = true;
  // A ball and the barrel that it strikes each set the other off.
  if (object->IsDoomed()) return;
  Effects::Show(effect, object->Position(), Effects::kBurstSeconds);
  object->Destroy();
}
