#include "sea/weapons/CannonBall_Fort.h"

#include "engine/physics/Collider.h"
#include "match/MultiplayerGame.h"
#include "ships/Ship.h"
#include "ships/Ship_Collision.h"
#include "state/factions/Party.h"

COMPONENT(CannonBall_Fort, BASE(Projectile));

namespace {

constexpr float kSpeed = 100;  // metres a second
/// By then it is clear of its own walls.
constexpr float kArmedAfterSeconds = 1;
/// Without gravity, one that is aimed level would fly for ever.
constexpr float kLongestFlightSeconds = 30;

}  // namespace

void CannonBall_Fort::OnCreated() {
  damage *= damageMul;
  party = fireParty;
  sc = &object->Require<Collider>();
  sc->Enable(false);
}

void CannonBall_Fort::Start() {
  Launch(kSpeed);
  FaceCamera();
  CallAfter(kArmedAfterSeconds, [this] { sc->Enable(true); });
  object->Destroy(kLongestFlightSeconds);
}

void CannonBall_Fort::Update() { SplashBelow(0); }

void CannonBall_Fort::OnTriggerEnter(Collider& other) {
  if (exit) return;
  auto* zone = other.object->Get<Ship_Collision>();
  if (!zone) return Bum();
  const Ship* ship = zone->GetShip();
  if (MultiplayerGame::instance && ship && (ship->IsMultiplayerClient() || !Party::IsNetPlayer(ship->party))) {
    exit = true;
    return object->Destroy();
  }
  Strike(*zone);
}
