/*
 * Registers the mirror's settings and withdraws `enabled` on disabling, unless another instance
 * holds it.
 */
#include "engine/render/WaterMirror.h"

#include "engine/scene/Reflection.h"

COMPONENT(WaterMirror, FIELDS(lines, detailDistance));

void WaterMirror::OnDisabled() {
  if (enabled == this) enabled = nullptr;
}
