/*
 * Sails and fights a ship that no player has at the helm. Slow tasks look about every second or
 * every ten and leave their findings in shared state such as target, corner, haul, emergencyTurn
 * and backToStartPoint. Update reads these each frame and gives orders by urgency: off the shore
 * first, then clear of other ships, then home or back into the match area, and last the behaviour
 * in `type`, with steering and fire. IsOnDuty gates both. Ordinary steering goes through Turn,
 * which asks the leadsman; urgent turns use PutHelm, which does not.
 */
#include "ships/ai/ShipAI.h"

#include "engine/physics/Physics.h"
#include "match/MultiplayerGame.h"
#include "sea/MatchQueries.h"
#include "sea/camera/CameraMovement.h"
#include "sea/command/Consorts.h"
#include "sea/command/ShipControl.h"
#include "sea/forts/Fort.h"
#include "ships/Ship.h"
#include "ships/ShipsManager.h"
#include "ships/eAI.h"
#include "state/Player.h"
#include "state/factions/Party.h"
#include "state/fleet/Manifest.h"
#include "state/fleet/ShipData.h"
#include "world/areas/Soundings.h"
#include "world/weather/Weather.h"

COMPONENT(ShipAI, FIELDS(type), MESSAGES(SetBehaviour, BehaviourFollowAndAvoid, StartFight, EndFight));

namespace {

// Metres.
constexpr float kClearForActionWithin = 290;
// Between 290 and 320 metres she keeps the mode she has, or she would change it to and fro at the
// limit.
constexpr float kStandDownBeyond = 320;
constexpr float kOpenFireWithin = 100;
constexpr float kCirclingSlack = 40;
constexpr float kCorneredWithin = 70;
constexpr float kOutgunnedWithin = 200;
constexpr float kFortDangerWithin = 180;
constexpr float kFortSafeBeyond = 200;
constexpr float kHomeWithin = 550;
constexpr float kStrayBeyond = 700;
constexpr float kPlayersStrayBeyond = 3000;
constexpr float kHeaveToWithin = 150;
constexpr float kCatchUpBeyond = 250;
constexpr float kEscortStaysWithin = 400;
constexpr float kEscortShunsWithin = 150;
constexpr float kNoObstacle = 100;
constexpr float kPassingRoom = 20;

// Seconds.
constexpr float kLookoutSeconds = 10;
constexpr float kStandDownSeconds = 5;
constexpr float kAvoidFortSeconds = 15;
constexpr float kTurnOverSeconds = 0.1f;
constexpr float kGiveWaySeconds = 12;
constexpr int kHaulAfterSeconds = 30;
constexpr float kShotAgainSeconds = 180;

/// Of a direction's component across the ship: less needs no rudder.
constexpr float kOnCourse = 0.2f;
/// Of a direction's component along a battery's line of fire.
constexpr float kBears = 0.7f;
/// Metres a second. Under this the rudder hardly bites.
constexpr float kStillSpeed = 1;
constexpr int kPlentyOfShot = 10;
/// From this level of the player on, merchants fight back.
constexpr int kMerchantsArmAtLevel = 4;

/// -1 with her bow in the wind's eye.
float WindAstern(const Ship& ship) { return Dot(Weather::windDir, ship.object->Forward()); }

/// Positive when the wind blows to starboard.
float WindAcross(const Ship& ship) { return Dot(Weather::windDir, ship.object->Right()); }

int Tier(const Ship& ship) { return ShipData::GetTierFromTypeID(ship.manifest->typeID); }

}  // namespace

void ShipAI::OnCreated() {
  ship = object->Get<Ship>();
  holdFire = false;
}

void ShipAI::OnDisabled() {
  if (startPoint) startPoint->Destroy();
}

void ShipAI::SetBehaviour(eAI behaviour) {
  // attackWeaker is an attack with CheckEscape on watch beside it, and cargo an escape in cargo
  // mode; `type` is given only the plain behaviour.
  if (behaviour == eAI::attackWeaker) {
    StartTask(CheckEscape());
    behaviour = eAI::attack;
  }
  if (behaviour == eAI::cargo) {
    ship->mode = eShipMode::cargo;
    behaviour = eAI::escape;
  } else if (ship->mode == eShipMode::cargo) {
    // ChooseMode leaves cargo mode alone, so it has to end here.
    ship->mode = eShipMode::sail;
  }
  type = behaviour;
  if (type == eAI::escape && startPoint) startPoint->SetPosition(object->Position());
  if (type == eAI::stay) ship->Stop();
  if (type == eAI::attack) Consorts::WarnIfHoled(*ship, "tConsortStillHoled");
  Consorts::WarnIfOutOfShot(*ship, 0);
}

