// How a ship moves. Her body only carries the velocity that is set here each frame, and what collisions make of it.
#include "engine/physics/Body.h"
#include "engine/physics/Collider.h"
#include "match/MultiplayerGame.h"
#include "ships/Ship.h"
#include "ships/ShipRules.h"
#include "state/Player.h"
#include "state/fleet/Manifest.h"
#include "ui/hints/Message.h"
#include "ui/settings/MUI_data.h"
#include "ui/sound/eSoundFX.h"
#include "ui/text/Trl.h"
#include "world/openworld/OpenWorldGenerator.h"
#include "world/weather/Weather.h"

namespace {

constexpr float kRudderLimit = 60;  // degrees
constexpr float kWheelLimit = 38;   // degrees
constexpr float kRudderRate = 40;   // degrees a second
constexpr float kFurledShare = 0.1f;
constexpr float kLeastSteamThrottle = 0.3f;
constexpr float kTenthKnotsPerSpeed = 19.4385f;

/// Chosen so that a force of (knots / 10)^2 balances the drag at that many knots.
constexpr float kDragDivisor = 26.46531f;
constexpr float kInIronsForce = -0.1f;
// Drag grows with the square of her speed, so these factors change her top speed by their square
// roots: 1.44 gives 1.2 times the speed, 0.16 gives 0.4 and 1.21 gives 1.1.
constexpr float kSailModeForce = 1.44f;
constexpr float kCargoModeForce = 0.16f;
constexpr float kRumForce = 1.21f;
/// Under less canvas than this the crew is taken to be stopping her.
constexpr float kHeaveToSailArea = 0.4f;

constexpr float kStormRiseMetres = 0.5f, kStormPitchDegrees = 4;
constexpr float kStormSeaRate = 0.9f;  // radians a second

constexpr float kIslandTestSeconds = 0.53f;
/// A ship with her sails set strikes the shore, slides back and strikes again.
constexpr float kAgroundSeconds = 4;
constexpr float kAgroundSpeed = 2;             // metres a second
constexpr float kStillSpeed = 1;               // metres a second
constexpr float kSinkingAcceleration = 0.05f;  // metres a second squared
constexpr float kGoneBelow = -20;              // metres

// Tests a point ahead of her about twice a second. In between, the last answer stands in
// islandSpeedMul, by which MeasureSpeed takes the way off her.
void LookForLand(Ship& ship) {
  if (ship.islandSpeedMulTime >= Time::Now()) return;
  const Vec3 position = ship.object->Position();
  // The position spreads the tests of a fleet over several frames.
  ship.islandSpeedMulTime = Time::Now() + kIslandTestSeconds + position.x / 10000;
  const Vec3 bow = position + ship.object->Forward() * ship.sizeV.z * 0.6f;
  ship.islandSpeedMul = OpenWorldGenerator::IsPointOnIsland(bow) ? 0 : 1;
  if (ship.islandSpeedMul == 0) ship.lastAgroundTime = Time::Now();
  // The land may hold her against her sails long after she struck it.
  const bool held = ship.IsControlled() && ship.sailState != eSailState::none && ship.IsAground();
  if (held && !Player::IsInBaseOrTown()) Message::Remind(Trl::Get("tMsgAground"), kIslandTestSeconds * 2);
}

void TrimSails(Ship& ship) {
  const bool full = ship.sailState == eSailState::full;
  ship.sailFold = {float(full || ship.sailState == eSailState::front),
                   float(full || ship.sailState == eSailState::back), float(ship.mode == eShipMode::sail)};
}

void RideAtAnchor(Ship& ship) {
  ship.object->SetEulerAngles(WithY(ship.object->EulerAngles(), Weather::windAngle + 180));
  ship.rb->velocity = kZero;
}

// Starts from what collisions have left of the last velocity, and keeps the part along her bow.
// Steer and MakeWay read the result, so this has to run before them.
void MeasureSpeed(Ship& ship) {
  float measured = Dot(ship.rb->velocity, ship.object->Forward());
  if (ship.clampSpeed > 0) measured = Clamp(measured, -ship.clampSpeed, ship.clampSpeed);
  ship.currentSpeed = Lerp(measured, measured * ship.islandSpeedMul, Time::Delta() * 4);
}

// The rudder eases back to midships by itself. It bites in proportion to her speed between 0.5 and
// 2 metres a second: at 40 degrees and a speed.z of 1 she turns by 3 degrees a second at rest, and
// by 12 from 2 metres a second upwards.
void Steer(Ship& ship) {
  ship.stern = Lerp(ship.stern, 0, Time::Delta());
  const float byRudder = Clamp(ship.currentSpeed, 0.5f, 2) * 0.15f * ship.speed.z * ship.stern;
  const float bySails = ship.GetSailTurnPower() * 110 / ship.sizeV.z;
  ship.turnSpeed = byRudder + bySails;
  ship.object->Rotate(0, ship.turnSpeed * Time::Delta(), 0);
}

/// 1 with her bow in the wind's eye, and -1 when she runs before it.
float Headwind(const Ship& ship) { return -Dot(Weather::windDir, ship.object->Forward()); }

float SailForce(const Ship& ship, float headwind) {
  if (headwind >= ship.deadAngleCos) return kInIronsForce;
  // Falls from 1 with the wind abeam to 0 at the edge of the dead angle. With deadAngleCos at 0.8
  // and a headwind of 0.4 it is 0.5, whose fourth power takes her a sixteenth of the way from
  // speed.y to speed.x. The return above ensures that deadAngleCos is positive wherever it
  // divides.
  const float freedom = headwind < 0 ? 1 : 1 - headwind / ship.deadAngleCos;
  const float knots = Lerp(ship.speed.y, ship.speed.x, Square(Square(freedom)));
  float force = Square(Weather::windStrength * 0.1f * knots) * ship.GetSailArea() * ship.SailCondition();
  if (ship.mode == eShipMode::sail) force *= kSailModeForce;
  if (ship.mode == eShipMode::cargo) force *= kCargoModeForce;
  if (ship.usesRum) force *= kRumForce;
  return force;
}

void WarnInIrons(const Ship& ship, float headwind) {
  const bool deepInNoGoZone = headwind >= ship.deadAngleCos + (1 - ship.deadAngleCos) * 0.75f;
  if (deepInNoGoZone && ship.sailState != eSailState::none && ship.steamSpeed == 0) {
    ShipRules::Call(ship, eSoundFX::in_irons);
  }
}

float Drag(const Ship& ship) {
  const float hullDrag = Square(ship.currentSpeed) / kDragDivisor;
  // Negative, so that it pushes her ahead against her sternway. In irons the two forces balance at
  // about 0.8 metres a second astern.
  if (ship.currentSpeed < 0) return -4 * hullDrag;
  const float drag = hullDrag + std::abs(ship.stern * 0.002f);
  if (ship.GetSailArea() >= kHeaveToSailArea) return drag;
  // The fixed 0.25 brings her to a stop, which a drag that fades with her speed would not. The
  // player's slider counts too: full sails at 0.3 are an area of 0.3, and she heaves to.
  return (drag * 1.4f + 0.25f) * (ship.manifest->upgrade.Has(eUpgrade::stop) ? 3.0f : 1.0f);
}

void MakeWay(Ship& ship) {
  const Vec3 forward = ship.object->Forward();
  const float headwind = Headwind(ship);
  WarnInIrons(ship, headwind);
  ship.windForce = SailForce(ship, headwind);
  // Any sail that is set also keeps a ship in irons from drifting astern.
  if (ship.GetSailArea() > 0) {
    // Wind and steam do not add up; the stronger one drives her. A steamSpeed of 8 gives 0.64, the
    // drag at about 8 knots.
    ship.windForce = std::max(ship.windForce, Square(ship.steamSpeed) * 0.01f);
  }
  ship.drag = Drag(ship);
  ship.newSpeed = ship.currentSpeed + (ship.windForce - ship.drag) * Time::Delta();

  if (ship.updateFromNet) {
    if (ship.isMultiplayerPaused) return;
    ship.posFromNet += forward * ship.newSpeed * Time::Delta();
  }
  ship.rb->velocity = forward * ship.newSpeed;
}

/// Lifts her over the seas of a storm, and returns by how much she dips her bow: she climbs each one bow first.
float RideSeas(Ship& ship) {
  const float sea = kStormSeaRate * ship.timeOffset;
  ship.hull->SetLocalPosition(WithY(ship.hull->LocalPosition(), kStormRiseMetres * std::sin(sea)));
  return -kStormPitchDegrees * std::cos(sea);
}

void HeelAndPitch(Ship& ship) {
  const float dt = Time::Delta();
  // The swell keeps its pace at any game speed.
  if (dt > 0) ship.timeOffset += Time::RealDelta();
  const float lean =
      ship.GetSailArea() * Dot(Weather::windDir, ship.object->Right()) - 0.01f * ship.turnSpeed * ship.currentSpeed;
  const float swell = std::sin(ship.timeOffset) * (1 - std::abs(lean));
  // The pull back to upright grows with the square of the heel. The cap at 1 keeps a long frame
  // from throwing her over to the other side.
  ship.pitch -= std::min(dt * ship.pitchMul * std::abs(ship.pitch), 1.0f) * ship.pitch;
  ship.pitch += dt * (10 * lean + 4 * swell) * -5 / ship.sizeV.x;

  const Vec3 position = ship.object->Position();
  if (position.y != ship.startPos.y) ship.object->SetPosition(WithY(position, ship.startPos.y));

  const float wave = std::sin(0.01f * ship.currentSpeed + 0.82f * ship.timeOffset);
  const float nod = wave * ship.pitchMul * 400 / std::max(ship.sizeV.z, 18.0f);
  Vec3 angles{nod, ship.hull->LocalEuler().y, ship.pitch};
  if (Weather::storm && !MultiplayerGame::instance) {
    // This changes the angles shown and not ship.pitch, so the tripled roll does not build up from
    // frame to frame.
    angles.z *= 3;
    if (!ship.anchored) angles.x += RideSeas(ship);
  }
  ship.hull->SetLocalEuler(angles);
}

void GoDown(Ship& ship) {
  const float dt = Time::Delta();
  ship.currentSpeed = Lerp(ship.currentSpeed, 0, dt * 0.3f);
  // This is 1 on an even keel and 0 on her beam ends, so her roll slows as she goes over and ends
  // there. The hull alone turns; the object, along whose axes she moves, keeps its attitude.
  if (const float upright = ship.hull->Up().y; upright > 0) {
    ship.hull->Rotate(0, 0, upright * dt * 5 * float(ship.sinkingRotation));
    ship.hull->Rotate(upright * dt, 0, 0);
  }
  // From rest at the surface she needs about 28 seconds to reach kGoneBelow.
  ship.sinkingSpeed += dt * kSinkingAcceleration;
  if (ship.sinkingHitGround && !ship.sinkingDisabledColl) {
    ship.sinkingDisabledColl = true;
    Ship::DisableSinkingCollision(*ship.object);
  }

  if (ship.object->Position().y > kGoneBelow) {
    ship.rb->velocity = ship.object->Forward() * ship.currentSpeed - ship.object->Up() * ship.sinkingSpeed;
    return;
  }
  ship.Remove();
  if (MultiplayerGame::instance) MultiplayerGame::instance->OnDestroyedShip(&ship);
}

}  // namespace

