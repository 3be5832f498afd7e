/*
 * Fits a mortar out with its ship's upgrades, times its reloading and spawns its shells. Start has
 * to find the ship before a shot, since Shoot reads her heading and party. Damage and party reach
 * the shell through static fields, which are set just before it is spawned.
 */
#include "sea/weapons/Mortar.h"

#include "frame/config/GameConfig.h"
#include "match/MultiplayerGame.h"
#include "sea/weapons/CannonBall_Mortar.h"
#include "sea/weapons/Effects.h"
#include "ships/Ship.h"
#include "state/Player.h"
#include "state/factions/Party.h"
#include "state/fleet/Manifest.h"

COMPONENT(Mortar, FIELDS(pos, shootDelay));

namespace {

constexpr float kSteepestElevation = 66;  // degrees
constexpr float kFlashSeconds = 11;

}  // namespace

void Mortar::OnCreated() { SetActive(pos, false); }

void Mortar::Start() {
  if (MultiplayerGame::instance) {
    // The configured delay is a lower limit only at this point: the upgrades come afterwards and
    // may shorten it further.
    shootDelay = std::max(GameConfig::GetConfigValueAsFloat("MultiplayerMortarShootDelay"), shootDelay);
  }
  ship = object->GetInParents<Ship>();
  if (!ship) return;
  if (!ship->manifest->upgrade.Has(eUpgrade::mortar1)) return object->Destroy();
  ApplyUpgrades();
  ship->RegisterMortar(this);
}

void Mortar::ApplyUpgrades() {
  if (ship->manifest->upgrade.Has(eUpgrade::mortar2)) {
    damageMul = 1.5f;
    shootDelay *= 0.75f;
  }
  // The player's skills multiply with the ship's upgrade: mortar2 and bombardier2 give 1.5 * 1.2 =
  // 1.8 times the damage, while mortar2 and bombardier1 cut a delay of 2 to 1.2 seconds.
  if (!Party::IsPlayer(ship->party)) return;
  if (Player::upgrade.Has(eSkill::bombardier2)) {
    damageMul *= 1.2f;
  } else if (Player::upgrade.Has(eSkill::bombardier1)) {
    shootDelay *= 0.8f;
  }
}

bool Mortar::Fire() {
  if (Time::Now() < timeShot + shootDelay) return false;
  Shoot();
  return true;
}

float Mortar::GetFireProgress() const {
  return timeShot == 0 ? 1 : std::min(float(Time::Now() - timeShot) / shootDelay, 1.0f);
}

void Mortar::Shoot() {
  timeShot = Time::Now();
  // The bearing steps from -2 to 2 degrees and the elevation through 66, 64 and 62, so the pattern
  // repeats after 15 shots.
  const float yaw = ship->object->EulerAngles().y + ship->GetMortarAngle() + float(fired % 5 - 2);
  const float elevation = kSteepestElevation - float(fired % 3 * 2);
  ++fired;

  CannonBall_Mortar::damageMul = damageMul;
  CannonBall_Mortar::fireParty = ship->party;
  Templates::Spawn("Ball_Mortar", pos->Position(), Euler(-elevation, yaw, 0));
  if (Object* flash = Effects::Show(Templates::Load("Shoot_Mortar"), pos->Position(), kFlashSeconds, pos->Rotation())) {
    flash->SetParent(object);
  }
}
