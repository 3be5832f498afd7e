#include "ui/layout/MUI_setup_Anchor.h"

#include <utility>

#include "engine/physics/Collider.h"
#include "engine/render/Camera.h"
#include "engine/render/Screen.h"
#include "frame/components/SceneHelpers.h"

COMPONENT(MUI_setup_Anchor, FIELDS(hideOnStart));

namespace {

/// Height over width of the screen that anchors are placed for.
constexpr float kDesignShape = 0.75f;
/// How near the edge an anchor must lie to belong to it, as a part of the camera's size.
constexpr float kEdgeTolerance = 0.05f;
constexpr int kFramesBetweenChecks = 30;

int EdgeOf(const Object& anchor) {
  const Camera* camera = anchor.GetInParents<Camera>();
  if (!camera) return 0;
  const float offset = anchor.Position().x - camera->object->Position().x;
  const float fromEdge = std::abs(offset) - camera->orthographicSize / kDesignShape;
  return std::abs(fromEdge) <= camera->orthographicSize * kEdgeTolerance ? int(Sign(offset)) : 0;
}

Vec4 Sides(const Rect& area) { return {area.x, area.y, area.width, area.height}; }

}  // namespace

void MUI_setup_Anchor::OnCreated() {
  if (hideOnStart) HideMarker(object);
  if (auto* collider = object->Get<SphereCollider>()) collider->DestroyComponent();
  anchorX = EdgeOf(*object);
  localPos = object->LocalPosition();
  NoteScreen();
  UpdatePos(false);
}

void MUI_setup_Anchor::OnEnabled() {
  // The screen may have changed while the window around it was closed, or just before.
  const bool waits = std::exchange(delayUpdatePos, false);
  if (NoteScreen() || waits) UpdatePos(true);
}

void MUI_setup_Anchor::Update() {
  if (++counter < kFramesBetweenChecks) return;
  counter = 0;
  if (NoteScreen()) {
    delayUpdatePos = true;
  } else if (std::exchange(delayUpdatePos, false)) {
    UpdatePos(true);
  }
}

bool MUI_setup_Anchor::NoteScreen() {
  const float ratio = Screen::Aspect() * kDesignShape;
  const Rect safeArea = Screen::SafeArea();
  const bool changed = ratio != currRatio || Sides(safeArea) != Sides(currSafeArea);
  currRatio = ratio;
  currSafeArea = safeArea;
  return changed;
}

void MUI_setup_Anchor::UpdatePos(bool fromChanged) {
  const float width = Screen::Width();
  const float unsafe = anchorX < 0 ? currSafeArea.x : anchorX > 0 ? width - currSafeArea.x - currSafeArea.width : 0;
  object->SetLocalPosition(WithX(localPos, localPos.x * (1 - 2 * std::max(unsafe, 0.0f) / width) * currRatio));
  if (fromChanged) object->Broadcast("ContentsChanged");
}
