/*
 * Keeps a fort's hit points and brings it down when they run out. Hit picks the cannon to be lost
 * and sends the outcome to the match; ReceiveHit applies such an outcome without drawing or
 * sending again. Both can end in Die, which takes effect once.
 */
#include "sea/forts/Fort.h"

#include <utility>

#include "engine/render/Renderer.h"
#include "frame/components/SceneHelpers.h"
#include "match/MultiplayerGame.h"
#include "match/spawn/PlayerMulti.h"
#include "sea/forts/CannonFort.h"
#include "state/Player.h"

COMPONENT(Fort, FIELDS(MaxHP, removeGO, explPivot, expl, smoke, flag, ruin), MESSAGES(Hit));

namespace {

constexpr float kSettleSeconds = 1;
constexpr float kExplosionSeconds = 5.8f;
constexpr float kSmokeDelay = 1;

int ExtraHitPoints(MultiplayerGame& match) {
  // A draw of 7 with two players gives 60 + 20 + 200 = 280.
  return 60 + 10 * (match.Rand() % 5) + 100 * int(PlayerMulti::playersOnLoad.size());
}

void DestroyCannons(const Object& fort) {
  for (CannonFort* cannon : fort.GetAllInChildren<CannonFort>()) cannon->DestroyNow();
}

}  // namespace

void Fort::OnCreated() {
  instance = this;
  if (MultiplayerGame::instance) MaxHP += ExtraHitPoints(*MultiplayerGame::instance);
  HP = MaxHP;
}

Task Fort::ManCannons() {
  HideMarker(explPivot);
  co_await Seconds(kSettleSeconds);

  for (Object* scaffolding : removeGO) {
    if (scaffolding) scaffolding->Destroy();
  }
  const std::vector<CannonFort*> mounted = object->GetAllInChildren<CannonFort>();
  cannons.assign(mounted.begin(), mounted.end());
  if (Player::IsInTown()) DestroyCannons(*object);
}

void Fort::Hit(float damage) {
  if (!exist) return;
  // Fractions cost a whole point: 100 less 0.5 is cut to 99.
  HP = TruncateToInt(float(HP) - damage);
  const bool die = HP <= 0;
  const int cannon = die ? -1 : Random::Range(0, int(cannons.size()));
  if (die) StartTask(Die());
  HitCannon(cannon);
  if (MultiplayerGame::instance) MultiplayerGame::instance->SendFortHit(damage, die, cannon);
}

void Fort::ReceiveHit(float damage, bool die, int hitCannonIdx) {
  // A NaN, infinite or negative damage would spoil the hit points, so the whole message is
  // ignored.
  if (!exist || !std::isfinite(damage) || damage < 0) return;
  HP = std::max(TruncateToInt(float(HP) - damage), 0);
  // The sender decides on the fall; hit points of 0 here do not bring the fort down.
  if (die) {
    StartTask(Die());
  } else {
    HitCannon(hitCannonIdx);
  }
}

void Fort::HitCannon(int index) {
  // An index of -1, which goes with the deadly hit, or a cannon already gone has no effect.
  if (index >= 0 && index < int(cannons.size()) && cannons[index]) cannons[index]->Hit();
}

void Fort::Crumble() {
  // Without a ruin the fort's own model and its flag stay up.
  if (!ruin) return;
  object->Require<Renderer>().Enable(false);
  ruin->SetActive(true);
  SetActive(flag, false);
}

Task Fort::Die() {
  // Cleared before the wait, so that hits during the explosion are ignored.
  if (!std::exchange(exist, false)) co_return;
  HP = 0;
  DestroyCannons(*object);
  if (explPivot && expl) expl->Clone(explPivot->Position(), explPivot->Rotation())->Destroy(kExplosionSeconds);
  co_await Seconds(kSmokeDelay);
  Crumble();
  if (smoke) smoke->Clone(object->Position(), Euler(270, object->EulerAngles().y, 0));
}
