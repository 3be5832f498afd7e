/*
 * Shows part of a container through a window by writing the window's limits into the materials and
 * cutting the box colliders to it. Drags and the wheel act in `Update`, through `Scroll` and
 * `MoveContainer`, which clamps the position. Other requests set flags for `LateUpdate`, which
 * first settles the height, then remeasures, and then resets or reveals, since each step needs the
 * results of the one before. `clipArea` is in world units while `scrollMargin` and `scrollSize`
 * are in the parent's, so `UI::ParentScale` stands wherever the two meet.
 */
#include "ui/scroll/MUI_ClippedScroll.h"

#include <utility>

#include "engine/input/Input.h"
#include "engine/physics/Physics.h"
#include "engine/render/Camera.h"
#include "engine/render/Renderer.h"
#include "ui/UI.h"
#include "ui/buttons/MUI_click_Effect.h"
#include "ui/conditions/ShowGameCondition.h"
#include "ui/input/MUI_Input.h"
#include "ui/layout/MUI_Screen.h"

COMPONENT(MUI_ClippedScroll,
          FIELDS(scrollSize, useBoundary, container, scrollbarVert, scrollbarHorz, clipBkgToScreen,
                 resetScrollPositionOnEnable, clipScreenBottomMargin),
          MESSAGES(ContentsChanged, ResetPosition, FreezeScroll, AutoAdjustToContents));
COMPONENT(MUI_ClippedScroll_Bar, MESSAGES(Down, Up, Click));

namespace {

/// As a part of the bar's full length.
constexpr float minScrollbarSize = 0.2f;
constexpr float mouseWheelSpeed = 5;
constexpr float kSmallestWheelTurn = 0.1f;
/// World units left free after the last item.
constexpr float boundsMarginX = 0.1f;
constexpr float boundsMarginY = 0.1f;
constexpr float kSmallestRange = 0.001f;
constexpr float kSmallestHeight = 1;
/// A list whose size changes by less than this stays scrolled where it was.
constexpr float kSameSize = 0.1f;
constexpr float kUnclippedSize = 200;
/// Whatever lies this many UI units nearer than a list belongs to another window.
constexpr float kWindowDepth = 3.5f;

// Writes to the renderer's own material, so that other objects sharing the original are not
// clipped along with it.
void SetClip(Renderer& renderer, const Bounds& area) {
  for (int slot = 0; slot < renderer.MaterialCount(); ++slot) {
    if (!renderer.SharedMaterial(slot)) continue;
    Material& material = *renderer.OwnMaterial(slot);
    material.SetFloat("_ClipMinX", area.min.x);
    material.SetFloat("_ClipMaxX", area.max.x);
    material.SetFloat("_ClipMinY", area.min.y);
    material.SetFloat("_ClipMaxY", area.max.y);
  }
}

// The limits are widened, not removed: an item at x 10 is drawn from -90 to 110, counted from
// where it stands at the time of the call.
void Unclip(const Object& item) {
  auto* renderer = item.Get<Renderer>();
  if (renderer && renderer->SharedMaterial() && renderer->SharedMaterial()->Has("_ClipMinX")) {
    SetClip(*renderer, Bounds::FromCenter(item.Position(), Vec3(kUnclippedSize)));
  }
}

void Raise(Object* item, float distance) {
  if (item) item->SetLocalPosition(item->LocalPosition() + kUp * distance);
}

void SetLength(Object& panel, int axis, float length) {
  Vec3 scale = panel.LocalScale();
  scale[axis] = length;
  panel.SetLocalScale(scale);
  panel.Send("Calculate");
}

// A panel scales about its centre, so that moves first, while the old height can still be read:
// from 4 to 6 it goes down by 1 and the top stays put.
void SetHeightOfPanelKeepingTop(Object& panel, float height) {
  Raise(&panel, (panel.LocalScale().y - height) / 2);
  SetLength(panel, 1, height);
}

/// Something else has made the object unclickable, and the list must not undo that.
bool IsSwitchedOff(const Object& item) {
  const auto* renderer = item.Get<Renderer>();
  const auto* effect = item.Get<MUI_click_Effect>();
  const auto* condition = item.GetInParents<ShowGameCondition>();
  return (renderer && !renderer->IsEnabled()) || (effect && effect->IsDisabled()) ||
         (condition && !condition->IsShown());
}

}  // namespace

