#include "sea/ambience/Seagull.h"

#include "engine/render/Animation.h"
#include "sea/MatchQueries.h"
#include "sea/command/ShipControl.h"
#include "ships/Ship.h"

COMPONENT(Seagull, FIELDS(anim));

namespace {

constexpr float kScaredSeconds = 60;
constexpr float kTurnRate = 90;                  // Degrees a second.
constexpr float kClimbRate = 10, kSinkRate = 5;  // Metres a second.
constexpr float kHeightSlack = 3;
constexpr float kOutOfSight = 200;  // A height.

}  // namespace

void Seagull::Fire() { fireTimer = Time::Now() + kScaredSeconds; }

bool Seagull::CantFly() { return dark || Time::Now() < fireTimer; }

void Seagull::Start() {
  speed = Random::Range(18.0f, 25.0f);
  lastPos = object->Position();
  if (IsBattleshipsMatch()) object->Destroy();
}

void Seagull::Update() {
  // Whatever has moved the bird since its last frame, as a shift of the world does, moves its target too.
  tPos += WithY(object->Position() - lastPos, 0);
  Fly();
  lastPos = object->Position();
  if (Time::Real() < time) return;

  ChooseTarget();
  time = Time::Real() + float(Random::Range(4, 6));
  gliding = !gliding;
  anim->CrossFade(gliding ? "SeagullFly_ANIM" : "SeagullWingsBeat_ANIM");
}

void Seagull::Fly() {
  const Vec3 away = Normalize(WithY(object->Position() - tPos, 0));
  object->Rotate(0, -kTurnRate * Dot(object->Forward(), away) * Time::Delta(), 0);
  // On the real clock it does not race when the game is sped up; a pause still holds it.
  if (Time::Scale() > 0) object->Move(-object->Right() * (speed * Time::RealDelta()));

  const float height = object->Position().y;
  const float climb = height < tPos.y - kHeightSlack ? kClimbRate : height > tPos.y ? -kSinkRate : 0;
  object->Move(kUp * (climb * Time::Delta()));
}

void Seagull::ChooseTarget() {
  if (const Ship* ship = ShipControl::GetShip()) {
    const float along = 5 * float(Random::Range(-30, 30));
    tPos = ship->object->Position() + Vec3(along, 0, along);
  } else {
    tPos = object->Position() - object->Forward() * 300.0f;
  }
  tPos.y = CantFly() ? kOutOfSight : float(Random::Range(15, 35));
}
