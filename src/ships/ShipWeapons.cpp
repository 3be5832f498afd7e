// A ship's guns, mortar, barrels and rum.
#include "engine/physics/Physics.h"
#include "frame/dev/DevConsole.h"
#include "sea/MatchQueries.h"
#include "sea/camera/CameraMovement.h"
#include "sea/command/ShipControl.h"
#include "sea/weapons/BarrelTrap.h"
#include "sea/weapons/Cannon.h"
#include "sea/weapons/CannonBattery.h"
#include "sea/weapons/Mortar.h"
#include "ships/Ship.h"
#include "ships/ShipRules.h"
#include "ships/Ship_Collision.h"
#include "state/Player.h"
#include "state/factions/Party.h"
#include "state/fleet/Manifest.h"
#include "ui/sound/eSoundFX.h"

namespace {

constexpr float kBroadsideRadius = 2;  // metres
constexpr float kMortarStep = 45;      // degrees
constexpr float kBarrelSeconds = 600;

constexpr float kReloadUpgradeRate = 1.2f;
constexpr float kCannonierRate = 1.1f;
constexpr float kRatePerRank = 0.05f;
constexpr float kAllHandsAtGunsRate = 1.2f;
constexpr float kSailModeRate = 0.7f;

/// Fires, and notes the salvo for the event string.
void FireSalvo(Ship& ship, batteryDirection side) {
  CannonBattery& guns = *ship.GetBattery(side);
  ship.netFire = true;
  ship.netFireDir = int(side);
  ship.netAmmo = int(guns.ammoType);
  ship.netDouble = guns.IsDouble();
  ship.netFireCannons = guns.Fire();
}

/// Notes whom the salvo points at, so that her copies can aim at the same ship.
void ReportSalvo(Ship& ship, batteryDirection side) {
  const Ship* target = nullptr;
  for (float lane : {0.0f, 1.0f, -1.0f}) {
    if (!target) target = ship.CastFire(side, lane);
  }
  ship.netFireAtTargetId = target ? target->manifest->multiplayerID : -1;
  ship.netFireAtTargetParty = target ? target->TrueParty() : eParty::num;
  ship.netFireAtTargetRelAngle =
      target ? AngleBetween(ship.object->Forward(), target->object->Position() - ship.object->Position()) : 0;
  MultiplayerGame::instance->OnShipShoot(&ship, ship.GetFireDir(side), false);
}

// Outside a match nothing is forbidden.
bool MatchForbidsMortars() {
  return MultiplayerGame::instance && (!MultiplayerGame::instance->gameConfig.useMortars || AreMortarsOutOfPlay());
}

void TrainMortar(Ship& ship) {
  Object& mortar = *ship.mortar->object;
  mortar.SetLocalEuler(WithY(mortar.LocalEuler(), ship.mortarAngle));
}

int ThrowAngle(const Ship& ship) { return Ship::throwBarrelDirections[size_t(ship.GetThrowBarrelDir())]; }

// The party is set on the class and not on the one barrel, so every throw overwrites it, and it is
// in place before the clone exists.
BarrelTrap& ThrowOverboard(Ship& ship, const Object& prefab) {
  BarrelTrap::fireParty = ship.party;
  auto& barrel =
      prefab.Clone(ship.GetCurrentThrowBarelPosition(), ship.GetCurrentThrowBarelRotation())->Require<BarrelTrap>();
  barrel.InitThrower(&ship);
  return barrel;
}

void ReportThrow(Ship& ship, BarrelTrap& barrel, bool extra) {
  // Every device numbers its own, so the party makes the difference.
  const int id = int(ship.party) + int(eParty::num) * Player::nextMultiplayerID++;
  barrel.InitMultiplayer(false, id);
  // Takes out this device's horizontal world offset, which means nothing to the others; the height
  // is sent as it is.
  const Vec3 wirePos = barrel.object->Position() - WithY(CameraMovement::worldOffset, 0);
  MultiplayerGame::instance->OnThrowBarrel(&ship, wirePos, barrel.object->Rotation(), id, extra, barrel.oil);
}

}  // namespace

bool Ship::CanFire(batteryDirection side) const { return GetBattery(side) && GetBattery(side)->Ready(); }

Vec3 Ship::GetFireDir(batteryDirection side) const {
  switch (side) {
    case batteryDirection::right: return object->Right();
    case batteryDirection::left: return -object->Right();
    case batteryDirection::front: return object->Forward();
    default: return -object->Forward();
  }
}