// Until StartYielded sets `ready` no orders are given; in a base or town it returns before that.
bool ShipAI::IsOnDuty() const {
  if (!ready || type == eAI::stay || abordageFight || ship->IsMultiplayerClient()) return false;
  if (MultiplayerGame::instance && !MultiplayerGame::instance->IsGameStartedCanSail()) return false;
  return ship->party != eParty::whiteFlag && !ship->IsControlled();
}

// Lookouts. Their first delays are random so that the captains of a scene do not all look in one frame.

Task ShipAI::StartYielded() {
  co_await Seconds(1);
  if (Player::IsInBaseOrTown()) co_return;
  startPoint = Object::Create("Start Point for " + object->name);
  startPoint->SetPosition(object->Position());
  StartTask(CheckCollision());
  StartTask(CheckTarget());
  StartTask(CheckDistanceFromStartPoint());
  if (type == eAI::escape && ship->GetCrewCount() > 0 && ship->party != eParty::player) StockTraps();
  ready = true;
}

/// Enemies learn a trick when the player does.
void ShipAI::StockTraps() {
  if (Player::upgrade.Has(eSkill::barrel1)) ship->AddAmmo(eCargo::barrelTrap, Random::Range(0, 7));
  if (Player::upgrade.Has(eSkill::burningOil)) ship->AddAmmo(eCargo::oil, Random::Range(0, 3));
}

Task ShipAI::CheckCollision() {
  co_await Seconds(Random::Range(1.0f, 3.0f));
  while (true) {
    if (IsOnDuty()) {
      const bool pursues = target && (type == eAI::attack || type == eAI::follow);
      corner = pursues ? leadsman.NextCorner(*ship, target->object->Position()) : std::nullopt;
      // Stored without the world offset, which is added again at use, so that the corner stays put
      // when the offset changes: 500 under an offset of 100 is kept as 400 and reads 700 under
      // 300.
      if (corner) *corner -= CameraMovement::worldOffset;
      leadsman.Sound(*ship, WantedCourse());
      // Counts passes of this loop, a second apart; from 31 on she is hauled, and once she is
      // found afloat both go back to zero.
      secondsAground = ship->IsAground() ? secondsAground + 1 : 0;
      haul = secondsAground > kHaulAfterSeconds ? WayToDeepWater() : kZero;
      if (ship->GetSailArea() > 0) LookForObstacles();
    }
    co_await Seconds(1);
  }
}

Vec3 ShipAI::WayToDeepWater() const {
  constexpr float kHaulSpeed = 3;
  const Vec3 position = object->Position();
  const Vec3 way = WithY(Soundings::BerthNear(position, position) - position, 0);
  // kZero when she already lies at the berth; Update takes that as no haul, and it must not reach
  // Normalize.
  return way == kZero ? kZero : Normalize(way) * kHaulSpeed;
}

void ShipAI::LookForObstacles() {
  constexpr float kRadius = 2;
  const bool seesTraps = ship->party == eParty::player || MultiplayerGame::instance;
  const LayerMask obstacles = seesTraps ? layerMaskShipAndFireAndTrap : layerMaskShipAndFire;
  const float reach = 1.5f * ship->sizeV.z + 5 * ship->currentSpeed;
  // With a beam of 10 the cast runs 8 metres off her middle and, reaching 2 metres to each side,
  // clears her own side at 5 by one metre.
  const Vec3 outboard = object->Right() * (0.6f * ship->sizeV.x + kRadius);
  const auto clearWater = [&](Vec3 offset) {
    const auto hit = Physics::SphereCast({object->Position() + offset, object->Forward()}, kRadius, reach, obstacles);
    return hit ? hit->distance : kNoObstacle;
  };

  const float starboard = clearWater(outboard);
  const float port = clearWater(-outboard);
  // Goes by the sum: 60 to port and a miss to starboard make 160, and she turns; 120 and a miss
  // make 220, and she holds on.
  if (starboard + port >= 2 * kNoObstacle) return;
  // In irons she is slow enough, and needs the helm to get out.
  if (WindAstern(*ship) < -ship->deadAngleCos) return;
  // The sign is the side and the size the seconds left, which MakeEmergencyTurn runs down.
  emergencyTurn = starboard < port ? -1 : 1;
  ship->FullSail();
}

