/*
 * Fires, shows and removes a single gun. The battery puts a shot template in the barrel and starts
 * the fire task, which waits out the gun's delay, passes damage and party to the ball through
 * CannonBall's static fields, clones the template ahead of the muzzle and plays a flash. Whether
 * the gun is still mounted is kept in `exist`, which the fire task, the loss and mounting calls
 * and the mesh update share. A ship has to be set before the first shot, because the launch reads
 * her type.
 */
#include "sea/weapons/Cannon.h"

#include "engine/render/Renderer.h"
#include "sea/camera/CameraMovement.h"
#include "sea/weapons/CannonBall.h"
#include "sea/weapons/Effects.h"
#include "ships/Ship.h"
#include "state/fleet/Manifest.h"

COMPONENT(Cannon,
          FIELDS(pos, muzzle, shoot, shootDistant, shootLow, shootLow2, cannonFly, inWall, closeMesh, openMesh));

namespace {

/// Clear of her own side.
constexpr float kBallStartsAhead = 3;  // metres
constexpr float kDistantBeyond = 200;
constexpr float kFlashSeconds = 11;
constexpr float kBlastSeconds = 5;

/// Degrees. A shot flies up to `spread` too high or too low.
struct Aim {
  int typeID;
  float addElevation;
  float spread;
};
constexpr Aim kUsualAim{0, 0, 0.5f};
constexpr Aim shootAngleCorrections[] = {
    {981, -0.35f, 0.8f}, {552, -0.1f, 0.7f}, {2051, -0.6f, 0.5f}, {1286, 1.1f, 0.25f}, {2781, 0.35f, 0.5f}};

Aim AimOf(int typeID) {
  const auto* aim = std::ranges::find(shootAngleCorrections, typeID, &Aim::typeID);
  return aim == std::end(shootAngleCorrections) ? kUsualAim : *aim;
}

}  // namespace

void Cannon::FitStandardEffects() {
  shoot = Templates::Load("Shoot");
  shootDistant = Templates::Load("Shoot_Distant");
  shootLow = Templates::Load("Shoot_Low");
  shootLow2 = Templates::Load("Shoot_Low2");
  cannonFly = Templates::Load("CannonFly");
}

void Cannon::OnCreated() {
  SetActive(pos, false);
  if (!shoot || !shootLow || !shootDistant) Log::Error("Cannon has no shoot particle {}", object->name);
}

void Cannon::SetShip(Ship* owner) { ship = owner; }

Task Cannon::Fire(float elevation, bool ammoDouble, eParty party, float shootOffset) {
  const Ref<Object> shot = ammoPrefab;
  if (!shot) co_return;
  // Emptied before the wait, so that the battery can load the next round while this shot still
  // waits for its moment.
  Unload();
  const Ref<Cannon> self = this;
  co_await Seconds(delay);
  // The gun may have been destroyed or dismounted during the wait; its shot is then lost.
  if (!self || !exist) co_return;

  // The ball copies these statics when it is created. All guns share them, so no wait may come
  // between here and the clone.
  CannonBall::damageMul = ammoDouble ? 2 * damageMul : damageMul;
  CannonBall::fireParty = party;
  LaunchBall(*shot, elevation, shootOffset);
  Flash();
}

Vec3 Cannon::MuzzlePosition() const { return pos ? pos->Position() : object->ToWorld(muzzle); }

void Cannon::LaunchBall(const Object& shot, float elevation, float shootOffset) const {
  // Positive pitch points down. For type 1286, an elevation of 4.2 and a gun 2 m up, it is 2 - 4.2
  // - 1.1 = -3.3, so 3.3 degrees upward, give or take 0.25.
  const Aim aim = AimOf(ship->manifest->typeID);
  // A degree lower for each metre of height keeps the upper decks from firing over a small ship.
  const float pitch = Random::Range(-aim.spread, aim.spread) - elevation - aim.addElevation + object->Position().y;
  const Vec3 battery = object->Parent()->EulerAngles();
  // Along a heeling deck it would start over the head of whoever lies close by to windward.
  const Vec3 outboard = Normalize(WithY(object->Forward(), 0));
  shot.Clone(MuzzlePosition() + outboard * kBallStartsAhead,
             Euler(pitch, battery.y + addAngle + shootOffset, battery.z));
}

void Cannon::Flash() {
  static bool even = false;
  even = !even;
  const bool distant =
      CameraMovement::t && DistanceSquared(CameraMovement::t->Position(), object->Position()) > Square(kDistantBeyond);
  // The toggle is shared by all guns, so cheap flashes alternate from shot to shot, not gun by
  // gun.
  const Object* prefab = lowResShoot ? (even ? shootLow : shootLow2) : (distant ? shootDistant : shoot);
  Object* flash = Effects::Show(prefab, MuzzlePosition(), kFlashSeconds, object->Rotation());
  if (!flash) return;
  // The name keeps it out of the battery's merged mesh.
  flash->name = "x";
  if (object->IsActive()) flash->SetParent(object);
}

void Cannon::DestroyFly() {
  Effects::Show(Templates::Load("ExplCannon"), object->Position() + kUp, kBlastSeconds, object->Rotation());
  if (cannonFly) cannonFly->Clone(object->Position(), object->Rotation())->SetLocalScale(object->LocalScale());
  DestroyNow();
}

void Cannon::DestroyNow() {
  exist = false;
  // A port has to stay visible without its gun, so only a deck gun's object is switched off.
  object->SetActive(inWall);
  UpdateMesh();
}

void Cannon::MountCannon() {
  exist = true;
  object->SetActive(true);
  UpdateMesh();
}

void Cannon::UpdateMesh() {
  auto* renderer = ship ? object->Get<Renderer>() : nullptr;
  if (!renderer) return;
  // The port is open only while its gun is mounted and the ship is in guns mode.
  if (inWall) renderer->mesh = exist && ship->mode == eShipMode::guns ? openMesh : closeMesh;
  renderer->Enable(inWall || exist);
}