void Ship::Update() {
  LookForLand(*this);
  if (!IsAlive()) return GoDown(*this);

  TrimSails(*this);
  if (anchored) {
    RideAtAnchor(*this);
  } else {
    MeasureSpeed(*this);
    if (updateFromNet) {
      // FollowOwner takes the place of Steer for a copy. MakeWay still runs for her, since it
      // carries posFromNet onward.
      FollowOwner();
    } else {
      Steer(*this);
    }
    MakeWay(*this);
  }
  HeelAndPitch(*this);
}

// Advancing steps through the states by their numbers and goes from back to none. Otherwise the
// sails toggle: full becomes none, and anything else becomes full.
void Ship::ChangeSailState(bool advanced) {
  if (advanced) {
    sailState = sailState == eSailState::back ? eSailState::none : eSailState(int(sailState) + 1);
  } else {
    sailState = sailState == eSailState::full ? eSailState::none : eSailState::full;
  }
}

float Ship::GetSailFold(int back) const { return std::min(sailFold[size_t(back)] + kFurledShare, 1.0f); }

float Ship::GetLowerSailFold() const { return std::min(sailFold[2] + kFurledShare, 1.0f); }

float Ship::GetSailArea() const {
  const float area = (sailFold[0] + sailFold[1]) * 0.5f;
  if (!IsControlled()) return area;
  const float throttle = MUI_data::GetFloat(eSlider::shipSpeed);
  // Steam needs some sail area to work in MakeWay, so the least throttle keeps a steamer moving
  // with the slider at zero.
  return area * (steamSpeed > 0 ? std::max(throttle, kLeastSteamThrottle) : throttle);
}