Vec3 ShipAI::WantedCourse() const {
  if (!target) return object->Forward();
  if (corner) return BearingOf(*corner + CameraMovement::worldOffset).direction;
  const Vec3 toTarget = BearingOf(target->object->Position()).direction;
  return type == eAI::attack || type == eAI::follow ? toTarget : -toTarget;
}

Task ShipAI::CheckTarget() {
  co_await Seconds(Random::Range(2.0f, 5.0f));
  while (true) {
    if (IsOnDuty()) ChooseTarget();
    co_await Seconds(kLookoutSeconds);
  }
}

void ShipAI::ChooseTarget() {
  Ship* enemy = ShipsManager::FindNearestShipEnemyParty(ship);
  target = type == eAI::follow ? ShipControl::GetShip() : enemy;
  targetAvoid = type == eAI::follow && followAndAvoid ? enemy : nullptr;
  if (!target) return ship->Stop();
  ship->FullSail();
  // Ships 40 and 30 metres long give 70 * 0.7 + 10 = 59 metres.
  attackDistance = (ship->sizeV.z + target->sizeV.z) * 0.7f + 10;
}

Task ShipAI::CheckDistanceFromStartPoint() {
  co_await Seconds(Random::Range(30.0f, 45.0f));
  while (startPoint) {
    if (IsOnDuty()) {
      const float distance = Distance(object->Position(), startPoint->Position());
      if (distance < kHomeWithin) backToStartPoint = false;
      if (distance > (ship->party == eParty::player ? kPlayersStrayBeyond : kStrayBeyond)) backToStartPoint = true;
    }
    co_await Seconds(kLookoutSeconds);
  }
}

Task ShipAI::CheckEscape() {
  co_await Seconds(Random::Range(2.0f, 5.0f));
  while (ship->party != eParty::player) {
    const bool facesPlayer = IsOnDuty() && type == eAI::attack && target && target->party == eParty::player;
    if (facesPlayer && BearingOf(target->object->Position()).distance < kOutgunnedWithin &&
        Tier(*target) > Tier(*ship)) {
      SetBehaviour(eAI::escape);
      co_return;
    }
    co_await Seconds(kLookoutSeconds);
  }
}

// The watch: one frame's orders.

void ShipAI::Update() {
  if (ship->IsMultiplayerClient()) return;
  if (type == eAI::stay && ship->currentSpeed > 1 && !ship->IsControlled()) return ship->Stop();
  if (!IsOnDuty()) {
    setSailModeDelay = 0;
    return;
  }
  if (haul != kZero) ship->PushTo(haul);
  if (ComeOffShore()) return;
  const bool givesWay = GiveWay();
  // One who gives way has her helm over already; she skips this turn and SteerBy, but can still
  // choose her mode and fire. Meanwhile emergencyTurn does not run down.
  if (!givesWay && MakeEmergencyTurn()) return;
  if (backToStartPoint && (type == eAI::escape || type == eAI::sailAway)) {
    SailBackToStartPoint();
    return;
  }
  if (KeepInsideMatchArea() || !target) return;
  // She has struck or changed sides; ChooseTarget looks for another at its next turn.
  if (type != eAI::follow && (target->party == eParty::whiteFlag || target->party == ship->party)) {
    target = nullptr;
    return;
  }

  const Bearing bearing = BearingOf(target->object->Position());
  ChooseMode(bearing.distance);
  // Comes before FullSail, so that the sail just backed stays so; no gun is fired in such a frame.
  if (GetOutOfIrons()) return;
  ship->FullSail();
  if (!givesWay) SteerBy(bearing);
  if (type == eAI::attack || type == eAI::escape) FireWhatBears(bearing);
}

void ShipAI::SteerBy(const Bearing& other) {
  switch (type) {
    case eAI::attack: return Attack(other);
    case eAI::escape: return Escape(other);
    case eAI::follow: return Follow(other);
    default: return Flee(other.side, other.ahead);
  }
}

/// The guns go on firing while she has way on her.
bool ShipAI::ComeOffShore() {
  const float side = leadsman.Turn();
  if (side == 0) return false;
  PutHelm(side);
  // With way on her, or no sail to swing by, the rest of Update still runs; Allows then lets Turn
  // steer only the leadsman's way.
  if (ship->currentSpeed > kStillSpeed || ship->sailState == eSailState::none) return false;
  SwingBySails(side);
  return true;
}

