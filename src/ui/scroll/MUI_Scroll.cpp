/*
 * Keeps a panel's local position inside a box around a centre, and turns drags, jumps and zooms
 * into moves within it. MoveTo is the common end of these moves: it scales the travel by the
 * panel's own scale and clamps. The limits come from `size`, halved once in SetUp, or from
 * CalculateLimits, which measures the contents again when the screen's checksum changes. Public
 * methods that use the limits run SetUp first, so they may be called before the component is
 * created. Zooming scales the position along with the object, then has the scroll clamp itself
 * again.
 */
#include "ui/scroll/MUI_Scroll.h"

#include <utility>

#include "engine/input/Input.h"
#include "engine/render/Camera.h"
#include "engine/render/Renderer.h"
#include "engine/render/Screen.h"
#include "frame/components/SceneHelpers.h"
#include "ui/input/MUI_Input.h"
#include "ui/layout/MUI_Screen.h"
#include "ui/settings/MUI_data.h"

COMPONENT(MUI_Scroll, FIELDS(size, startOffset, autoCalcSize, speed, resetOnDisable, scaleSpeed, useBoundary, boundary),
          MESSAGES(ResetScroll, ClampScroll, UpdateZoom, ScrollToBottom, DisableScroll, SetSize, SetSizeMinY,
                   SetOffset));
COMPONENT(MUI_zoom, FIELDS(hideOnStart, min, max, mid, speed), MESSAGES(SetZoom));

namespace {

/// The change of scale for one unit of the zoom gesture.
constexpr float kZoomStep = 0.1f;

// Needs a camera, so callers test `pCamera` first. The box has no depth.
Bounds UiView() {
  const Camera* camera = MUI_Input::pCamera;
  return Bounds::FromCenter(camera->object->Position(), Vec3(MUI_Scroll::GetFrustrumSizeAt(camera), 0));
}

/// The travel that brings an overhang on screen, with one UI unit to spare unless it is slight.
float TravelFor(float overhang) {
  const float unit = MUI_data::scale;
  // With a unit of 1, an overhang of 0.4 gives 0.4, one of 0.6 gives 1.6, and contents that end
  // inside the view give 0.
  return overhang > unit / 2 ? overhang + unit : std::max(overhang, 0.0f);
}

}  // namespace

Vec2 MUI_Scroll::GetFrustrumSizeAt(const Camera* camera) {
  if (!camera->orthographic) Log::Error("Cam not orthographic");
  // `orthographicSize` is half the height: 5 at an aspect of 1.6 gives 16 by 10.
  return 2 * camera->orthographicSize * Vec2(Screen::Aspect(), 1);
}

void MUI_Scroll::SetUp() {
  // A second run would halve `size` again and take a scrolled position for the original one.
  if (std::exchange(initialized, true)) return;
  orgSize = size;
  sizeMin = sizeMax = size /= 2;
  orgPos = object->LocalPosition();
  center = Vec2(orgPos) + startOffset;
}

void MUI_Scroll::Start() {
  if (!started) ResetScroll();
}

void MUI_Scroll::OnDisabled() {
  UpdateCount();
  if (resetOnDisable) ResetScroll();
}

void MUI_Scroll::Update() {
  if (autoCalcSize && MUI_Input::pCamera && lastAutoCalcChecksum != MUI_Screen::Checksum()) CalculateLimits();
  if (MUI_Input::drag && !MUI_Input::moveSlider && !scrollDisabled) FollowDrag();
}

void MUI_Scroll::UpdateCount() {
  const bool counts = IsActiveAndEnabled() && (size.x > 0 || size.y > 0);
  // Adds 1, 0 or -1, so repeated calls in the same state do not count this area twice.
  activeScrollsCnt += int(counts) - int(activeScrollSet);
  activeScrollSet = counts;
}

void MUI_Scroll::FollowDrag() {
  const Vec2 pointer = Input::MousePosition() / Screen::Size();
  const bool inside =
      pointer.x >= boundary.x && pointer.y >= boundary.y && pointer.x <= boundary.z && pointer.y <= boundary.w;
  if (useBoundary && !inside) return;
  // With a speed of 5 and a height of 1000, a drag of 200 moves the panel by 1; with `scaleSpeed`
  // and a UI scale of 0.5, by 2.
  const float unitsPerPixel = speed / MUI_Screen::height() / (scaleSpeed ? MUI_data::scale : 1);
  MoveTo(Vec2(object->LocalPosition()) + MUI_Input::vDrag * unitsPerPixel);
}

void MUI_Scroll::MoveTo(Vec2 localPosition) {
  SetUp();
  const Vec2 scale = object->LocalScale();
  // The limits follow the zoom: a travel of 4 at scale 1.5 allows 6.
  const Vec2 low = center - sizeMin * scale;
  const Vec2 high = center + sizeMax * scale;
  // The leading `::` is needed, since the member Clamp hides the global function.
  object->SetLocalPosition(
      {::Clamp(localPosition.x, low.x, high.x), ::Clamp(localPosition.y, low.y, high.y), object->LocalPosition().z});
}

