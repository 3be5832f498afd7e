/*
 * Turns compass cards by copying an object's yaw into the card's roll, and remembers in the
 * preferences whether the wind dial is open.
 */
#include "sea/hud/Compass.h"

#include "engine/services/Prefs.h"
#include "sea/camera/CameraMovement.h"
#include "sea/command/ShipControl.h"
#include "ships/Ship.h"

COMPONENT(Compass, FIELDS(spyglass));
COMPONENT(Compass_Island, FIELDS(target));
COMPONENT(CompassDrawer, FIELDS(dial, openButton));

namespace {

constexpr const char* kOpenKey = "CompassOpen";

void TurnCard(Object& card, const Object& heading) {
  card.SetEulerAngles(WithZ(card.EulerAngles(), heading.EulerAngles().y));
}

}  // namespace

void Compass::Update() {
  // Without a camera the card falls back to the ship's heading, and with neither it keeps its last
  // turn.
  if (spyglass && CameraMovement::t) {
    TurnCard(*object, *CameraMovement::t);
  } else if (const Ship* ship = ShipControl::GetShip()) {
    TurnCard(*object, *ship->object);
  }
}

void Compass_Island::Update() {
  if (target) TurnCard(*object, *target);
}

void CompassDrawer::Start() {
  open = Prefs::GetInt(kOpenKey) != 0;
  SetActive(dial, open);
  SetActive(openButton, !open);
}

void CompassDrawer::Update() {
  // The dial is switched from elsewhere; this compares it with the remembered state, so the
  // preferences are written on a change and not each frame.
  if (!dial || dial->IsActiveSelf() == open) return;
  open = !open;
  Prefs::SetInt(kOpenKey, open ? 1 : 0);
  Prefs::Save();
}
