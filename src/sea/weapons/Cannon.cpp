#include "sea/weapons/Cannon.h"

#include "engine/physics/Collider.h"
#include "engine/physics/Physics.h"
#include "engine/render/Renderer.h"
#include "sea/camera/CameraMovement.h"
#include "sea/weapons/CannonBall.h"
#include "sea/weapons/Effects.h"
#include "ships/Ship.h"
#include "ships/Ship_Collision.h"
#include "state/factions/Party.h"
#include "state/fleet/Manifest.h"

COMPONENT(Cannon,
          FIELDS(pos, muzzle, shoot, shootDistant, shootLow, shootLow2, cannonFly, inWall, closeMesh, openMesh));

namespace {

/// Clear of her own side.
constexpr float kBallStartsAhead = 5;  // metres
constexpr float kLowDeck = 3;          // Metres above the water.
constexpr float kBelowTheRail = 0.5f;
constexpr float kDistantBeyond = 200;
constexpr float kFlashSeconds = 11;
constexpr float kBlastSeconds = 5;

/// Degrees up or down by which a shot may miss its mark.
float SpreadOf(int typeID) {
  switch (typeID) {
    case 981: return 0.8f;
    case 552: return 0.7f;
    case 1286: return 0.25f;
    default: return 0.5f;
  }
}

/// The nearest enemy hull in the way of a shot.
struct Neighbour {
  float metres;  ///< From the muzzle.
  float rail;    ///< How high her side is above the water.
};

/// Farther off, a shot that is laid on its mark comes down on any hull.
constexpr float kCloseBy = 60;

std::optional<Neighbour> FindNeighbour(Vec3 muzzle, Vec3 direction, eParty party) {
  const auto hit = Physics::Raycast({WithY(muzzle, 1), direction}, kCloseBy, Ship::castFireLayerMask);
  const auto* zone = hit ? hit->object->Get<Ship_Collision>() : nullptr;
  if (!zone || !zone->CanHit(party)) return {};
  // Over friends, hulks and floating cargo it may well fly at whoever lies behind them.
  const eParty neighbour = zone->GetShip()->party;
  if (neighbour == eParty::whiteFlag || neighbour == Party::GetFriend(party)) return {};
  return Neighbour{hit->distance, hit->collider->WorldBounds().max.y};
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

Task Cannon::Fire(Mark mark, bool ammoDouble, eParty party, float shootOffset) {
  const Ref<Object> shot = ammoPrefab;
  if (!shot) co_return;
  Unload();
  const Ref<Cannon> self = this;
  co_await Seconds(delay);
  if (!self || !exist) co_return;

  CannonBall::damageMul = ammoDouble ? 2 * damageMul : damageMul;
  CannonBall::fireParty = party;
  LaunchBall(*shot, mark, shootOffset);
  Flash();
}

Vec3 Cannon::MuzzlePosition() const { return pos ? pos->Position() : object->ToWorld(muzzle); }

void Cannon::LaunchBall(const Object& shot, Mark mark, float shootOffset) const {
  // She is laid for an even keel. As the ship heels, her crew makes up for only a degree with each metre.
  const Vec3 from = MuzzlePosition();
  const float onEvenKeel = ship->hull->ToLocal(from).y;
  const float nearer = mark.nearer * std::max(onEvenKeel - kLowDeck, 0.0f);
  const float metres = std::max(mark.distance - nearer, mark.distance / 2) - kBallStartsAhead;
  float elevation = CannonBall::ElevationFor(shot, metres, mark.height - onEvenKeel) + onEvenKeel - from.y;

  // A small ship that lies under the guns would only hear it pass overhead.
  const Vec3 battery = object->Parent()->EulerAngles();
  const float yaw = battery.y + addAngle + shootOffset;
  float ahead = kBallStartsAhead;
  const bool aimsAtHull = shot.Require<CannonBall>().type != hpType::sail;
  if (const auto neighbour = FindNeighbour(from, Euler(0, yaw, 0) * kForward, ship->party); aimsAtHull && neighbour) {
    ahead = std::min(ahead, neighbour->metres / 2);
    const float rise = neighbour->rail - kBelowTheRail - from.y;
    elevation = std::min(elevation, CannonBall::ElevationFor(shot, neighbour->metres - ahead + 1, rise));
  }

  const float spread = SpreadOf(ship->manifest->typeID);
  const float pitch = Random::Range(-spread, spread) - elevation;
  // Along a heeling deck it would start over the head of whoever lies close by to windward.
  const Vec3 outboard = Normalize(WithY(object->Forward(), 0));
  shot.Clone(from + outboard * ahead, Euler(pitch, yaw, battery.z));
}

void Cannon::Flash() {
  static bool even = false;
  even = !even;
  const bool distant =
      CameraMovement::t && DistanceSquared(CameraMovement::t->Position(), object->Position()) > Square(kDistantBeyond);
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
  if (inWall) renderer->mesh = exist && ship->mode == eShipMode::guns ? openMesh : closeMesh;
  renderer->Enable(inWall || exist);
}
