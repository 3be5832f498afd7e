/*
 * Fits a ship out in two stages and keeps her papers and batteries in step afterwards. OnCreated
 * finds the parts of her model and builds the port half of the hull. StartYielded then registers
 * her and builds her batteries, and waits two frames before it reads what depends on her sails.
 * AddManifest must have run by then, since StartYielded reads the papers from its first lines.
 * OnDestroyed takes her off the list of ships again.
 */
#include "ships/Ship.h"

#include "engine/physics/Body.h"
#include "engine/render/Renderer.h"
#include "frame/components/SceneHelpers.h"
#include "match/MultiplayerGame.h"
#include "sea/MatchQueries.h"
#include "sea/camera/CameraMovement.h"
#include "sea/command/ShipControl.h"
#include "sea/hud/SteerWheel.h"
#include "ships/ShipsManager.h"
#include "ships/ai/ShipAI.h"
#include "ships/sails/SailSymbolsData.h"
#include "state/Player.h"
#include "state/fleet/Manifest.h"
#include "state/fleet/ShipData.h"
#include "world/weather/Weather.h"

COMPONENT(Ship,
          FIELDS(hull, hullForDestruction, hullExtra, hullExtra2, barrelPos, sinkingFX, screams, clampSpeed, pitchMul));

namespace {

constexpr Vec3 kSizeWithoutHull{5, 3, 5};
constexpr float kStormPitchMul = 0.2f;
/// The template has no port battery.
constexpr size_t kBuiltBatteries = 3;

void CheckHull(const Ship& ship) {
  if (ship.hull->LocalPosition().z != 0) Log::Error("Hull pos not 0: {}", ship.object->name);
  if (ship.hull->LocalScale() != kOne) Log::Error("Hull scale !=1 {}", ship.object->name);
}

/// Each side has a renderer of its own, so that each shows its own damage.
void MirrorHull(Ship& ship) {
  Object& starboard = *ship.hullForDestruction->object;
  // The mesh is one half, so only its width doubles: a half 3 wide, 4 high and 30 long gives {6,
  // 4, 30}.
  ship.sizeV = ship.hullForDestruction->LocalBounds().Size() * starboard.LocalScale() * Vec3(2, 1, 1);

  Object* port = starboard.Clone(starboard.Parent());
  // The copy hangs under the starboard half, so zero position, no rotation and an x scale of -1
  // mirror it about that half's own origin, and it inherits that half's scale.
  port->Attach(&starboard);
  port->SetLocalPosition(kZero);
  port->SetLocalRotation(kNoRotation);
  port->SetLocalScale({-1, 1, 1});
  ship.hullForDestructionLeft = port->Get<Renderer>();
}

// Needs `sizeV`, so it runs after MirrorHull. A model without a "Head" gets one by proportion: for
// {5, 3, 5} it is moved by {-1.5, 1.65, 0}. A steering wheel overrides either place.
void PlaceHead(Ship& ship) {
  ship.head = ship.hull->Find("Head");
  HideMarker(ship.head);
  if (!ship.head) {
    ship.head = Object::Create("Head", ship.hull);
    ship.head->Move({-0.3f * ship.sizeV.x, 0.55f * ship.sizeV.y, 0});
    Log::Info("Head not found: {}", ship.object->name);
  }
  if (auto* wheel = ship.hull->GetInChildren<SteerWheel>()) {
    const Vec3 behindWheel = 0.8f * kUp - 0.5f * ship.object->Forward() - 0.4f * ship.object->Right();
    ship.head->SetPosition(wheel->object->Position() + behindWheel);
  }
}

void AddShadow(Ship& ship) {
  const Object* shadowPrefab = Templates::Load("ShipShadow");
  if (!shadowPrefab || !ship.hullForDestruction) return;
  ship.shadow = shadowPrefab->Clone(ship.hull);
  // The shadow's y scale takes her length. A beam of 10 and a length of 40 give 16 by 36.
  ship.shadow->SetLocalScale({ship.sizeV.x * 1.2f + 4, ship.sizeV.z * 0.9f, 1});
}

// Turns lost condition into whole sails: 4 front sails at condition 0.75 give a damage of 1. It
// needs the final `sailsCount`, hence the wait before it is called.
void ShowOldSailDamage(Ship& ship) {
  ship.sailDamage[0] = (1 - ship.SailConditionFront()) * float(ship.sailsCount[0]);
  ship.sailDamage[1] = (1 - ship.SailConditionBack()) * float(ship.sailsCount[1]);
}

// Guns are counted from the batteries, so InitBatteries must come first. The position leaves out
// the floating origin, which may have shifted by the time she returns to it.
void RememberStart(Ship& ship) {
  ship.netStartingCrew = ship.manifest->crew;
  for (batteryDirection side : kBatteryDirections) ship.netStartingGunsCount[size_t(side)] = ship.GetGunsCount(side);
  ship.netStartingPos = ship.object->Position() - CameraMovement::worldOffset;
  ship.netStartingAngle = ship.object->LocalEuler().y;
}

}  // namespace

void Ship::OnCreated() {
  rb = &object->Require<Body>();
  aiShip = object->Get<ShipAI>();
  allPaintSailElements = SailSymbolsData::InitPaintSailsElements(this);
  CheckHull(*this);
  HideMarker(barrelPos);
  // Stands in for ships without a `hullForDestruction`; MirrorHull replaces it with the measured
  // size.
  sizeV = kSizeWithoutHull;
  if (hullForDestruction) MirrorHull(*this);
  PlaceHead(*this);
  topViewPoint = hull->Find("TOP_VIEW");
  timeOffset = Random::Range(0.0f, 360.0f);
  rb->freezeHeight = true;
  rb->freezeRotation = true;
  startPos = object->Position();
}

