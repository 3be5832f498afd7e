/*
 * Merges the group once at the start, then asks every frame whether the camera is far and switches
 * the merged renderer only when the answer changes.
 */
#include "world/meshes/LOD.h"

#include "engine/render/Renderer.h"
#include "sea/camera/CameraMovement.h"
#include "world/meshes/MergeMesh.h"

COMPONENT(LOD);

namespace {
constexpr float kPieceLifeSeconds = 0.1f;
}

void LOD::Start() {
  if (!object->Get<MergeMesh>()) object->Add<MergeMesh>();
  object->Send("MergeMeshNow");
  for (Object* piece : object->Children()) piece->Destroy(kPieceLifeSeconds);
  // Fetched last, because the merge may have only just added it.
  r = object->Get<Renderer>();
}

void LOD::Update() {
  const bool far = CameraMovement::LOD2(object->Position());
  if (far && !hidden) HideChilds();
  if (!far && hidden) ShowChilds();
}

void LOD::HideChilds() {
  r->Enable(false);
  hidden = true;
}

void LOD::ShowChilds() {
  r->Enable(true);
  hidden = false;
}
