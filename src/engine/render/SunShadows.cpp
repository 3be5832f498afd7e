#include "engine/render/SunShadows.h"

#include "engine/scene/Reflection.h"

COMPONENT(SunShadows, FIELDS(stillReach, movingReach, lowestSun));

void SunShadows::OnDisabled() {
  if (enabled == this) enabled = nullptr;
}
