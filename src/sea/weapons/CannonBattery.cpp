/*
 * Runs the guns of one side from loading to loss. Init gathers the child cannons, fits them out,
 * settles on a kind of shot and loads; Update counts the reload down, and Fire then starts a task
 * for each loaded gun and loads the next round at once. Shot leaves the hold when it is loaded,
 * not when it is fired, so unloading has to pay it back. Calls that lose or mend guns finish by
 * recounting the loaded ones and redrawing the merged mesh. NetFire skips the reload to replay a
 * salvo fired elsewhere.
 */
#include "sea/weapons/CannonBattery.h"

#include "frame/dev/DevConsole.h"
#include "match/MultiplayerGame.h"
#include "sea/weapons/Cannon.h"
#include "sea/weapons/Effects.h"
#include "ships/Ship.h"
#include "ships/ShipsManager.h"
#include "state/Player.h"
#include "state/factions/Party.h"
#include "state/fleet/Manifest.h"
#include "state/fleet/ShipData.h"
#include "world/meshes/MergeMesh.h"

COMPONENT(CannonBattery, FIELDS(dir, maxDelay));

namespace {

constexpr int kShotKinds = 4;

/// How one kind of load is fired.
struct Charge {
  float broadsideElevation;  ///< Degrees.
  float chaserElevation;
  float range;  ///< Metres, to the end of the lines on the water.
};
/// By eCargo.
constexpr Charge kSingleShot[kShotKinds] = {{4.2f, 5, 140}, {14, 16, 130}, {1.5f, 1.8f, 40}, {2, 2.5f, 60}};
constexpr Charge kDoubleShot{-1.3f, -1, 50};
constexpr float kDoubleShotReloadRate = 0.7f;

constexpr float kConvergence = -0.4f;  // degrees for each metre from the middle
constexpr float kLargestAimCorrection = 45;
constexpr float kModeLookSeconds = 0.33f;

constexpr float kMetresPerSmoke = 12;
constexpr float kSmokeGapSeconds = 0.4f;
constexpr float kSmokeSeconds = 9.5f;
constexpr float kSmokeOutboard = 10;
constexpr float kSmokeHeight = 5;

bool IsShot(int cargo) { return cargo >= 0 && cargo < kShotKinds; }

bool IsChaser(batteryDirection side) { return side == batteryDirection::front || side == batteryDirection::back; }

bool IsMounted(const Cannon* gun) { return gun && gun->Exist(); }

// A null entry counts as neither mounted nor lost, so it is never fired or mended.
bool IsLost(const Cannon* gun) { return gun && !gun->Exist(); }

bool IsLoaded(const Cannon* gun) { return IsMounted(gun) && gun->HasAmmo(); }

const Charge& ChargeOf(const CannonBattery& guns) {
  return guns.IsDouble() ? kDoubleShot : kSingleShot[int(guns.ammoType)];
}

// The factors multiply, and dam2 replaces dam1. A computer's ship of rank 5 with dam1 gets 1.1 *
// 1.6 * 1.5 = 2.64 for her chasers, before any clan or match bonus.
float DamageMultiplier(const Ship& ship, batteryDirection side) {
  const Upgrade& upgrades = ship.manifest->upgrade;
  float factor = upgrades.Has(eUpgrade::dam2) ? 1.2f : upgrades.Has(eUpgrade::dam1) ? 1.1f : 1;
  if (!Party::IsPlayer(ship.party)) {
    factor *= 1 + 0.12f * float(ship.rank);
  } else if (Player::upgrade.Has(eSkill::cannonier2)) {
    factor *= 1.2f;
  }
  // The first clan is the one that a beginner meets.
  if (ship.party >= eParty::pirate2 && ship.party <= eParty::lastPirate) factor *= 1.5f;
  if (IsChaser(side)) factor *= 1.5f;
  if (MultiplayerGame::instance) {
    const auto& bonus = ShipData::multiplayerAddDamageMulPerTier;
    // A tier outside the table takes the nearest entry, which keeps the index in range.
    factor *= 1 + bonus[size_t(Clamp(ShipData::GetTierFromTypeID(ship.manifest->typeID), 0, int(bonus.size()) - 1))];
  }
  return factor;
}

}  // namespace

void CannonBattery::OnCreated() {
  if (!object->Get<MergeMesh>()) object->Add<MergeMesh>();
  time = Time::Now();
}