Task Ship::StartYielded() {
  // The flag is shared by all ships, so the start of any one of them ends the shelter for every
  // other.
  SetImmune(false);
  rank = Random::Range(ShipData::GetShipMinRank(*manifest), ShipData::GetShipMaxRank(*manifest) + 1);
  ShipsManager::Add(this);
  UpdateHullTexture();
  AddShadow(*this);
  InitBatteries();

  // By now her sails have counted themselves.
  co_await Frames(2);
  const ShipDataElement& row = ShipData::Get(manifest->typeID);
  steamSpeed = row.steamSpeed;
  deadAngle = row.GetDeadAngle(manifest.get());
  deadAngleCos = row.GetDeadAngleCos(manifest.get());
  // A ship without sails is done here: she has her batteries and dead angle, but no start record,
  // no change of pitch and no raised head.
  if (ShipData::GetSail(*manifest) < 1) co_return;

  ShowOldSailDamage(*this);
  RememberStart(*this);
  // A match scales her own value, so 0.1 becomes 0.07, while a storm replaces it outright. The
  // storm is not looked at in a match.
  if (MultiplayerGame::instance) {
    pitchMul *= multiplayerExtraPitchMul;
  } else if (Weather::storm) {
    pitchMul = kStormPitchMul;
  }
  if (head && hull->GetInChildren<SteerWheel>()) head->Move(kUp * row.addHeadHeight);
  if (IsMatchOfType(eMultiGameType::eMultiGameTypeBattleships)) {
    // Only the children are switched off; her own object stays active.
    for (Object* child : object->Children()) child->SetActive(false);
  }
}

void Ship::OnDestroyed() {
  ShipsManager::Remove(this);
  if (MultiplayerGame::instance) MultiplayerGame::instance->OnDestroyedShip(this);
}

// Raises bad values to a floor: a crew of -3 becomes 0, and a hull side of 0 becomes 1. The papers
// must already have a hold, which is copied into a separate CargoHold as the record of her start.
void Ship::AddManifest(std::shared_ptr<Manifest> papers) {
  manifest = std::move(papers);
  manifest->crew = std::max(manifest->crew, 0);
  manifest->hull = std::max(manifest->hull, 1);
  manifest->hullLeft = std::max(manifest->hullLeft, 1);
  manifest->holdCopyAtStart = std::make_shared<CargoHold>();
  manifest->holdCopyAtStart->Copy(*manifest->hold);
  speed = manifest->CalcMaxSpeed(manifest->typeID);
}

void Ship::UpdateAfterRemovedUpgrades() { speed = manifest->CalcMaxSpeed(manifest->typeID); }

// The port battery is cloned from the starboard one before any battery is set up, so that Init
// then gives each side its own guns and shot. A missing battery is logged and skipped, and the
// others are still set up.
void Ship::InitBatteries() {
  const std::vector<CannonBattery*> built = object->GetAllInChildren<CannonBattery>();
  if (built.size() != kBuiltBatteries) Log::Error("Ilosc baterii !=3 na {} {}", object->name, built.size());
  battery = {};
  for (CannonBattery* guns : built) AddBattery(guns, guns->dir);

  if (const CannonBattery* starboard = GetBattery(batteryDirection::right)) {
    Object* copy = starboard->object->Clone(starboard->object->Parent());
    copy->name = "Battery_left";
    auto& port = copy->Require<CannonBattery>();
    port.FlipX();
    AddBattery(&port, batteryDirection::left);
  }

  for (batteryDirection side : kBatteryDirections) {
    CannonBattery* guns = GetBattery(side);
    if (!guns) {
      Log::Error("Brak baterii{}nastatku {}", int(side), object->name);
      continue;
    }
    // Declared inside the loop, so one side's double shot does not carry over to the next.
    bool doubleShot = false;
    const eCargo ammo = manifest->GetBatteryAmmo(side, doubleShot);
    guns->Init(this, manifest->GetGunsCount(side), ammo, doubleShot);
  }
  SetCustomColorsBattery(manifest->customColors);
}

void Ship::ActivateBattery(batteryDirection side) {
  if (CannonBattery* guns = GetBattery(side)) guns->HealAllCannons();
  // Writes the new count into her papers, which outlive the batteries.
  RecordGuns();
}

void Ship::DeactivateBattery(batteryDirection side) {
  if (CannonBattery* guns = GetBattery(side)) guns->RemoveAllCannons();
  RecordGuns();
}

bool Ship::IsImmuneOn() { return immune && !MultiplayerGame::instance; }

void Ship::SetPartyBeforWhiteFlag(eParty former) {
  // `num` marks the field as unset. TrueParty reads it while she flies the white flag, so a later
  // change of hands must not replace the first owner.
  if (partyBeforeWhiteFlag == eParty::num) partyBeforeWhiteFlag = former;
}

bool Ship::IsControlled() const { return ShipControl::GetShip() == this; }

bool Ship::IsConsort() const {
  const bool sailsWithHim = party == eParty::player && !MultiplayerGame::instance && !Player::IsInBaseOrTown();
  return sailsWithHim && IsAlive() && !IsControlled();
}

int Ship::GetCargoCount(eCargo cargo) const { return manifest->hold->GetCount(cargo); }

int Ship::AddAmmo(eCargo ammo, int amount) { return manifest->hold->Add(ammo, amount); }