// A single sail turns her and two balance out. With the wind blowing towards her right, the front
// sail alone swings her bow to the right, and the back sail alone to the left.
float Ship::GetSailTurnPower() const {
  const float imbalance = sailFold[0] - sailFold[1];
  return Dot(Weather::windDir, object->Right()) > 0 ? imbalance : -imbalance;
}

bool Ship::IsAground() const { return currentSpeed < kAgroundSpeed && Time::Now() - lastAgroundTime < kAgroundSeconds; }

bool Ship::IsInIrons() const {
  return sailState != eSailState::none && currentSpeed < kStillSpeed && Headwind(*this) >= deadAngleCos;
}

// Called every frame, this settles near 40 degrees, where Steer eases back as much as is added
// here.
void Ship::SternRight() { SternAdd(kRudderRate); }

void Ship::SternLeft() { SternAdd(-kRudderRate); }

void Ship::SternAdd(float degreesPerSecond) {
  stern = Clamp(stern + degreesPerSecond * Time::Delta(), -kRudderLimit, kRudderLimit);
}

void Ship::SetStern(float degrees) { stern = Clamp(degrees, -kWheelLimit, kWheelLimit); }

void Ship::PushTo(Vec3 velocity) { object->Move(WithY(velocity, 0) * Time::Delta()); }

