/*
 * Times the engine's frames in a battle of 40 ships with twelve colliders each, 400 flying balls
 * and 4,000 idle button colliders. Measure builds the scene, then for 600 frames steers the ships,
 * fires fallen balls again and times one engine step. The reported figure is the median.
 */
#include "engine/physics/Physics.h"

#include "Bench.h"
#include "engine/Engine.h"

namespace {

constexpr int kShips = 40;
constexpr int kZonesOfAShip = 12;
constexpr int kBalls = 400;
constexpr int kButtons = 4000;

Object* Make(const char* layer, Vec3 position, Object* parent = nullptr) {
  Object* object = Object::Create(layer, parent);
  object->SetLayer(Layers::Index(layer));
  object->SetLocalPosition(position);
  return object;
}

Object* MakeShip(int number) {
  Object* ship = Make("Ships", Vec3(number % 8, 0, number / 8) * 45.0f);
  Body* body = ship->Add<Body>();
  body->freezeHeight = body->freezeRotation = true;
  Object* hull = Make("Ships", kZero, ship);
  for (int i = 0; i < kZonesOfAShip; ++i) {
    // The first two zones are solid hull boxes, end to end from z -14 to 14. The other ten are
    // thin triggers at heights 8, 14 and 20, from z -9 to 9.
    const bool isSail = i >= 2;
    auto* zone =
        Make("Ships", isSail ? Vec3(0, 8 + i % 3 * 6, i * 2 - 13) : Vec3(0, 0, i * 14 - 7), hull)->Add<BoxCollider>();
    zone->SetSize(isSail ? Vec3(14, 6, 0.5f) : Vec3(8, 6, 14));
    zone->trigger = isSail;
  }
  return ship;
}

// Puts the ball at height 3, within 150 of about the middle of the fleet, and sends it off at
// speed 100 with a random bearing. The ball must have its Body already.
void Fire(Object& ball) {
  ball.SetPosition(Vec3(160, 3, 90) + WithY(Random::InsideUnitSphere(), 0) * 150.0f);
  ball.Require<Body>().velocity = Euler(-6, Random::Range(0.0f, 360.0f), 0) * kForward * 100.0f;
}

/// A crowded battle, with the colliders of all the screens in the same scene.
void Measure() {
  for (int i = 0; i < kButtons; ++i) Make("MUI", Vec3(i % 64, i / 64, 0))->Add<BoxCollider>();
  std::vector<Object*> ships, balls;
  for (int i = 0; i < kShips; ++i) ships.push_back(MakeShip(i));
  for (int i = 0; i < kBalls; ++i) {
    balls.push_back(Make("Shots", kZero));
    balls.back()->Add<Body>();
    balls.back()->Add<SphereCollider>()->trigger = true;
    Fire(*balls.back());
  }

  std::vector<double> frames;
  for (int frame = 0; frame < 600; ++frame) {
    for (int i = 0; Object * ship : ships) {
      // The turn is between -0.2 and 0.2 degrees a frame, depending on the ship, so the velocity
      // below is set anew to follow the bow.
      ship->Rotate(0, float(i++ % 5 - 2) * 0.1f, 0);
      ship->Child(0)->SetLocalEuler({0, 0, 4 * std::sin(Time::Now())});
      ship->Require<Body>().velocity = ship->Forward() * 6.0f;
    }
    for (Object* ball : balls)
      if (ball->Position().y < 0) Fire(*ball);
    // Only the step is timed, not the steering above.
    frames.push_back(Bench::TimeFrames(1).front());
  }
  Bench::Report("physics_battle_ms", Bench::Percentile(frames, 0.5), "ms");
}

const bool kRegistered = Bench::Add("physics", App::Display::none, Measure);

}  // namespace