bool ShipAI::MakeEmergencyTurn() {
  if (std::abs(emergencyTurn) <= kTurnOverSeconds) return false;
  // What she would run into is nearer than a shoal abeam, though not than one ahead.
  if (leadsman.Turn() == 0) PutHelm(emergencyTurn);
  // From 1 down to 0.1 this holds back the other orders for about 0.9 seconds; anything smaller
  // counts as done.
  emergencyTurn = MoveTowards(emergencyTurn, 0, Time::Delta());
  if (std::abs(emergencyTurn) <= kTurnOverSeconds) {
    emergencyTurn = 0;
    ship->FullSail();
  }
  return true;
}

bool ShipAI::GiveWay() {
  constexpr float kDodge = 60;  // degrees
  const Ship* flagship = ShipControl::GetShip();
  // One who follows heaves to, so that the player can come alongside.
  if (!flagship || !ship->IsConsort() || type == eAI::follow) return false;
  // For ships 40 and 60 metres long that is 30 + 20 = 50 metres.
  const float room = std::max(ship->sizeV.z, flagship->sizeV.z) / 2 + kPassingRoom;
  const Vec3 ahead = object->Forward();
  if (PassingDistance(*flagship, ahead) > room) return false;
  const float starboard = PassingDistance(*flagship, Euler(0, kDodge, 0) * ahead);
  const float port = PassingDistance(*flagship, Euler(0, -kDodge, 0) * ahead);
  PutHelm(starboard >= port ? 1 : -1);
  return true;
}

float ShipAI::PassingDistance(const Ship& other, Vec3 course) const {
  const Vec3 offset = WithY(other.object->Position() - object->Position(), 0);
  const Vec3 drift = other.object->Forward() * other.currentSpeed - course * ship->currentSpeed;
  // Positive while the two draw nearer. It is 0 when neither moves against the other, so the
  // division below never meets a zero drift.
  const float closing = -Dot(offset, drift);
  // A fleet that sets sail lies close together, and whoever draws apart needs no helm.
  if (closing <= 0) return INFINITY;
  // How far apart they are at their closest, looking at most 12 seconds ahead. A flagship lying
  // still 100 metres ahead of a ship at speed 5 gives 500 / 25 = 20 seconds, cut to 12, so 100 -
  // 60 = 40 metres.
  return Length(offset + drift * std::min(closing / Dot(drift, drift), kGiveWaySeconds));
}

bool ShipAI::KeepInsideMatchArea() {
  const MultiplayerGame* match = MultiplayerGame::instance;
  if (!match) return false;
  if (!multiBackToAllowedArea) {
    multiBackToAllowedArea = match->IsPointOutsideAllowedArea(object->Position());
    return multiBackToAllowedArea;
  }
  const float length = ship->sizeV.z;
  const bool nearEdge = match->IsPointOutsideAllowedArea(object->Position(), Vec3(10, 0, 10) * length);
  // Once outside she heads for the start point until she is clear of the edge by ten lengths or
  // within three lengths of that point. With no start point the distance is 0, and the return
  // ends.
  multiBackToAllowedArea = nearEdge && SailBackToStartPoint() >= 3 * length;
  return true;
}

/// Backs one sail to swing her the way that the rudder already points.
bool ShipAI::GetOutOfIrons() {
  if (WindAstern(*ship) >= -ship->deadAngleCos) return false;
  SwingBySails(ship->stern);
  Turn(ship->stern > 0 ? 1 : -1);
  return true;
}

void ShipAI::ChooseMode(float distance) {
  if (ship->mode == eShipMode::cargo) return;
  const bool friendly = target->party == ship->party;
  if (distance < kClearForActionWithin && ship->mode != eShipMode::guns && !friendly) {
    ship->mode = eShipMode::guns;
  } else if (ship->mode != eShipMode::sail && (distance > kStandDownBeyond || friendly)) {
    if (setSailModeDelay < kStandDownSeconds) {
      setSailModeDelay += Time::Delta();
    } else {
      setSailModeDelay = 0;
      ship->mode = eShipMode::sail;
    }
  }
}

