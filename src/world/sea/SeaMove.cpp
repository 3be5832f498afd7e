/*
 * Advances a clock on real time, heaves and drifts the mesh where the quality allows waves, and
 * runs a small state machine that carries it to the followed ship's tile: the waves sink, the mesh
 * jumps at their lowest, and they rise again.
 */
#include "world/sea/SeaMove.h"

#include "engine/render/Graphics.h"
#include "sea/MatchQueries.h"
#include "sea/camera/CameraMovement.h"
#include "sea/command/ShipControl.h"
#include "ships/Ship.h"
#include "world/quality/Quality.h"
#include "world/weather/Weather.h"

COMPONENT(SeaMove, FIELDS(size, speed));

namespace {

constexpr float kCalmLength = 1.5f, kStormLength = 6;
constexpr float kCalmHeight = 1, kStormHeight = 6;
constexpr float kHeightInJump = 0.3f;
/// Every pattern of `shaders/include/water.glsl` repeats after this.
constexpr float kPatternMetres = 4096;

}  // namespace

Ship* SeaMove::FollowedShip() {
  Ship* ship = ShipControl::GetShip();
  const bool watching = (!ship || !ship->IsAlive()) && IsWatchingMatch();
  return watching ? MultiplayerGame::instance->GetOtherTeamShipToFollow() : ship;
}

void SeaMove::Update() {
  dt = Time::Delta() > 0 ? Time::RealDelta() : 0;
  time += dt;
  if (dt > 0 && Quality::WaterWaves()) Heave();

  switch (jump) {
    case Jump::still:
      if (Ship* ship = FollowedShip()) Follow(*ship);
      break;
    case Jump::sinking:
      yMul = MoveTowards(yMul, kHeightInJump, dt);
      if (yMul > kHeightInJump) break;
      // The ship's tile is the one noted when the sinking began; should she have sailed on since,
      // Follow finds out once the state is back to still.
      MoveToTile();
      jump = Jump::rising;
      break;
    case Jump::rising:
      yMul = MoveTowards(yMul, 1, dt);
      if (yMul >= 1) jump = Jump::still;
      break;
  }
}

/// Late, so that the pattern follows a shift of the world in the frame of the shift.
void SeaMove::LateUpdate() {
  const Vec3 origin = CameraMovement::worldOffset;
  // Wrapping by the pattern's period leaves the picture unchanged and the numbers small enough for
  // a shader's floats: 5000 becomes 904.
  Graphics::globals.SetVector("_SeaOrigin", {Repeat(origin.x, kPatternMetres), Repeat(origin.z, kPatternMetres), 0, 0});
  Graphics::globals.SetFloat("_SeaTime", time);
}

void SeaMove::Heave() {
  const float length = Weather::storm ? kStormLength : kCalmLength;
  const float height = (Weather::storm ? kStormHeight : kCalmHeight) * yMul * (std::sin(time) + 4) / 7;
  object->SetLocalScale({length, height, length});

  // Past a whole tile the drift steps back by one: at 49.99, with a step of 0.02 and a size of 50,
  // it is -49.98, which leaves offsetX at 0.01.
  const float drift = offsetX + dt * speed > size ? dt * speed - size : dt * speed;
  offsetX += drift;
  object->Move(kRight * drift);
}

void SeaMove::Follow(Ship& ship) {
  const Vec3 position = ship.object->Position();
  shipTile = {TruncateToInt(std::round(position.x / size)), TruncateToInt(std::round(position.z / size))};
  // A shift of the world carries the sea off its tile.
  myTile = {RoundToInt((object->Position().x - offsetX) / size), RoundToInt(object->Position().z / size)};
  if (shipTile != myTile) {
    // Only a ship already followed gets the gradual sinking; for a newly chosen one the mesh jumps
    // at once.
    if (prevShip == &ship) {
      jump = Jump::sinking;
    } else {
      MoveToTile();
    }
  }
  prevShip = &ship;
}

void SeaMove::MoveToTile() {
  myTile = shipTile;
  object->SetPosition({offsetX + size * float(myTile.x), 0, size * float(myTile.y)});
}