// ---- Life ----

void MUI_ClippedScroll::OnCreated() {
  if (!container) {
    Log::Error("container is null");
  } else if (Vec2(container->LocalPosition()) != Vec2(0) || Vec2(container->LocalScale()) != Vec2(1)) {
    Log::Error("container x,y must be 0 and scale must be 1");
  }
  if (Vec2(object->LocalScale()) != Vec2(1)) Log::Error("scroll main object scale must be 1");
  // Read before `MeasureAxis` first shortens a thumb; later lengths are fractions of this one. An
  // axis without a bar gets 0.
  for (const int axis : {0, 1}) fullBarLength[axis] = Bar(axis) ? Bar(axis)->LocalScale()[axis] : 0;
  scrollSizeOrg = scrollSize;
}

void MUI_ClippedScroll::OnEnabled() {
  enabledScrolls.push_back(this);
  changedContents = true;
  if (resetScrollPositionOnEnable) resetScrollPos = true;
}

void MUI_ClippedScroll::OnDisabled() {
  std::erase(enabledScrolls, this);
  // A thumb held while the list is switched off must not still be held when it comes back.
  heldBar.reset();
}

void MUI_ClippedScroll::Update() {
  if (std::exchange(lastScreenSizeChecksum, MUI_Screen::Checksum()) != MUI_Screen::Checksum()) {
    doClipBkgToScreen = changedContents = true;
  }
  if (freezeScroll || !HaveClippedContents()) return;
  FollowDrag();
  FollowWheel();
}

void MUI_ClippedScroll::LateUpdate() {
  if (!container) return;
  // Kept from before the fitting, which may change the size and puts the container back at the
  // origin.
  const Vec2 sizeBefore = scrollSize;
  const Vec2 positionBefore = container->LocalPosition();
  if (std::exchange(autoAdjustToContents, false)) FitToContents();
  if (std::exchange(doClipBkgToScreen, false)) ClipBackgroundToScreen();

  // The materials hold world limits, so a list that has itself moved must be measured again even
  // if its items are the same.
  const Bounds window = WindowBounds();
  if (std::exchange(changedContents, false) || window.min != clipArea.min || window.max != clipArea.max) {
    Remeasure();
    // With the size practically unchanged, this undoes the fitting's return to the origin, so a
    // refreshed list does not jump. After a real change the container stays where the fitting left
    // it. Either position is clamped to the new limits.
    MoveContainer(Distance(sizeBefore, scrollSize) < kSameSize ? positionBefore : Vec2(container->LocalPosition()));
  }
  if (std::exchange(resetScrollPos, false)) ResetPosition();
  if (const auto wanted = std::exchange(toReveal, std::nullopt)) {
    // The smaller of what is hidden below and the room left above. In a window from 0 to 10,
    // contents from -3 to 2 scroll by 3; contents from -12 to 3 scroll by 7, where their top meets
    // the window's.
    const float hidden = std::min(clipArea.min.y - wanted->min.y, clipArea.max.y - wanted->max.y);
    if (hidden > 0) Scroll(0, hidden / UI::ParentScale(*object).y);
  }
}

// ---- Requests and questions ----

void MUI_ClippedScroll::ContentsChanged() {
  changedContents = true;
  if (autoAdjustToContentsAfterChanges) autoAdjustToContents = true;
}

void MUI_ClippedScroll::AutoAdjustToContents(bool adjustAfterChanges) {
  autoAdjustToContents = true;
  autoAdjustToContentsAfterChanges = adjustAfterChanges;
}

// The lowest y allowed is the start of the list, since scrolling down raises the container.
void MUI_ClippedScroll::ResetPosition() { MoveContainer(scrollMargin.min); }

void MUI_ClippedScroll::Scroll(float x, float y) {
  if (container) MoveContainer(Vec2(container->LocalPosition()) + Vec2(x, y));
}

bool MUI_ClippedScroll::HaveClippedContents() const {
  const Vec3 range = scrollMargin.Size();
  return range.x > kSmallestRange || range.y > kSmallestRange;
}