void CannonBattery::Init(Ship* owner, int count, eCargo shot, bool doubleShot) {
  ship = owner;
  // The kind indexes the charge and template tables, so anything but the four kinds of shot
  // becomes round shot.
  ammoType = IsShot(int(shot)) ? shot : eCargo::ball;
  doubleAmmo = doubleShot;

  const std::vector<Cannon*> guns = object->GetAllInChildren<Cannon>();
  cannon.assign(guns.begin(), guns.end());
  const int total = int(guns.size());
  const float damageMul = DamageMultiplier(*ship, dir);
  for (int i = 0; i < total; ++i) {
    Cannon& gun = *guns[size_t(i)];
    // Up to 10 guns all get the full flash, from 11 to 19 every second one gets the cheap one, and
    // from 20 on they all do.
    gun.lowResShoot = total >= 20 || (total > 10 && i % 2 == 1);
    gun.SetShip(ship);
    gun.SetDamgeMul(damageMul);
    gun.UpdateMesh();
    // Guns beyond the count stay in the list as lost ones, so a later repair can mount them.
    if (count >= 0 && i >= count) gun.DestroyNow();
  }
  SpreadSalvo();
  FallBackToPlentifulShot();
  object->Send("MergeMeshNow");
  Load();
}

/// Converges the guns, and times them so that the salvo runs from the bow to the stern.
void CannonBattery::SpreadSalvo() {
  // Both ends start at 0, so the span always takes in the battery's own origin. Guns at -4, 0 and
  // 4 give a size of 9 and a center of 0.
  float low = 0;
  float high = 0;
  for (const Cannon* gun : cannon) {
    low = std::min(low, gun->object->LocalPosition().x);
    high = std::max(high, gun->object->LocalPosition().x);
  }
  size = high - low + 1;
  center = (high + low) / 2;
  for (Cannon* gun : cannon) {
    const float x = gun->object->LocalPosition().x;
    const float fromBow = dir == batteryDirection::left ? high - x : x - low;
    gun->addAngle = (x - center) * kConvergence;
    // The gun at x = 4 in that starboard battery fires 8 / 9, or about 0.9 seconds, after the
    // order, plus the random part. The clamp keeps a short battery's ripple quick, while one
    // longer than 15 m takes more time.
    gun->SetDelay(Random::Range(0.0f, 0.22f) + fromBow / Clamp(size, 9, 15));
  }
}

// Keeps the chosen kind if the hold has a round of it for each gun; otherwise takes the first kind
// by eCargo that has. If none does, the choice stands.
void CannonBattery::FallBackToPlentifulShot() {
  const auto fillsEveryGun = [&](eCargo shot) { return ship->GetAmmo(shot) >= int(cannon.size()); };
  for (int kind = 0; kind < kShotKinds && !fillsEveryGun(ammoType); ++kind) {
    if (fillsEveryGun(eCargo(kind))) ammoType = eCargo(kind);
  }
}

// Changes the side and the guns' local places, which SpreadSalvo works from, so it has to come
// before Init.
void CannonBattery::FlipX() {
  dir = batteryDirection::left;
  object->SetLocalPosition(object->LocalPosition() * Vec3(-1, 1, 1));
  object->Rotate(0, 180, 0);
  // Turning the battery round has swapped bow and stern; mirroring each gun within it puts that right.
  for (Cannon* gun : object->GetAllInChildren<Cannon>()) {
    Object& mount = *gun->object;
    mount.SetLocalPosition(mount.LocalPosition() * Vec3(-1, 1, 1));
    mount.SetLocalEuler(mount.LocalEuler() * Vec3(1, -1, -1));
  }
}

void CannonBattery::Update() {
  if (!ship) return;
  if (delay > 0 && cannonsCount > 0) {
    // The reload stands still while no gun is loaded. With a maxDelay of 10 and a crew speed of 1,
    // a single load takes 10 seconds and a double one about 14.3.
    delay -= (IsDouble() ? kDoubleShotReloadRate : 1) * Time::Delta() * ship->CrewLoadCannonSpeed();
  }
  if (Time::Now() < time) return;
  time = Time::Now() + kModeLookSeconds;
  if (ship->mode == batteryMode) return;
  batteryMode = ship->mode;
  for (Cannon* gun : cannon) {
    if (gun) gun->UpdateMesh();
  }
  Redraw();
}

// Ammunition.

std::array<Object*, 4> CannonBattery::GetAmmoPrefabs() {
  return {Templates::Load("Ball"), Templates::Load("Ball_Chain"), Templates::Load("Ball_Crew"),
          Templates::Load("Ball_Expl")};
}

