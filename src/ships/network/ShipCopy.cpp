// In a match each ship has one owner: her player's device, or the host for a computer ship. Everywhere else she is a
// copy, which follows the owner's reports and tells him of the damage that the player here does to her.
#include "match/MultiplayerGame.h"
#include "sea/camera/CameraMovement.h"
#include "sea/command/ShipControl.h"
#include "sea/weapons/BarrelTrap.h"
#include "sea/weapons/CannonBattery.h"
#include "ships/Ship.h"
#include "ships/ShipRules.h"
#include "ships/ShipsManager.h"
#include "ships/sails/Sail.h"
#include "state/factions/Party.h"
#include "state/fleet/Manifest.h"
#include "state/fleet/ShipData.h"
#include "world/openworld/OpenWorldGenerator.h"

using ShipRules::Loss;

namespace {

// A copy closes these shares of the gap to her reported place and heading in a second.
constexpr float kPositionGain = 2;
constexpr float kHeadingGain = 3;
// Limits the pull along x and z, so a copy far behind catches up at no more than 180 metres a
// second on each axis.
constexpr float kLargestGap = 90;  // metres

constexpr float kRespawnSearchRadius = 400;
constexpr float kRespawnClearance = 40;

// Changes only the heading; pitch and roll stay as they are.
void PlaceAt(Ship& ship, Vec3 position, float heading) {
  ship.object->SetPosition(position);
  ship.object->SetEulerAngles(WithY(ship.object->EulerAngles(), heading));
}

// The side comes from another device, so one out of range yields null instead of an index past the
// end. Callers must test for null.
CannonBattery* BatteryNamedByPeer(const Ship& ship, int side) {
  return side >= 0 && side < int(ship.battery.size()) ? ship.GetBattery(batteryDirection(side)) : nullptr;
}

// Never goes below zero and never adds: 5 lowered by 8 gives 0, and a negative loss changes
// nothing.
void Lower(int& value, int by) { value -= Clamp(by, 0, std::max(value, 0)); }

void RemountStartingGuns(Ship& ship) {
  for (batteryDirection side : kBatteryDirections) {
    // With 6 guns at the start and 4 now, two are healed. A side with nothing missing gives zero
    // or less and skips the loop.
    const int missing = ship.netStartingGunsCount[size_t(side)] - ship.GetGunsCount(side);
    for (int i = 0; i < missing; ++i) ship.GetBattery(side)->HealCannon();
  }
  ship.RecordGuns();
}

void LoadRoundShot(Ship& ship) {
  for (CannonBattery* guns : ship.battery) {
    if (!guns) continue;
    guns->SetAmmo(eCargo::ball);
    guns->SetDouble(false);
  }
  ShipControl::UpdateUI();
}

}  // namespace

// The manifest must be set before this call, because the network id is copied from it.
void Ship::InitMultiplayer(bool client, bool ai) {
  isMultiplayer = true;
  isClient = client;
  isAiMultiplayer = ai;
  // Reports may name her before her first frame.
  multiplayerID = manifest->multiplayerID;
}

bool Ship::IsMultiplayerClient() const {
  if (!isMultiplayer || !MultiplayerGame::instance) return false;
  // A computer ship's answer follows isServer at each call, so it changes when the host does. A
  // player's ship keeps what InitMultiplayer was given.
  return isAiMultiplayer ? !MultiplayerGame::instance->isServer : isClient;
}

bool Ship::IsMultiplayerClientPaused() const {
  if (!IsMultiplayerClient()) return false;
  const MultiplayerGame& match = *MultiplayerGame::instance;
  // The host answers for a computer ship; for any other ship it is the player of her true party.
  const MultiplayerPlayer* owner = isAiMultiplayer ? match.GetServerPlayer() : match.FindPlayerByParty(TrueParty());
  return owner && owner->isPaused;
}

void Ship::OnMultiplayerHostMigrated() {
  // On the new host the computer ships stop being copies, so they no longer take their state from
  // reports.
  if (!IsMultiplayerClient()) updateFromNet = false;
}

// Brings a copy towards the last report. She jumps there if her owner is paused or a respawn has
// just been reported; otherwise she closes part of the gap, so that late reports do not make her
// jerk. With 10 metres to go and a frame of 0.02 seconds she moves 0.4 metres.
void Ship::FollowOwner() {
  prevTimeStampFromNetProcessedTime = prevTimeStampFromNet;
  // Positions travel without the local world offset, which can differ between devices; each
  // receiver adds its own.
  const Vec3 reported = posFromNet + CameraMovement::worldOffset;
  const float dt = Time::Delta();
  float turn = 0;

  if (const bool ownerPaused = IsMultiplayerClientPaused(); ownerPaused || posFromNetDelayed) {
    // A jump for a respawn alone leaves the paused state as it was; only the ordinary path below
    // clears it.
    isMultiplayerPaused = isMultiplayerPaused || ownerPaused;
    posFromNetDelayed = false;
    PlaceAt(*this, reported, angleFromNet);
  } else {
    isMultiplayerPaused = false;
    // Takes the short way round: from 350 to 10 degrees is a turn of 20, not -340.
    turn = NormalizeAngle180(angleFromNet - object->EulerAngles().y);
    if (turn > 0) SternRight();
    if (turn < 0) SternLeft();
    const Vec3 gap = reported - object->Position();
    const Vec3 pull{Clamp(gap.x, -kLargestGap, kLargestGap), gap.y, Clamp(gap.z, -kLargestGap, kLargestGap)};
    object->Move(pull * kPositionGain * dt);
  }
  if (isMultiplayerPaused) return;
  stern = Lerp(stern, 0, dt);
  object->Rotate(0, turn * kHeadingGain * dt, 0);
}

