/*
 * Adds the wind to the emitters once, at the start, so a later change of wind does not reach them.
 * After that it compares the world's offset with the last one seen and shifts the particles by the
 * difference.
 */
#include "sea/weapons/Windborne.h"

#include "engine/render/Particles.h"
#include "sea/camera/CameraMovement.h"
#include "world/weather/Weather.h"

COMPONENT(Windborne, FIELDS(drift));

void Windborne::Start() {
  worldOffset = CameraMovement::worldOffset;
  for (Particles* emitter : object->GetAllInChildren<Particles>()) {
    // What lies on the water stays where it fell.
    if (emitter->facing != ParticleFacing::flat) emitter->wind += Weather::windDir * Weather::windStrength * drift;
  }
}

void Windborne::LateUpdate() {
  if (worldOffset == CameraMovement::worldOffset) return;
  for (Particles* emitter : object->GetAllInChildren<Particles>()) {
    // Particles outside world space are left alone.
    if (emitter->worldSpace) emitter->Shift(CameraMovement::worldOffset - worldOffset);
  }
  worldOffset = CameraMovement::worldOffset;
}