void MUI_Scroll::SetSize(Vec2 fullTravel) {
  SetUp();
  sizeMin = sizeMax = size = fullTravel / 2.0f;
  UpdateCount();
}

void MUI_Scroll::SetSizeMinY(float travel) {
  SetUp();
  sizeMin.y = travel;
}

void MUI_Scroll::SetOffset(Vec2 offset) {
  SetUp();
  startOffset = offset;
  // Also drops a lower limit that SetSizeMinY had set.
  sizeMin = sizeMax = size;
}

void MUI_Scroll::ResetOrgPos(Vec3 position) {
  // Has to come first, or a later SetUp would overwrite the new position.
  SetUp();
  orgPos = position;
}

void MUI_Scroll::ResetScroll() {
  SetUp();
  center = Vec2(orgPos) + startOffset;
  started = true;
  object->SetLocalPosition(orgPos);
  Clamp();
}

void MUI_Scroll::Clamp() { MoveTo(object->LocalPosition()); }

void MUI_Scroll::ClampScroll() { started ? Clamp() : ResetScroll(); }

void MUI_Scroll::ScrollTo(float x, float y) {
  ClampScroll();
  MoveTo({-x, -y});
}

void MUI_Scroll::ScrollToBottom() {
  ClampScroll();
  MoveTo({object->LocalPosition().x, center.y + sizeMax.y * object->LocalScale().y});
}

float MUI_Scroll::GetPosYScaled() {
  SetUp();
  const float reach = sizeMin.y * object->LocalScale().y;
  // Maps the travel to 0..1: with the centre at 0 and a reach of 4, a height of 2 gives 6 / 8 =
  // 0.75. Without travel it is 0, which avoids dividing by zero.
  return reach > 0 ? (object->LocalPosition().y - center.y + reach) / (2 * reach) : 0;
}

void MUI_Scroll::SetPosYScaled(float fraction) {
  SetUp();
  const float reach = sizeMin.y * object->LocalScale().y;
  if (reach > 0) MoveTo({object->LocalPosition().x, center.y + (2 * fraction - 1) * reach});
}

void MUI_Scroll::EnsureVisibleY(const Bounds& worldBounds) {
  if (!MUI_Input::pCamera) return;
  const Bounds view = UiView();
  const auto shift = [this](float worldDistance) {
    // The UI scale turns world into local distance: 1.5 above the view at a scale of 0.5 lowers
    // the panel by 3.
    MoveTo(object->LocalPosition() + kUp * (worldDistance / MUI_data::scale));
  };
  if (worldBounds.max.y > view.max.y) shift(view.max.y - worldBounds.max.y);
  if (worldBounds.min.y < view.min.y) shift(view.min.y - worldBounds.min.y);
}

void MUI_Scroll::CalculateLimits() {
  lastAutoCalcChecksum = MUI_Screen::Checksum();
  // Undoes the player's scrolling before measuring, since the overhangs depend on where the panel
  // stands.
  ResetScroll();
  Bounds contents{object->Position(), object->Position()};
  for (const Renderer* renderer : object->GetAllInChildren<Renderer>()) {
    if (renderer->IsEnabled()) contents.Enclose(renderer->WorldBounds());
  }

  const Bounds view = UiView();
  const Vec3 scale = object->WorldScale();
  for (const int axis : {0, 1}) {
    const bool free = orgSize[axis] != 0;
    // What sticks out at the top or right needs travel down or left, hence `sizeMin`. Dividing by
    // the world scale makes up for MoveTo multiplying by the local one.
    sizeMin[axis] = free ? TravelFor(contents.max[axis] - view.max[axis]) / scale[axis] : 0;
    sizeMax[axis] = free ? TravelFor(view.min[axis] - contents.min[axis]) / scale[axis] : 0;
  }
  size = sizeMin + sizeMax;
  startOffset = {};
  ResetScroll();
  UpdateCount();
}

void MUI_zoom::OnCreated() {
  if (hideOnStart) HideMarker(object);
}

void MUI_zoom::Start() {
  if (mid != 1) SetZoom(mid);
}

void MUI_zoom::Update() {
  if (MUI_Input::zoom) SetZoom(object->LocalScale().x + MUI_Input::zoomVal * speed * kZoomStep);
}

void MUI_zoom::SetZoom(float zoom) {
  zoom = Clamp(zoom, min, max);
  const Vec3 position = object->LocalPosition();
  // Uses the old scale, so it must precede SetLocalScale. Going from 1 to 1.5 moves (4, 2) to (6,
  // 3), which keeps the parent's origin fixed on the panel.
  object->SetLocalPosition(WithZ(position * (zoom / object->LocalScale().x), position.z));
  object->SetLocalScale(Vec3(zoom));
  if (auto* scroll = object->Get<MUI_Scroll>()) scroll->UpdateZoom();
}