// Damage that another player reports to her owner.

void Ship::HitHullNetClient(eParty byParty, float damage, float damageLeft, bool fromColl) {
  if (!MultiplayerGame::instance) return;
  const int right = ProcessDamage(damage);
  const int left = ProcessDamage(damageLeft);
  if (right > 0) ShipRules::Take(*this, Loss::hullRight, right, byParty);
  if (left > 0) ShipRules::Take(*this, Loss::hullLeft, left, byParty);
  ShipRules::MarkChanged(*this, byParty);
  UpdateHullTexture();
  if (!fromColl) ShipRules::WarnUnderAttack(*this, std::max(right, left), byParty);
  if (!IsAlive()) ShipRules::Founder(*this, byParty, byParty);
}

void Ship::HitCrewNetClient(eParty byParty, float damageDirect, float damageReduceRight, float damageReduceLeft) {
  if (!MultiplayerGame::instance) return;
  // Direct damage counts in full, and each side's share is scaled by the crew's exposure there.
  // With 2 direct, 10 from the right and an exposure of 0.5, the crew feels 7.
  float felt = damageDirect;
  if (damageReduceRight > 0) felt += ShipRules::CrewExposure(*this, true) * damageReduceRight;
  if (damageReduceLeft > 0) felt += ShipRules::CrewExposure(*this, false) * damageReduceLeft;
  const int points = ProcessDamage(felt);
  ShipRules::Take(*this, Loss::crew, points, byParty);
  ShipRules::WarnUnderAttack(*this, points, byParty);
  if (ShipRules::IsShorthanded(*this)) ShipRules::GiveUp(*this, byParty);
}

void Ship::HitSailNetClient(eParty byParty, float damage, float damageBack) {
  if (ShipData::GetSail(*manifest) <= 0) return;
  for (bool back : {false, true}) {
    // Front and back are scaled by their own fold and rounded into points separately, so one can
    // be spared while the other tears.
    const int points = ProcessDamage((back ? damageBack : damage) * GetSailFold(back));
    if (points <= 0) continue;
    ShipRules::Take(*this, back ? Loss::sailBack : Loss::sailFront, points, byParty);
    ShipRules::WarnUnderAttack(*this, points, byParty);
    ShipRules::TearSails(*this, back, float(points));
  }
  ShipRules::MarkChanged(*this, byParty);
  ShipRules::RetireIfDismasted(*this, byParty);
}

void Ship::HitBatteryCannonsClient(int side, int count) {
  const CannonBattery* guns = BatteryNamedByPeer(*this, side);
  if (!guns) return;
  // The count is a peer's claim, so it is capped by the number of cannons: 50 against a battery of
  // 6 gives 6 tries. Each gun struck is passed on by its index, so that the copies lose the same
  // one.
  for (int left = std::min(count, int(guns->cannon.size())); left > 0; --left) {
    const int index = HitBatteryCannons(batteryDirection(side));
    if (index >= 0 && MultiplayerGame::instance) MultiplayerGame::instance->OnHitBatteryCannons(this, side, index);
  }
}

// Applies losses already counted in points, so they bypass ProcessDamage and come straight off the
// manifest. A ship that is already dead only reacts to an order to sink.
void Ship::HitFromPausedClient(eParty fromParty, int damageCrew, int damageHull, int damageHullLeft, int damageSail,
                               int damageSailBack, bool sink) {
  if (!IsAlive()) {
    if (!sink) return;
    Log::Info("!IsAlive() -> Received sink");
    return Sink();
  }
  Lower(manifest->crew, damageCrew);
  Lower(manifest->hull, damageHull);
  Lower(manifest->hullLeft, damageHullLeft);
  Lower(manifest->sail, damageSail);
  Lower(manifest->sailBack, damageSailBack);
  // Here eParty::num means that no attacker is known, so no hit is credited.
  if (fromParty != eParty::num && MultiplayerGame::instance) MultiplayerGame::instance->OnShipHit(this, fromParty);
  UpdateHullTexture();
  if (sink) {
    Log::Info("Received sink");
    // Both sides must reach zero, so that the IsAlive test below leads to Sink.
    manifest->hull = 0;
    manifest->hullLeft = 0;
  }
  // Two players' losses can add up to a sinking that neither of them saw.
  if (!IsAlive()) return Sink();
  // Only her owner decides that she gives up; a copy waits to be told.
  if (!IsMultiplayerClient() && ShipRules::IsShorthanded(*this)) ShipRules::GiveUp(*this, fromParty);
}