// In tenths of a knot: 5.144 metres a second give about 100.
float Ship::GetSpeedKN() const { return currentSpeed * kTenthKnotsPerSpeed; }

std::string Ship::GetSpeedKNString() const {
  const int tenths = TruncateToInt(GetSpeedKN());
  if (tenths == 0) return "0";
  // The sign is written separately because -5 tenths divide to a plain 0; they come out as "-0.5".
  return fmt::format("{}{}.{}", tenths < 0 ? "-" : "", std::abs(tenths / 10), std::abs(tenths % 10));
}

// Positive multiples of 360 give 360 and not 0, while 0 and negative multiples give 0.
float Ship::NormalizeAngle(float degrees) {
  const float rest = std::fmod(degrees, 360.0f);
  return rest < 0 || (rest == 0 && degrees > 0) ? rest + 360 : rest;
}

float Ship::NormalizeAngle180(float degrees) {
  const float rest = std::fmod(degrees, 360.0f);
  return rest < -180 ? rest + 360 : rest > 180 ? rest - 360 : rest;
}

// The shorter way round from a2 to a1, with its sign: 10 and 350 give 20, 350 and 10 give -20.
float Ship::AngleDifference(float a1, float a2) { return NormalizeAngle180(NormalizeAngle(a1) - NormalizeAngle(a2)); }

void Ship::DisableSinkingCollision(Object& root) {
  root.SetLayerOfTree(0);
  // The default layer meets islands too, and the wreck has to slip through this one.
  for (Collider* collider : root.GetAllInChildren<Collider>()) collider->Enable(false);
}