bool MUI_ClippedScroll::IsScreenPointInClipArea(Vec2 point) const {
  if (!MUI_Input::pCamera) return false;
  // The start of the ray stands for its whole length, which holds for an orthographic camera
  // looking along z.
  const Vec3 world = MUI_Input::pCamera->ScreenPointToRay(point).origin;
  return world.x >= clipArea.min.x && world.x <= clipArea.max.x && world.y >= clipArea.min.y &&
         world.y <= clipArea.max.y;
}

// Goes from the list enabled last to the first. One without `useBoundary` accepts every point, and
// so comes before all that were enabled earlier.
MUI_ClippedScroll* MUI_ClippedScroll::GetActiveScroll(Vec2 atPoint) {
  for (auto list = enabledScrolls.rbegin(); list != enabledScrolls.rend(); ++list) {
    if ((*list)->HaveClippedContents() && (*list)->IsScreenPointInBounds(atPoint)) return *list;
  }
  return nullptr;
}

void MUI_ClippedScroll::UpdateMaterialsForObjectsWithoutClippedScroll(Object* item) {
  Unclip(*item);
  // What lies below another list is left alone, because that list sets its clipping.
  if (item->Get<MUI_ClippedScroll>()) return;
  for (Object* child : item->Children()) UpdateMaterialsForObjectsWithoutClippedScroll(child);
}

void MUI_ClippedScroll::UpdateMaterialForObjectWithoutClippedScroll(Object* item) {
  if (!item->GetInParents<MUI_ClippedScroll>()) Unclip(*item);
}

// ---- Input ----

void MUI_ClippedScroll_Bar::Report(bool down) {
  if (auto* scroller = object->GetInParents<MUI_ClippedScroll>()) scroller->OnScrollBarDown(*this, down);
}

void MUI_ClippedScroll::OnScrollBarDown(const MUI_ClippedScroll_Bar& bar, bool down) {
  // Any report lets go first, so a release needs no match with the bar that was held.
  heldBar.reset();
  for (const int axis : {0, 1}) {
    if (down && bar.object == Bar(axis)) heldBar = axis;
  }
}

bool MUI_ClippedScroll::TakesInputAt(Vec2 point) const {
  if (!IsScreenPointInBounds(point)) return false;
  const std::optional<RayHit> hit = MUI_Input::Probe(point);
  // A smaller z is nearer. For a list at z 10 with scale 2 the border is 10 - 7 = 3, and a hit at
  // 3 or less blocks the input. Hitting nothing does not.
  return !hit || hit->point.z > object->Position().z - kWindowDepth * object->WorldScale().z;
}

void MUI_ClippedScroll::FollowDrag() {
  if (!MUI_Input::drag || MUI_Input::moveSlider || !MUI_Input::pCamera) return;
  // The view is twice `orthographicSize` high: with a size of 5.4 and 1080 pixels, one pixel is
  // 0.01 units.
  const float worldPerPixel = 2 * MUI_Input::pCamera->orthographicSize / MUI_Screen::height();
  const Vec2 step = MUI_Input::vDrag * worldPerPixel / UI::ParentScale(*object);
  if (heldBar) {
    DragBar(*heldBar, step[*heldBar]);
  } else if (TakesInputAt(MUI_Input::dragStart)) {
    // The test above uses the start of the drag, so one begun inside the window goes on when the
    // pointer leaves it. A held thumb skips that test.
    Scroll(step.x, step.y);
  }
}

void MUI_ClippedScroll::DragBar(int axis, float distance) {
  Vec2 step;
  // Reverses the thumb placement in `MoveContainer`: with a range of 10 and a travel of 5, pulling
  // the thumb down by 1 raises the container by 2. The lower bound avoids dividing by zero when
  // the thumb fills its bar.
  step[axis] = -distance * scrollMargin.Size()[axis] / std::max(BarTravel(axis), kSmallestRange);
  Scroll(step.x, step.y);
}