void ShipAI::Attack(const Bearing& enemy) {
  if (AvoidFort(enemy)) return;
  // Two who circle at more than gunshot would run side by side for ever.
  const float circle = std::max(attackDistance, std::min(attackDistance + attackDistBias, kOpenFireWithin));
  const bool closed = enemy.distance < circle;
  // The limit widens once she circles: with an attackDistance of 59 she closes to 59 and then
  // circles until 99. The wider limit stops at 100, unless attackDistance itself is more.
  attackDistBias = closed ? kCirclingSlack : 0;
  if (closed) {
    BringAbeam(enemy);
  } else {
    SteerToward(corner ? BearingOf(*corner + CameraMovement::worldOffset) : enemy);
  }
}

bool ShipAI::AvoidFort(const Bearing& enemy) {
  if (!avoidFort && Fort::instance && IsMatchOfType(eMultiGameType::eMultiGameTypePortAttack)) {
    const Vec3 fort = Fort::instance->object->Position();
    avoidFort = Distance(fort, object->Position()) < kFortDangerWithin;
    avoidFortPos = fort - CameraMovement::worldOffset;
    avoidFortEndTime = Time::Now() + kAvoidFortSeconds;
  }
  if (!avoidFort) return false;

  const Bearing fort = BearingOf(avoidFortPos + CameraMovement::worldOffset);
  const bool inDanger = fort.distance < kFortSafeBeyond;
  // Past 200 metres the fort is forgotten. The 15 seconds matter only between 180 and 200, for
  // nearer in the next call begins anew.
  avoidFort = inDanger && Time::Now() <= avoidFortEndTime;
  if (inDanger) Flee(fort.side, enemy.ahead);
  return true;
}

void ShipAI::Escape(const Bearing& enemy) {
  const bool canGiveBroadside = WindAstern(*ship) > -0.7f && ship->CanFire(batteryDirection::right);
  if (enemy.distance < attackDistance + 20 && canGiveBroadside) return BringAbeam(enemy);

  const bool cornered = enemy.distance < kCorneredWithin;
  if (cornered && ship->mode == eShipMode::cargo && Player::GetLevel() >= kMerchantsArmAtLevel) {
    ship->mode = eShipMode::guns;
  }
  Flee(enemy.side, enemy.ahead);
  // Within about 11 degrees of right astern, where a trap lies in the enemy's path.
  const bool inWake = enemy.ahead < -0.98f;
  if (cornered && inWake && Time::Now() >= barrelTime) DropTrap();
}

void ShipAI::DropTrap() {
  // Holds even if she has no trap to drop, so that she tries again after two seconds; after a drop
  // it is 7 to 15.
  barrelTime = Time::Now() + 2;
  if (Random::Range(0, 2) == 0) {
    if (!Player::upgrade.Has(eSkill::barrel1) || ship->BarrelsCount() < 1) return;
    ship->ThrowBarrel();
  } else {
    if (!Player::upgrade.Has(eSkill::burningOil) || ship->GetCargoCount(eCargo::oil) < 1) return;
    ship->ThrowOil();
  }
  barrelTime = Time::Now() + Random::Range(7.0f, 15.0f);
}

void ShipAI::Follow(const Bearing& leader) {
  if (targetAvoid && leader.distance < kEscortStaysWithin) {
    const Bearing enemy = BearingOf(targetAvoid->object->Position());
    // False once the enemy lies more than about 107 degrees away from the leader's bearing, for
    // then the way to the leader takes her off from the enemy anyway.
    const bool inTheWay = Dot(leader.direction, enemy.direction) > -0.3f;
    if (enemy.distance < kEscortShunsWithin && inTheWay) return SteerAway(enemy.side, leader.ahead);
  }
  if (corner) {
    SteerToward(BearingOf(*corner + CameraMovement::worldOffset));
  } else if (leader.distance > kCatchUpBeyond) {
    SteerToward(leader);
  }
  // Has to follow the FullSail that Update gives before steering, or she would not heave to. From
  // 150 to 250 metres, with no corner to round, she merely holds her course.
  if (leader.distance < kHeaveToWithin) ship->Stop();
}

float ShipAI::SailBackToStartPoint() {
  if (!startPoint) return 0;
  const Bearing home = BearingOf(startPoint->Position());
  SteerToward(home);
  return home.distance;
}

// The guns.

