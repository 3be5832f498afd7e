/*
 * Drives the foam, bow spray and wash from the ship's speed. The start task finds the ship on the
 * direct parent and clones the port emitter from the starboard one; until then the late update
 * does nothing.
 */
#include "ships/fittings/Killwater.h"

#include "engine/render/Material.h"
#include "engine/render/Particles.h"
#include "ships/Ship.h"

COMPONENT(Killwater, FIELDS(bowRight, bowLeft, center, right, wash));

namespace {

constexpr float kLeastSpeed = 0.4f;
constexpr float kFoamPerMetre = 0.5f;
constexpr float kSprayPerFoam = 25;
constexpr float kSpreadPerSpeed = 0.03125f;
constexpr float kFullWashSpeed = 6;  // metres a second
/// The pattern of the wash repeats after this.
constexpr float kWashPatternMetres = 40;

}  // namespace

Task Killwater::StartYielded() {
  co_await NextFrame();
  ship = object->Parent() ? object->Parent()->Get<Ship>() : nullptr;
  if (!ship) {
    object->Destroy();
    co_return;
  }
  Object* port = right->object->Clone(object);
  // Negating x puts the clone on the opposite side at the same height and length.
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

  // At 4 metres a second the foam rate is 2 and the bow spray 50; below 0.4 both stop.
  const float rate = speed < kLeastSpeed ? 0 : kFoamPerMetre * speed;
  right->rate = left->rate = center->rate = rate;
  bowRight->rate = bowLeft->rate = kSprayPerFoam * rate;

  if (wash) UpdateWash();
  if (const std::optional<Vec3> moved = jump.Track(object->Position()))
    for (Particles* foam : {right, left, center, bowRight, bowLeft}) foam->Shift(*moved);
}

void Killwater::UpdateWash() {
  wash->Enable(ship->IsAlive());
  // Wrapping keeps the number small without a visible jump, as the pattern repeats there: 39.5
  // plus 1 metre becomes 0.5.
  run = Repeat(run + ship->currentSpeed * Time::Delta(), kWashPatternMetres);
  Material& water = *wash->OwnMaterial();
  water.SetFloat("_Run", run);
  water.SetFloat("_Way", Clamp(ship->currentSpeed / kFullWashSpeed, 0.0f, 1.0f));
}
