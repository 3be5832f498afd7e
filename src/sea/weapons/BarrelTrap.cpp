#include "sea/weapons/BarrelTrap.h"

#include "engine/physics/Collider.h"
#include "match/MultiplayerGame.h"
#include "match/rules/SharedRandom.h"
#include "sea/weapons/CannonBall.h"
#include "sea/weapons/Effects.h"
#include "sea/weapons/FireOnWater.h"
#include "ships/Ship.h"
#include "ships/ShipRules.h"
#include "ships/Ship_Collision.h"
#include "ships/ShipsManager.h"

COMPONENT(BarrelTrap, FIELDS(damage, fx, warning, oil), MESSAGES(NoFly));

namespace {

// Metres a second.
constexpr float kThrowSpeed = 10;
constexpr float kThrowScatter = 2;

constexpr float kBlastHeight = 2;

}  // namespace

Object* BarrelTrap::Prefab() { return Templates::Load("Barrel_Trap"); }

Object* BarrelTrap::PrefabExtra() { return Templates::Load("Barrel_Trap_Extra"); }

Object* BarrelTrap::PrefabRacing() { return Templates::Load("Barrel_Trap_Racing"); }

Object* BarrelTrap::PrefabExtraRacing() { return Templates::Load("Barrel_Trap_Extra_Racing"); }

Object* BarrelTrap::PrefabOil() { return Templates::Load("Barrel_Trap_Oil"); }

void BarrelTrap::InitThrower(Ship* ship) { throwerShip = ship; }

void BarrelTrap::InitMultiplayer(bool client, int barrelMultiplayerID) {
  isClient = client;
  multiplayerID = barrelMultiplayerID;
}

void BarrelTrap::OnCreated() {
  party = fireParty;
  // Listed at once: on a bad line, word of its end can arrive in the very frame that made it.
  ShipsManager::AddBarrel(this);
}

void BarrelTrap::Start() {
  SetActive(warning, false);
  SetActive(fx, false);
  if (noFly) return Land();
  StartTask(Fly());
}

void BarrelTrap::OnDestroyed() { ShipsManager::RemoveBarrel(this); }

float BarrelTrap::Scatter() const {
  if (multiplayerID <= 0) return Random::Range(-kThrowScatter, kThrowScatter);
  // In a match it must lie where he who would steer clear of it sees it.
  auto seed = uint32_t(multiplayerID);
  SharedRandom::Next(seed);  // The first draws of neighbouring numbers are alike.
  return Lerp(-kThrowScatter, kThrowScatter, float(SharedRandom::Next(seed)) / SharedRandom::kMax);
}

Task BarrelTrap::Fly() {
  const Vec3 spin = Effects::RandomSpin();
  const Vec3 scatter = object->Right() * Scatter();
  co_await Effects::Tumble(object, (object->Forward() + kUp) * kThrowSpeed + scatter, spin);
  if (oil) {
    SpillOil();
  } else {
    BumWater();
    Land();
  }
}

void BarrelTrap::Land() {
  readySwim = true;
  offset = Random::Range(0.0f, 3.0f);
  Effects::Float(*object, 0, fx);
  SetActive(fx, true);
  SetActive(warning, true);
  if (warning) warning->Send("Init");
}

void BarrelTrap::SpillOil() {
  Object* blaze = fx->Clone(WithY(object->Position(), 0));
  if (auto* fire = blaze->Get<FireOnWater>()) fire->InitParty(party);
  blaze->SetActive(true);
  object->Destroy();
}

void BarrelTrap::Update() {
  if (readySwim) Effects::Bob(*object, offset, fx);
}

void BarrelTrap::OnTriggerEnter(Collider& other) {
  MultiplayerGame* match = MultiplayerGame::instance;
  // Bow and hull can touch it in the same step.
  if ((match && isClient) || object->IsDoomed()) return;

  auto* zone = other.object->Get<Ship_Collision>();
  if (zone) {
    if (throwerShip && throwerShip == zone->ship) return;
    // A barrel that was laid rather than thrown waits, on each device, for the ships that are sailed there.
    if (zone->ship && ShipRules::Judge(*zone->ship, party) == ShipRules::Verdict::ignore) return;
    CannonBall::hitPos = object->Position();
    zone->Hit(damage, hpType::hull, party);
  } else if (auto* ball = other.object->Get<CannonBall>()) {
    ball->Bum();
  } else {
    return;
  }
  Bum();
  if (match) match->OnExplodedBarrelTrap(this, zone != nullptr);
}

void BarrelTrap::OnRemoteExploded(bool bumWater) {
  if (bumWater) BumWater();
  Bum();
}

void BarrelTrap::Bum() {
  Effects::Show(Templates::Load("ExplBarrel"), object->Position() + kUp * kBlastHeight, Effects::kBurstSeconds);
  object->Destroy();
}

void BarrelTrap::BumWater() const { Effects::Splash(object->Position()); }
