#include "sea/hud/Compass.h"

#include "sea/camera/CameraMovement.h"
#include "sea/command/ShipControl.h"
#include "ships/Ship.h"

COMPONENT(Compass, FIELDS(spyglass));
COMPONENT(Compass_Island, FIELDS(target));

namespace {

void TurnCard(Object& card, const Object& heading) {
  card.SetEulerAngles(WithZ(card.EulerAngles(), heading.EulerAngles().y));
}

}  // namespace

void Compass::Update() {
  if (spyglass && CameraMovement::t) {
    TurnCard(*object, *CameraMovement::t);
  } else if (const Ship* ship = ShipControl::GetShip()) {
    TurnCard(*object, *ship->object);
  }
}

void Compass_Island::Update() {
  if (target) TurnCard(*object, *target);
}