void MUI_ClippedScroll::FollowWheel() {
  const float turn = Input::Wheel();
  if (std::abs(turn) < kSmallestWheelTurn || !TakesInputAt(Input::MousePosition())) return;
  // The wheel scrolls sideways only when there is nothing to scroll vertically.
  if (scrollMargin.Size().y > 0) {
    Scroll(0, -turn * mouseWheelSpeed);
  } else {
    Scroll(turn * mouseWheelSpeed, 0);
  }
}

// ---- Measuring and placing ----

float MUI_ClippedScroll::BarTravel(int axis) const {
  return scrollSize[axis] * (1 - Bar(axis)->LocalScale()[axis] / fullBarLength[axis]);
}

Bounds MUI_ClippedScroll::WindowBounds() const {
  return Bounds::FromCenter(object->Position(), Vec3(scrollSize * UI::ParentScale(*object), 0));
}

// Inactive items are clipped too, so that they are ready when shown, but do not count towards the
// size. Neither do empty renderers, whose position alone could stretch the bounds. The result is
// empty if nothing counts.
std::optional<Bounds> MUI_ClippedScroll::ClipAndMeasure() {
  std::optional<Bounds> contents;
  for (Renderer* renderer : container->GetAllInChildren<Renderer>(true)) {
    SetClip(*renderer, clipArea);
    if (!renderer->object->IsActive()) continue;
    const Bounds bounds = renderer->WorldBounds();
    if (Vec2(bounds.Size()) == Vec2(0)) continue;
    if (!contents) contents = bounds;
    contents->Enclose(bounds);
  }
  return contents;
}

void MUI_ClippedScroll::Remeasure() {
  clipArea = WindowBounds();
  std::optional<Bounds> contents = ClipAndMeasure();
  if (contents) {
    if (contents->Size().x > clipArea.Size().x) contents->max.x += boundsMarginX;
    if (contents->Size().y > clipArea.Size().y) contents->min.y -= boundsMarginY;
    // Takes the current scroll out of the bounds, so that the limits come out the same wherever
    // the list happens to stand.
    const Vec3 scrolled(Vec2(container->LocalPosition()) * UI::ParentScale(*object), 0);
    contents = Bounds{contents->min - scrolled, contents->max - scrolled};
  }
  for (const int axis : {0, 1}) MeasureAxis(axis, contents);
  std::erase_if(boxCollidersOrgSize, [](const auto& entry) { return !entry.second.box; });
}

void MUI_ClippedScroll::MeasureAxis(int axis, const std::optional<Bounds>& contents) {
  const bool scrolls = Bar(axis) && contents && contents->Size()[axis] > clipArea.Size()[axis];
  SetActive(Bar(axis), scrolls);
  // Limits of 0 hold the container at the origin on an axis that has no bar or whose contents fit.
  scrollMargin.min[axis] = scrollMargin.max[axis] = 0;
  if (!scrolls) return;

  const float scale = UI::ParentScale(*object)[axis];
  // For a window from -5 to 5 and contents from -15 to 5 at scale 1, the container may go from 0
  // to 10. Half the contents are in view, so the thumb gets half its full length.
  scrollMargin.min[axis] = std::min(0.0f, (clipArea.max[axis] - contents->max[axis]) / scale);
  scrollMargin.max[axis] = std::max(0.0f, (clipArea.min[axis] - contents->min[axis]) / scale);
  const float inView = clipArea.Size()[axis] / contents->Size()[axis];
  SetLength(*Bar(axis), axis, fullBarLength[axis] * std::max(inView, minScrollbarSize));
}

void MUI_ClippedScroll::MoveContainer(Vec2 position) {
  if (!container) return;
  for (const int axis : {0, 1}) {
    position[axis] = Clamp(position[axis], scrollMargin.min[axis], scrollMargin.max[axis]);
    const float range = scrollMargin.Size()[axis];
    if (range <= 0 || !Bar(axis)) continue;
    Vec3 thumb = Bar(axis)->LocalPosition();
    // The thumb runs against the container. With a range of 0 to 10 and a travel of 5 it stands at
    // 2.5 for position 0 and at -2.5 for position 10.
    thumb[axis] = (0.5f - (position[axis] - scrollMargin.min[axis]) / range) * BarTravel(axis);
    Bar(axis)->SetLocalPosition(thumb);
  }
  container->SetLocalPosition(Vec3(position, container->LocalPosition().z));
  // The cut depends on where an item stands in the window, so every move has to renew it.
  RefreshColliders();
}

