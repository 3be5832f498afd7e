/*
 * Registers the shadow settings and withdraws the shared state on disabling.
 */
#include "engine/render/SunShadows.h"

#include "engine/scene/Reflection.h"

COMPONENT(SunShadows, FIELDS(stillReach, movingReach, closeReach, lowestSun));

void SunShadows::OnDisabled() {
  closeUp = false;
  // Another instance may have taken `enabled` over since, and must keep it.
  if (enabled == this) enabled = nullptr;
}