// Expects empty barrels: a gun that is still loaded would be charged to the hold a second time.
void CannonBattery::Load() {
  if (Player::IsInBaseOrTown()) return;
  delay = maxDelay;
  cannonsCount = 0;
  Object* shot = GetAmmoPrefabs()[size_t(ammoType)];
  for (Cannon* gun : cannon) {
    // The hold is asked again for each gun, since the one before has just drawn from it. Five
    // balls with a double load fill two guns and leave one ball.
    if (!IsMounted(gun) || ship->GetAmmo(ammoType) < ShotPerGun()) continue;
    gun->LoadAmmo(shot);
    ship->AddAmmo(ammoType, -ShotPerGun());
    ++cannonsCount;
  }
  noAmmo = cannonsCount == 0;
}

void CannonBattery::Unload() {
  for (Cannon* gun : cannon) {
    if (gun) UnloadGun(*gun);
  }
}

void CannonBattery::UnloadGun(Cannon& gun) {
  // Only a mounted gun with a shot pays back, so unloading twice adds nothing to the hold.
  if (!IsLoaded(&gun)) return;
  gun.Unload();
  // Even into a hold that has been filled since the shot left it.
  CargoHold& hold = *ship->manifest->hold;
  hold.SetHold(ammoType, hold.GetHold(ammoType) + ShotPerGun());
}

void CannonBattery::ChangeAmmo(eCargo shot, bool doubleShot) {
  // Comes before the new kind is set, because the refund goes by the old kind and the old number
  // of shots per gun.
  Unload();
  ammoType = shot;
  doubleAmmo = doubleShot;
  ship->manifest->SetBatteryAmmo(dir, ammoType, doubleAmmo);
  Load();
}

void CannonBattery::SetAmmo(eCargo shot) {
  if (shot != ammoType && IsShot(int(shot))) ChangeAmmo(shot, doubleAmmo);
}

void CannonBattery::SetDouble(bool on) {
  if (on != doubleAmmo && ammoType == eCargo::ball) ChangeAmmo(ammoType, on);
}

// Tries the other three kinds in a circle, so from kind 3 it goes to 0, 1 and 2. If the hold has
// more than one round of none of them, the current kind is loaded afresh.
void CannonBattery::NextAmmo() {
  for (int step = 1; step < kShotKinds; ++step) {
    const auto next = eCargo((int(ammoType) + step) % kShotKinds);
    if (ship->GetAmmo(next) > 1) return ChangeAmmo(next, doubleAmmo);
  }
  ChangeAmmo(ammoType, doubleAmmo);
}

// Firing.

float CannonBattery::GetRange() const { return ChargeOf(*this).range; }

float CannonBattery::Elevation() const {
  return IsChaser(dir) ? ChargeOf(*this).chaserElevation : ChargeOf(*this).broadsideElevation;
}

std::vector<int> CannonBattery::Fire() {
  std::vector<int> fired;
  if (!Ready()) return fired;
  for (size_t i = 0; i < cannon.size(); ++i) {
    if (!IsLoaded(cannon[i])) continue;
    // Elevation, doubling and party are handed over now, so a change of ammunition during the
    // gun's delay does not alter this salvo.
    StartTask(cannon[i]->Fire(Elevation(), IsDouble(), ship->party, 0));
    fired.push_back(int(i));
  }
  Load();
  if (!fired.empty()) StartTask(CreateFireSmokes());
  return fired;
}

void CannonBattery::NetFire(const std::vector<int>& firedCannons, int ammoT, bool doubleA, bool onlyRemoveAmmo,
                            int fireAtTargetId, eParty fireAtTargetParty, float fireAtTargetRelAngle) {
  if (!IsShot(ammoT)) return;
  delay = 0;
  const float shootOffset = AimCorrection(fireAtTargetId, fireAtTargetParty, fireAtTargetRelAngle);
  // Pays back what this copy had loaded, by its old kind. The guns that fired then draw their shot
  // from the hold below, which keeps the count right whatever was in the barrels.
  Unload();
  ammoType = eCargo(ammoT);
  doubleAmmo = doubleA;

  Object* shot = GetAmmoPrefabs()[size_t(ammoType)];
  bool smokes = false;
  for (int index : firedCannons) {
    Cannon* gun = index >= 0 && index < int(cannon.size()) ? cannon[size_t(index)].get() : nullptr;
    if (!gun) continue;
    gun->Unload();
    ship->AddAmmo(ammoType, -ShotPerGun());
    // The hold is brought up to date, but nothing is seen to fire.
    if (onlyRemoveAmmo) continue;
    gun->LoadAmmo(shot);
    StartTask(gun->Fire(Elevation(), IsDouble(), ship->party, shootOffset));
    smokes = true;
  }
  if (smokes) StartTask(CreateFireSmokes());
}

