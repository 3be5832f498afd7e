/*
 * Lobs a shell and deals its damage where it comes down. It copies the static damage and party on
 * creation, climbs with its collider off, then strikes a ship's zone or sends "Hit" to whatever
 * else it touches.
 */
#include "sea/weapons/CannonBall_Mortar.h"

#include "engine/physics/Body.h"
#include "engine/physics/Collider.h"
#include "match/MultiplayerGame.h"
#include "sea/command/ShipControl.h"
#include "sea/forts/Fort.h"
#include "ships/Ship.h"
#include "ships/Ship_Collision.h"

COMPONENT(CannonBall_Mortar, BASE(Projectile), FIELDS(sc));

namespace {

constexpr float kStartsAhead = 5;  // metres
constexpr float kSpeed = 45;       // metres a second
constexpr float kSpentBelow = -1;

}  // namespace

void CannonBall_Mortar::OnCreated() {
  sc->Enable(false);
  damage *= damageMul;
  party = fireParty;
  rb = &object->Require<Body>();
}

void CannonBall_Mortar::Start() {
  object->Move(object->Forward() * kStartsAhead);
  Launch(kSpeed);
  FaceCamera();
}

void CannonBall_Mortar::Update() {
  // Until the shell falls its collider is off, so nothing it passes while climbing can set it off.
  if (rb->velocity.y < 0) sc->Enable(true);
  SplashBelow(kSpentBelow);
}

void CannonBall_Mortar::OnTriggerEnter(Collider& other) {
  if (exit) return;
  if (auto* zone = other.object->Get<Ship_Collision>()) return Strike(*zone);
  // Only the damage depends on whose shell it is; the burst follows on every device.
  if (CountsHere(*other.object)) other.object->Send("Hit", damage);
  Bum();
}

/// In a match each player works out his own shells' damage to the fort, and tells the others.
bool CannonBall_Mortar::CountsHere(const Object& struck) const {
  if (!MultiplayerGame::instance || !struck.Get<Fort>()) return true;
  const Ship* own = ShipControl::GetShip();
  return own && own->party == party;
}