// Sweeps a sphere out from the given side and returns the first thing struck if that is another
// ship. Something else in the way gives null, even with a ship behind it. An offset of 1 or -1
// shifts the line by 0.3 of her length, or of her width for bow and stern guns.
Ship* Ship::CastFire(batteryDirection side, float offset, float endOnRadius) const {
  const CannonBattery* guns = GetBattery(side);
  if (!guns) return nullptr;
  const bool broadside = side == batteryDirection::right || side == batteryDirection::left;
  const float radius = broadside ? kBroadsideRadius : endOnRadius;
  const Vec3 direction = GetFireDir(side);
  // The start lies far enough out for the sphere to clear her own side: at a width of 10 its
  // centre is 8 metres from the middle and its near edge 6.
  const Vec3 outboard = direction * (radius + 0.6f * (broadside ? sizeV.x : sizeV.z));
  const Vec3 along = broadside ? object->Forward() * sizeV.z : object->Right() * sizeV.x;
  const Ray line{object->Position() + outboard + along * 0.3f * offset, direction};

  const auto hit = Physics::SphereCast(line, radius, guns->GetRange(), castFireLayerMask);
  Ship* struck = hit ? Ship_Collision::ShipOf(*hit->collider) : nullptr;
  return struck == this ? nullptr : struck;
}

void Ship::Fire(batteryDirection side) {
  if (!CanFire(side)) return;
  FireSalvo(*this, side);
  if (MultiplayerGame::instance) {
    ReportSalvo(*this, side);
    DevConsole::Log(netFireAtTargetId < 0 ? "Fire colTarget - none"
                                          : "Fire colTarget - relAngle=" + Str::FromFloat(netFireAtTargetRelAngle));
  }
  ShipRules::Call(*this, eSoundFX::fire);
}

// Like Fire, but without a call from the deck, and in about half the cases the battery then goes
// on to its next ammunition.
void Ship::FireAndChange(batteryDirection side) {
  if (!CanFire(side)) return;
  FireSalvo(*this, side);
  if (MultiplayerGame::instance) ReportSalvo(*this, side);
  if (Random::Range(0, 100) < 50) GetBattery(side)->NextAmmo();
}

CannonBattery* Ship::GetActiveBattery(batteryDirection side) const {
  return GetGunsCount(side) > 0 ? GetBattery(side) : nullptr;
}

float Ship::CrewLoadCannonSpeed() const {
  if (!manifest) return 1;
  float rate = manifest->upgrade.Has(eUpgrade::reload) ? kReloadUpgradeRate : 1;
  if (Party::IsPlayer(party)) {
    if (Player::upgrade.Has(eSkill::cannonier1)) rate *= kCannonierRate;
  } else if (rank > 0) {
    rate *= 1 + kRatePerRank * float(rank);
  }
  if (mode == eShipMode::guns && sailState == eSailState::none) rate *= kAllHandsAtGunsRate;
  if (mode == eShipMode::sail) rate *= kSailModeRate;
  return rate * CrewCondition();
}

void Ship::SetAmmo(batteryDirection side, eCargo ammo) {
  CannonBattery* guns = GetBattery(side);
  if (!guns) return;
  // Has to come before the change, since afterwards the two would be equal.
  if (ammo != guns->ammoType) ShipRules::Call(*this, eSoundFX::set_ammo);
  guns->SetAmmo(ammo);
}

void Ship::SetDouble(batteryDirection side, bool on) {
  if (CannonBattery* guns = GetBattery(side)) guns->SetDouble(on);
}

// A negative number stands for a double load of the cargo numbered 0. If she carries none of the
// shot, the batteries keep what they have.
void Ship::SetAmmoAll(int ammo) {
  const auto shot = eCargo(std::max(ammo, 0));
  if (GetAmmo(shot) < 1) return;
  for (CannonBattery* guns : battery) {
    if (!guns) continue;
    guns->SetAmmo(shot);
    guns->SetDouble(ammo < 0);
  }
}

void Ship::UnloadAllAmmo() {
  for (CannonBattery* guns : battery) {
    if (guns) guns->Unload();
  }
}

bool Ship::AddCargoPickup(eCargo cargo, int amount) {
  // Getting the full amount back means that nothing was taken aboard. A part that fits still
  // counts as picked up.
  if (manifest->hold->AddToMission(cargo, amount) == amount) return false;
  if (cargo == eCargo::ball || cargo == eCargo::chainball || cargo == eCargo::crewball) {
    UpdateBatteryAmmoAfterAddAmmo(cargo);
  } else if (IsControlled()) {
    ShipControl::instance->UpdateAmmoText();
  }
  return true;
}

// Gives the new shot, singly loaded, to the batteries that have run out, and leaves the others
// with their choice.
void Ship::UpdateBatteryAmmoAfterAddAmmo(eCargo ammoType) {
  const auto refill = [&](batteryDirection side) {
    if (!GetBattery(side) || !GetBattery(side)->NoAmmo()) return;
    SetAmmo(side, ammoType);
    SetDouble(side, false);
    // A battery loads by itself only on a change, and this may be the shot that it has run out of.
    if (GetBattery(side)->NoAmmo()) GetBattery(side)->Load();
  };
  // The battery that the player is using has first call on the shot.
  const int selected = IsControlled() ? int(ShipControl::GetBatteryDir()) : -1;
  if (selected >= 0) refill(batteryDirection(selected));
  for (batteryDirection side : kBatteryDirections) {
    if (int(side) != selected) refill(side);
  }
  if (IsControlled()) ShipControl::UpdateUI();
}

int Ship::GetGunsCount(batteryDirection side) const {
  return GetBattery(side) ? GetBattery(side)->GetExistingCannons() : 0;
}