/// Copies lag behind their owners. This is the yaw that sends the salvo where its owner saw it go.
float CannonBattery::AimCorrection(int targetId, eParty targetParty, float sentAngle) const {
  const Ship* target = targetId >= 0 ? ShipsManager::FindMultiplayerShip(targetParty, targetId) : nullptr;
  if (!target) return 0;
  const float angle = AngleBetween(ship->object->Forward(), target->object->Position() - ship->object->Position());
  // If the owner sent 80 degrees and the target now lies at 86 here, the salvo turns by 6. At 130
  // the gap of 50 is over the limit, and the guns fire without correction.
  const float offset = std::abs(angle - sentAngle) > kLargestAimCorrection ? 0 : angle - sentAngle;
  DevConsole::Log(fmt::format("Fire colTarget recvRelAngle={} relAngleCurr={} offset={}", sentAngle, angle, offset));
  return offset;
}

Task CannonBattery::CreateFireSmokes() {
  // A size of 30 gives 3.5, cut to 3 clouds, at 10 m before the middle, on it and 10 m past it.
  // Each place is worked out after its wait, so the smoke keeps up with a moving ship.
  const int clouds = TruncateToInt(size / kMetresPerSmoke + 1);
  for (int i = 0; i < clouds; ++i) {
    co_await Seconds(kSmokeGapSeconds);
    const float along = center - size / 2 + size * (float(i) + 0.5f) / float(clouds);
    const Vec3 place = object->Position() + object->Forward() * kSmokeOutboard + object->Right() * along;
    Effects::Show(Templates::Load("Shoot_BigSmoke"), WithY(place, kSmokeHeight), kSmokeSeconds, Euler(-90, 0, 0));
  }
}

// Losses and repairs.

int CannonBattery::Hit(int idx) {
  const int total = int(cannon.size());
  if (total == 0) return -1;
  if (idx < 0) {
    idx = Random::Range(0, total);
    // A random pick that falls on a lost gun tries the one before it, once. If that is lost too,
    // the hit takes nothing and -1 is returned.
    if (idx > 0 && !IsMounted(cannon[size_t(idx)])) --idx;
  }
  if (idx >= total || !IsMounted(cannon[size_t(idx)])) return -1;
  // Unlike in RemoveOneCannon, the shot in the barrel is not paid back to the hold.
  cannon[size_t(idx)]->DestroyFly();
  OnGunsChanged();
  return idx;
}

void CannonBattery::RemoveOneCannon() {
  const auto gun = std::find_if(cannon.begin(), cannon.end(), IsMounted);
  if (gun == cannon.end()) return;
  // Has to come before the gun is dismounted, since UnloadGun passes over a gun that no longer
  // exists and the shot would not be returned.
  UnloadGun(**gun);
  (*gun)->DestroyNow();
  OnGunsChanged();
}

bool CannonBattery::HealCannon() {
  const auto gun = std::find_if(cannon.begin(), cannon.end(), IsLost);
  if (gun == cannon.end()) return false;
  (*gun)->MountCannon();
  OnGunsChanged();
  return true;
}

void CannonBattery::RemoveAllCannons() {
  for (Cannon* gun : cannon) {
    if (!gun) continue;
    UnloadGun(*gun);
    gun->DestroyNow();
  }
  OnGunsChanged();
}

void CannonBattery::HealAllCannons() {
  for (Cannon* gun : cannon) {
    if (IsLost(gun)) gun->MountCannon();
  }
  OnGunsChanged();
}

bool CannonBattery::HasDamagedCannons() const { return std::any_of(cannon.begin(), cannon.end(), IsLost); }

int CannonBattery::GetExistingCannons() const { return int(std::count_if(cannon.begin(), cannon.end(), IsMounted)); }

void CannonBattery::OnGunsChanged() {
  // Counted afresh, because a loss may have taken a loaded gun or an empty one.
  cannonsCount = int(std::count_if(cannon.begin(), cannon.end(), IsLoaded));
  // With no loaded gun left the reload would never end, and so nothing would ever load the empty ones.
  if (cannonsCount == 0 && !ship->IsMultiplayerClient()) Load();
  Redraw();
}

void CannonBattery::Redraw() {
  // The guns are drawn as one mesh, so a lost gun or an opened port shows only once they are
  // merged again.
  object->Send("MergeMeshNow");
  ship->UpdateCustomColorsBattery(this);
}
