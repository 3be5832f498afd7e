/*
 * Runs a fort's cannon in one task: look for a ship, fire, reload, look again. Place and job
 * settle once, after the opening wait, whom it fires at and how far; that choice then steers the
 * search, the aim and the reload time.
 */
#include "sea/forts/CannonFort.h"

#include "match/MultiplayerGame.h"
#include "match/spawn/PlayerMulti.h"
#include "missions/jobs/Job.h"
#include "sea/weapons/CannonBall_Fort.h"
#include "ships/Ship.h"
#include "ships/ShipsManager.h"
#include "state/Player.h"

COMPONENT(CannonFort, FIELDS(pos, shootDistant));

namespace {

constexpr float kRange = 400;
constexpr float kRangeAtBase = 600;
constexpr int kFirstAreaPastBases = 99;
constexpr float kMuzzleSeconds = 11;
constexpr float kExplosionSeconds = 5;

bool IsAtPlayersBase() {
  return !MultiplayerGame::instance && (Player::area < kFirstAreaPastBases || Player::IsExtraBaseReward(Player::area));
}

bool IsPlayerDefendingTown() {
  return !MultiplayerGame::instance && Player::job.type == eJob::protectTown && Player::job.GetArea() == Player::area;
}

}  // namespace

void CannonFort::OnCreated() { pos->SetActive(false); }

Task CannonFort::Idle() {
  // The random wait spreads the first shots of a fort's cannons over six seconds.
  co_await Seconds(Random::Range(11.0f, 17.0f));
  const float range = IsAtPlayersBase() ? kRangeAtBase : kRange;
  // In a town that the player defends the cannon takes his side, yet keeps the shorter range of
  // 400.
  fireAtPlayer = !IsAtPlayersBase() && !IsPlayerDefendingTown();

  while (true) {
    target = FindTarget(range);
    if (!target) {
      co_await Seconds(Random::Range(2.9f, 3.5f));
      continue;
    }
    FireAt(*target);
    const float reload = fireAtPlayer ? Random::Range(15.0f, 25.0f) : Random::Range(7.0f, 12.0f);
    co_await Seconds(reload);
  }
}

Ship* CannonFort::FindTarget(float range) const {
  const Vec3 from = object->Position();
  Ship* found = fireAtPlayer ? ShipsManager::FindFortTarget(from, object->Forward())
                             : ShipsManager::FindBaseFortTarget(from, object->Forward());
  // The search is not given the range, so its find is measured here: a ship at 450 is a target for
  // a range of 600 but not for 400.
  return found && Distance(found->object->Position(), from) <= range ? found : nullptr;
}

void CannonFort::FireAt(const Ship& ship) {
  // The gunners guess at the lead, and against the player they are given a poorer eye besides.
  const float leadSeconds = float(Random::Range(0, 20));
  // With 10 drawn and a speed of 5, the shot goes 50 ahead of the ship.
  Vec3 aim = ship.object->Position() + ship.object->Forward() * (leadSeconds * ship.currentSpeed);
  if (fireAtPlayer) aim += ship.object->Right() * float(Random::Range(-10, 10));
  const Quat line = LookRotation(aim - object->Position());

  // Spawn takes no party, so it is handed over in a static field, set before the ball appears.
  CannonBall_Fort::fireParty = MultiplayerGame::instance ? PlayerMulti::aiParty : eParty::num;
  Templates::Spawn("Ball_Fort", pos->Position(), line);
  shootDistant->Clone(pos->Position(), line)->Destroy(kMuzzleSeconds);
}

void CannonFort::Hit() {
  Templates::Spawn("ExplCannon", object->Position() + kUp, object->Rotation())->Destroy(kExplosionSeconds);
  DestroyNow();
}
