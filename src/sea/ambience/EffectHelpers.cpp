/*
 * Gives effect objects three small behaviours: timed removal, removal when smoke is off, and
 * turning towards the camera.
 */
#include "sea/ambience/EffectHelpers.h"

#include "engine/render/Renderer.h"
#include "sea/camera/CameraMovement.h"
#include "ui/settings/MUI_data.h"

COMPONENT(DeleteTimed, FIELDS(time, hideOnStart));
COMPONENT(RemoveWhenNoSmoke);
COMPONENT(LookAtCamera);

void DeleteTimed::Start() {
  if (hideOnStart) {
    // Only the renderers are switched off; the object itself lives on until its time is up.
    for (Renderer* renderer : object->GetAllInChildren<Renderer>(true)) renderer->Enable(false);
  }
  object->Destroy(time);
}

void RemoveWhenNoSmoke::OnCreated() {
  if (!MUI_data::Get(eCheck::smoke)) object->Destroy();
}

void LookAtCamera::Update() {
  if (CameraMovement::t) object->LookAt(CameraMovement::t->Position());
}