void ShipAI::FireWhatBears(const Bearing& enemy) {
  if (holdFire || enemy.distance >= kOpenFireWithin) return;
  Consorts::WarnIfOutOfShot(*ship, kShotAgainSeconds);
  for (batteryDirection side : kBatteryDirections) {
    // 0.7 allows some 45 degrees to either side of the line of fire. The cast comes last, so that
    // it is made only for a battery that bears and can fire.
    if (Dot(enemy.direction, ship->GetFireDir(side)) > kBears && ship->CanFire(side) && CastFire(side)) Fire(side);
  }
}

// Another ship in the line of fire, or none, keeps the battery silent.
bool ShipAI::CastFire(batteryDirection side) const { return target && ship->CastFire(side, 0, 1) == target; }

void ShipAI::Fire(batteryDirection side) {
  ship->Fire(side);
  // What follows comes after the shot, so the choice is for the next one. Ships of players keep
  // the shot they have.
  if (Party::IsPlayer(ship->party) || !target) return;
  const bool wouldCripple =
      type == eAI::escape && ship->GetAmmo(eCargo::chainball) > kPlentyOfShot && target->SailCondition() > 0.5f;
  if (wouldCripple && Random::Range(0, 2) == 1) return ship->SetAmmoAll(int(eCargo::chainball));
  ship->SetAmmoAll(int(ship->GetAmmo(eCargo::explball) > kPlentyOfShot ? eCargo::explball : eCargo::ball));
}

// The helm.

ShipAI::Bearing ShipAI::BearingOf(Vec3 point) const {
  const Vec3 offset = point - object->Position();
  const Vec3 direction = Normalize(offset);
  // `side` is positive to starboard, `ahead` before the beam: a point 45 degrees off the port bow
  // has side -0.71 and ahead 0.71.
  return {Length(offset), direction, Dot(direction, object->Right()), Dot(direction, object->Forward())};
}

void ShipAI::Turn(float side) {
  if (leadsman.Allows(side)) PutHelm(side);
}

void ShipAI::PutHelm(float side) {
  if (side > 0) {
    ship->SternRight();
  } else {
    ship->SternLeft();
  }
}

void ShipAI::SwingBySails(float side) {
  if (WindAcross(*ship) * side >= 0) {
    ship->FrontSail();
  } else {
    ship->BackSail();
  }
}

void ShipAI::SteerToward(const Bearing& goal) {
  const float tooClose = -0.9f * ship->deadAngleCos;
  // Both her bow and the goal lie too near the wind: with deadAngleCos 0.8 the limit is -0.72. She
  // then turns the way the wind blows across her and not towards the goal.
  const bool mustBeat = WindAstern(*ship) < tooClose && Dot(Weather::windDir, goal.direction) < tooClose;
  const float side = mustBeat ? Sign(WindAcross(*ship)) : goal.side;
  if (goal.ahead >= 0) {
    comesAboutBy = 0;
    if (std::abs(side) > kOnCourse) Turn(side);
    return;
  }
  // A goal astern can change sides as she swings, so the side is chosen once and kept until the
  // goal is ahead. It is reversed only when the leadsman forbids it.
  if (comesAboutBy == 0) comesAboutBy = side < -kOnCourse ? -1 : 1;
  if (!leadsman.Allows(comesAboutBy)) comesAboutBy = -comesAboutBy;
  Turn(comesAboutBy);
}

void ShipAI::SteerAway(float side, float ahead) {
  if (side > kOnCourse) {
    Turn(-1);
  } else if (side < -kOnCourse || ahead > 0) {
    Turn(1);
  }
}

/// Steers away, but bears off rather than run into the wind.
void ShipAI::Flee(float side, float ahead) {
  const bool pinched = WindAstern(*ship) <= -0.7f * ship->deadAngleCos;
  // The wind takes the place of the enemy's side: wind to starboard at 0.5 gives -0.5, and she
  // bears off to starboard.
  SteerAway(pinched ? -WindAcross(*ship) : side, ahead);
}

/// Lays her broadside to the enemy, but bears off rather than lose her way in the wind's eye. Any sooner, and two ships
/// that both circle would run side by side for minutes.
void ShipAI::BringAbeam(const Bearing& enemy) {
  if (WindAstern(*ship) <= -0.98f * ship->deadAngleCos) {
    SteerAway(-WindAcross(*ship), enemy.ahead);
  } else if (enemy.side * enemy.ahead > 0) {
    // From the starboard bow or the port quarter a turn to port brings the enemy abeam; from the
    // other two, a turn to starboard does.
    Turn(-1);
  } else {
    Turn(1);
  }
}
