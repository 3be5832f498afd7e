#include "ships/fittings/Killwater.h"

#include "engine/render/Particles.h"
#include "ships/Ship.h"

COMPONENT(Killwater, FIELDS(bowRight, bowLeft, center, right));

namespace {

constexpr float kLeastSpeed = 0.4f;
constexpr float kFoamPerMetre = 0.5f;
constexpr float kSprayPerFoam = 25;
constexpr float kSpreadPerSpeed = 0.03125f;

}  // namespace

Task Killwater::StartYielded() {
  co_await NextFrame();
  ship = object->Parent() ? object->Parent()->Get<Ship>() : nullptr;
  if (!ship) {
    object->Destroy();
    co_return;
  }
  Object* port = right->object->Clone(object);
  port->SetLocalPosition(port->LocalPosition() * Vec3(-1, 1, 1));
  left = port->Get<Particles>();
}

void Killwater::LateUpdate() {
  if (!ship) return;
  const float heading = object->EulerAngles().y, speed = ship->currentSpeed;
  right->rotation = Vec2(heading);
  left->rotation = Vec2(heading + 180);
  right->speed = Vec2(speed * kSpreadPerSpeed);
  left->speed = -right->speed;

  const float rate = speed < kLeastSpeed ? 0 : kFoamPerMetre * speed;
  right->rate = left->rate = center->rate = rate;
  bowRight->rate = bowLeft->rate = kSprayPerFoam * rate;

  if (const std::optional<Vec3> moved = jump.Track(object->Position()))
    for (Particles* foam : {right, left, center, bowRight, bowLeft}) foam->Shift(*moved);
}