void MUI_ClippedScroll::RefreshColliders() {
  for (Collider* collider : container->GetAllInChildren<Collider>(true)) {
    if (auto* box = dynamic_cast<BoxCollider*>(collider)) {
      CutCollider(*box);
    } else {
      Log::Error("Error - {} - collider inside ClippedScroll must be BoxCollider", collider->object->name);
    }
  }
}

void MUI_ClippedScroll::CutCollider(BoxCollider& box) {
  BoxColliderInfo& whole = boxCollidersOrgSize[&box];
  // The full shape is stored before the first cut, and each cut starts from it; otherwise an item
  // scrolled out and in again would keep its smaller collider.
  if (!whole.box) whole = {&box, box.Center(), box.Size()};

  // The window is brought into the collider's own space, where its centre and size are given. A
  // box from -1 to 1 with the window's edge at -0.4 becomes 1.4 long with its centre at 0.3.
  const Bounds window = clipArea.Transformed(glm::inverse(box.object->WorldMatrix()));
  Bounds cut = Bounds::FromCenter(whole.center, whole.size);
  for (const int axis : {0, 1}) {
    cut.min[axis] = std::max(cut.min[axis], window.min[axis]);
    cut.max[axis] = std::min(cut.max[axis], window.max[axis]);
    if (cut.min[axis] > cut.max[axis]) return box.Enable(false);
  }
  if (IsSwitchedOff(*box.object)) return;
  box.SetCenter(cut.Center());
  box.SetSize(cut.Size());
  box.Enable(true);
}

// ---- Changing height ----

void MUI_ClippedScroll::FitToContents() {
  if (!clipBkgToScreen) return;
  container->SetLocalPosition({0, 0, container->LocalPosition().z});
  const float contents = (ClipAndMeasure().value_or(Bounds{}).Size().y + boundsMarginY) / UI::ParentScale(*object).y;
  const float height = std::max({contents, kSmallestHeight, keepMinOrgScrollSize ? scrollSizeOrg.y : 0});
  SetHeightKeepingTop(height);
  // Makes `ClipBackgroundToScreen`, which comes next in the same `LateUpdate`, take the new height
  // as the full one.
  clipBkgOrgSizeY = 0;
  doClipBkgToScreen = true;
}

void MUI_ClippedScroll::ClipBackgroundToScreen() {
  const Renderer* background = clipBkgToScreen ? clipBkgToScreen->Get<Renderer>() : nullptr;
  if (!background || !MUI_Input::pCamera) return;
  const float height = clipBkgToScreen->LocalScale().y;
  if (clipBkgOrgSizeY <= 0) clipBkgOrgSizeY = height;
  const Bounds bounds = background->WorldBounds();
  if (bounds.Size().y <= 0) return;

  const Camera& camera = *MUI_Input::pCamera;
  const float limit = camera.object->Position().y - camera.orthographicSize + clipScreenBottomMargin;
  // A background 8 high with its top at 3 and the limit at -4 may be 7 high, and the list loses 1
  // with it. The stored full height caps the result, so the list grows back on a taller screen but
  // no further.
  const float fitting = std::min(height * (bounds.max.y - limit) / bounds.Size().y, clipBkgOrgSizeY);
  if (fitting != height) SetHeightKeepingTop(scrollSize.y + fitting - height);
}

// From 5 to 7 the list's centre goes down by 1, the items go up by 1 to stay in place, and the
// horizontal bar goes down by 1 of its own. This counts on the scales of 1 checked in `OnCreated`.
void MUI_ClippedScroll::SetHeightKeepingTop(float height) {
  const float growth = height - scrollSize.y;
  SetHeightOfPanelKeepingTop(*clipBkgToScreen, clipBkgToScreen->LocalScale().y + growth);
  Raise(object, -growth / 2);
  for (Object* item : container->Children()) Raise(item, growth / 2);
  Raise(scrollbarHorz, -growth / 2);
  // Needs the old `scrollSize.y`, so it has to come before the assignment below.
  fullBarLength.y *= height / scrollSize.y;
  scrollSize.y = height;
  changedContents = true;
}