// Battle royale.

void Ship::NetRespawnShip(eParty hitByParty) {
  ++netRespawnsCnt;
  RepairOnRespawn();
  if (IsControlled()) {
    ShipControl::instance->SetShipMode(eShipMode::sail);
    ShipControl::instance->SetSail(0);
    ShipControl::instance->SetSailBack(0);
  }
  const Vec3 start = netStartingPos + CameraMovement::worldOffset;
  const Vec3 freeWater = OpenWorldGenerator::GetFreeRandomPointAround(start, kRespawnSearchRadius, kRespawnClearance);
  // A zero vector means that no free water was found, and she returns to her exact starting place.
  PlaceAt(*this, freeWater == kZero ? start : freeWater, netStartingAngle);
  if (MultiplayerGame* match = MultiplayerGame::instance) {
    match->OnShipRespawn(this, object->Position() - CameraMovement::worldOffset, netStartingAngle);
    match->OnShipSunk(this, hitByParty, true);
  }
}

// Shared by the owner and the copies, so that both restore the same state without sending it. Hull
// and sails go back to the ship type's full values, crew and guns to those she started the match
// with.
void Ship::RepairOnRespawn() {
  manifest->hull = manifest->hullLeft = ShipData::GetHull(*manifest);
  UpdateHullTexture();
  manifest->sail = manifest->sailBack = std::max(ShipData::GetSail(*manifest), 1);
  sailDamage = {};
  for (Sail* sail : object->GetAllInChildren<Sail>()) sail->RepairSail(1);
  manifest->crew = netStartingCrew;
  RemountStartingGuns(*this);
  // Comes after the guns are remounted, and only for the ship the player steers.
  if (IsControlled()) LoadRoundShot(*this);
  usedSailCraft = usedCannonRepair = usedWoodCraft = 0;
  ShipRules::MarkChanged(*this, eParty::num);
}

// What her owner did.

void Ship::OnRemoteShipRespawn(Vec3 pos, float angle) {
  // A NaN or infinite value would spread through every later position, so the whole report is
  // dropped.
  if (!IsFinite(pos) || !std::isfinite(angle)) return;
  ++netRespawnsCnt;
  RepairOnRespawn();
  PlaceAt(*this, pos + CameraMovement::worldOffset, angle);
  // The stored report must move too, or FollowOwner would drag her back to where she sank. The
  // flag makes its next step a jump.
  angleFromNet = angle;
  posFromNet = pos;
  posFromNetDelayed = true;
}

void Ship::OnRemoteRemovedPlayerShip() {
  manifest->activeShip = false;
  HoistWhiteFlag();
}

void Ship::OnRemoteHitBatteryCannons(int side, int hitIdx) {
  CannonBattery* guns = BatteryNamedByPeer(*this, side);
  if (!guns) return;
  // Uses the owner's index instead of choosing a gun here, which keeps both batteries alike.
  guns->Hit(hitIdx);
  RecordGuns(batteryDirection(side));
}

void Ship::OnRemoteThrowBarrel(Vec3 posRelative, Quat rotation, int barrelMultiplayerID, bool extra, bool oil) {
  if (!IsFinite(posRelative) || !std::isfinite(glm::length(rotation))) return;
  // An extra barrel is paid for from the ordinary barrel traps; only oil has its own stock.
  AddAmmo(oil ? eCargo::oil : eCargo::barrelTrap, -1);
  const Object* prefab = oil ? BarrelTrap::PrefabOil() : extra ? BarrelTrap::PrefabExtra() : BarrelTrap::Prefab();
  BarrelTrap::fireParty = party;
  // The offset's height is left out, so the barrel keeps the height it was sent with.
  auto& barrel = prefab->Clone(posRelative + WithY(CameraMovement::worldOffset, 0), glm::normalize(rotation))
                     ->Require<BarrelTrap>();
  barrel.InitThrower(this);
  barrel.InitMultiplayer(true, barrelMultiplayerID);
}

void Ship::OnRemoteUsesRum() {
  // A repeated report must not cost a second rum.
  if (usesRum) return;
  AddAmmo(eCargo::rum, -1);
  usesRum = true;
}

void Ship::OnRemoteMoveMortar(float angle) {
  if (std::isfinite(angle)) mortarAngle = angle;
}

void Ship::OnRemoteDestroy() {
  // Taken off the manager's list first, so that the list does not keep a ship that is being
  // removed.
  ShipsManager::Remove(this);
  Remove();
}