int Ship::GetGunsTotalCount() const {
  int total = 0;
  for (batteryDirection side : kBatteryDirections) total += GetGunsCount(side);
  return total;
}

// Two decimal digits for each side: 12 right, 11 left, 4 front and 2 back make 2041112. A side
// with 100 guns or more would spill into the next.
int Ship::GetPackedGunsCount() const {
  using enum batteryDirection;
  return GetGunsCount(right) + 100 * GetGunsCount(left) + 10000 * GetGunsCount(front) + 1000000 * GetGunsCount(back);
}

int Ship::CountCannonsInWalls() const {
  int count = 0;
  for (const CannonBattery* guns : battery) {
    if (!guns) continue;
    for (const Cannon* gun : guns->cannon) count += gun && gun->inWall;
  }
  return count;
}

void Ship::RecordGuns(batteryDirection side) {
  // Before her first frame she has no batteries to count, and her papers are right as they are.
  if (GetBattery(side)) manifest->SetGuns(side, GetGunsCount(side));
}

void Ship::RecordGuns() {
  for (batteryDirection side : kBatteryDirections) RecordGuns(side);
}

// Turns the new mortar to the stored angle, which MoveMortar may have changed while none was
// mounted.
void Ship::RegisterMortar(Mortar* mounted) {
  mortar = mounted;
  TrainMortar(*this);
}

bool Ship::MoveMortar() {
  // Steps round in eighths of a circle and wraps from 0 to 315.
  mortarAngle = Repeat(mortarAngle - kMortarStep, 360);
  if (!mortar) return false;
  TrainMortar(*this);
  if (MultiplayerGame::instance) MultiplayerGame::instance->OnMoveMortar(this, mortarAngle);
  return true;
}

// False means that she cannot use a mortar at all: forbidden, not mounted or out of shells. If the
// mortar merely does not fire now, the answer is still true, and no shell is spent.
bool Ship::FireMortar() {
  if (MatchForbidsMortars() || !mortar || GetAmmo(eCargo::explball) <= 0) return false;
  if (!mortar->Fire()) return true;
  AddAmmo(eCargo::explball, -1);
  netFireMortar = true;
  if (MultiplayerGame::instance) {
    MultiplayerGame::instance->OnShipShoot(this, object->Rotation() * Euler(0, mortarAngle, 0) * kForward, true);
  }
  ShipRules::Call(*this, eSoundFX::fire);
  return true;
}

int Ship::GetThrowBarrelDir() const { return manifest->throwBarrelDir; }

void Ship::SetThrowBarrelDir(int index) {
  manifest->throwBarrelDir = Clamp(index, 0, int(throwBarrelDirections.size()) - 1);
}

Vec3 Ship::GetCurrentThrowBarelPosition() const {
  if (!barrelPos) return object->Position();
  const Vec3 marker = barrelPos->LocalPosition();
  // Barrels leave at the throw angle plus 180 degrees. At an angle of 90 that is her left, so a
  // marker at x = 3 is mirrored to -3; at 0 it stays where it is.
  const bool onFarSide = float(ThrowAngle(*this)) * marker.x > 0;
  return barrelPos->Parent()->ToWorld(onFarSide ? WithX(marker, -marker.x) : marker);
}

Quat Ship::GetCurrentThrowBarelRotation() const {
  return object->Rotation() * Euler(0, float(ThrowAngle(*this)) + 180, 0);
}

void Ship::ThrowBarrel() {
  if (BarrelsCount() <= 0) return;
  AddAmmo(eCargo::barrelTrap, -1);
  const bool extra = Party::IsPlayer(party) && Player::upgrade.Has(eSkill::barrel2);
  BarrelTrap& barrel = ThrowOverboard(*this, extra ? *BarrelTrap::PrefabExtra() : *BarrelTrap::Prefab());
  if (MultiplayerGame::instance) {
    MultiplayerGame::instance->AddThrowBarrel(extra);
    ReportThrow(*this, barrel, extra);
  } else {
    // Outside a match the barrel is cleared away after ten minutes.
    barrel.object->Destroy(kBarrelSeconds);
  }
  ShipRules::Call(*this, eSoundFX::powder_barrel_out);
}

void Ship::ThrowOil() {
  if (GetCargoCount(eCargo::oil) <= 0) return;
  AddAmmo(eCargo::oil, -1);
  BarrelTrap& barrel = ThrowOverboard(*this, *BarrelTrap::PrefabOil());
  if (MultiplayerGame::instance) {
    MultiplayerGame::instance->AddThrowOil();
    ReportThrow(*this, barrel, false);
  }
  ShipRules::Call(*this, eSoundFX::oil_out);
}

// Does nothing while rum is already at work, so no second one is wasted. SailForce reads usesRum.
void Ship::UseRum() {
  if (usesRum || GetCargoCount(eCargo::rum) <= 0) return;
  AddAmmo(eCargo::rum, -1);
  usesRum = true;
  if (MultiplayerGame::instance) MultiplayerGame::instance->OnUsesRum(this);
  ShipRules::Call(*this, eSoundFX::rum_drinked);
}
