/*
 * Each frame, Update clears the last world hit, then looks for a zoom, a drag, and a press or
 * release, in that order. A zoom normally ends the frame's work, so nothing is dragged or pressed
 * during it. A press probes the UI first: the object it hits is kept in MUIObject and receives the
 * messages that follow, and only a miss goes on to the world layers. MUI_Continous polls the
 * pointer by itself, and presses and releases over such an object are ignored here.
 */
#include "ui/input/MUI_Input.h"

#include "engine/input/Input.h"
#include "engine/physics/Physics.h"
#include "engine/render/Camera.h"
#include "ui/input/SendMessageParams.h"
#include "ui/layout/MUI_Screen.h"
#include "ui/scroll/MUI_ClippedScroll.h"
#include "ui/scroll/MUI_Scroll.h"
#include "ui/settings/MUI_data.h"
#include "ui/widgets/MUI_Slider.h"

COMPONENT(MUI_Input, FIELDS(initLayers, cam));
COMPONENT(MUI_Continous);

namespace {

constexpr float kUiRayLength = 100;
constexpr float kWorldRayLength = 500;
constexpr float kWheelZoom = 2.5f;
constexpr float kSmallestWheelZoom = 0.1f;
/// The zoom of a pinch across the screen's height.
constexpr float kPinchZoom = 50;
/// A press that has travelled this part of the screen's height is a drag, and no longer a click.
constexpr float kClickTravel = 0.05f;
/// Squared pixels that the mouse may tremble without moving a scroll area.
constexpr float kScrollDeadZone = 1;
/// Frames, so that holding a button with one finger and touching with another is not a pinch.
constexpr int kZoomBlockWhileHeld = 2;

std::optional<Vec2> FirstTouchIn(TouchPhase phase) {
  for (const Touch& touch : Input::Touches()) {
    if (touch.phase == phase) return touch.position;
  }
  return std::nullopt;
}

std::optional<Vec2> PressPoint() {
  // While there are touches, only one that began in this frame counts, whatever the mouse button
  // reports.
  if (!Input::Touches().empty()) return FirstTouchIn(TouchPhase::began);
  return Input::WasPressed(Key::Mouse0) ? std::optional(Input::MousePosition()) : std::nullopt;
}

std::optional<Vec2> ReleasePoint() {
  return Input::WasReleased(Key::Mouse0) ? Input::MousePosition() : FirstTouchIn(TouchPhase::ended);
}

/// Any receiver may let go of the pressed object, so it is looked up for each message.
void Tell(std::string_view message, const Argument& argument = {}) {
  if (MUI_Input::MUIObject) MUI_Input::MUIObject->Send(message, argument);
}

bool IsContinuous(const std::optional<RayHit>& hit) { return hit && hit->object->Get<MUI_Continous>(); }

}  // namespace

void MUI_Input::AddLayer(std::string_view layer) { layerMask = layerMask | Layers::Mask(layer); }

void MUI_Input::RemoveLayer(std::string_view layer) { layerMask = layerMask.Without(Layers::Mask(layer)); }

void MUI_Input::SetCamera(Camera* worldCamera) { pCamera2 = worldCamera; }

bool MUI_Input::IsDraggingItem() {
  // Sliders and scrollbars count from the press on, a list only in frames in which the pointer
  // moves.
  return moveSlider || moveScrollbar || (drag && MUI_ClippedScroll::GetActiveScroll(dragStart));
}

void MUI_Input::CancelPress() {
  // This goes first, because Tell reaches the object through MUIObject.
  Tell("Up");
  MUIObject = nullptr;
}

std::optional<RayHit> MUI_Input::Probe(Vec2 screenPoint, LayerMask extraLayers) {
  if (!pCamera) return std::nullopt;
  return Physics::Raycast(pCamera->ScreenPointToRay(screenPoint), kUiRayLength, MUIlayerMask | extraLayers);
}

void MUI_Input::OnCreated() {
  MUIlayerMask = Layers::Mask("MUI");
  pCamera = object->Get<Camera>();
  SetCamera(cam ? cam : pCamera);
  for (const std::string& layer : initLayers) AddLayer(layer);
}

void MUI_Input::Update() {
  hitObject = nullptr;
  lastUpdateClickDown = false;
  // A second finger ends the press, unless a held MUI_Continous is blocking zoom.
  if (Input::Touches().size() > 1 && blockZoom == 0) CancelPress();

  DetectZoom();
  // A button let go while the wheel turns must not stay pressed.
  if (zoom && Input::Touches().empty() && Input::WasReleased(Key::Mouse0)) zoom = false;
  if (zoom) {
    drag = false;
    return;
  }

  TrackDrag();
  // TrackDrag has already moved dragStart to the pointer, so this passes the current position.
  if (drag && (moveSlider || extMessages)) MovePress(dragStart);

  if (const std::optional<Vec2> pressed = PressPoint()) {
    lastUpdateClickDown = true;
    Press(*pressed);
  } else if (const std::optional<Vec2> released = ReleasePoint()) {
    moveSlider = moveScrollbar = false;
    Release(*released);
    // Release still reads this flag, so it is cleared afterwards.
    extMessages = false;
  }
}

void MUI_Input::DetectZoom() {
  zoom = false;
  if (blockZoom > 0) {
    // A held MUI_Continous sets this back to 2 every frame; once it is let go, two more updates
    // pass without zoom.
    --blockZoom;
    return;
  }
  const float sensitivity = MUI_data::GetZoomSensitivity();
  zoomVal = Input::Wheel() * kWheelZoom * sensitivity;
  if (zoomVal != 0 && MUI_ClippedScroll::GetActiveScroll(Input::MousePosition())) zoomVal = 0;
  // Below 1 the limit shrinks with the sensitivity, so that small turns still count: at 0.5, a
  // wheel value of 0.06 gives 0.075 against a limit of 0.05.
  zoom = std::abs(zoomVal) > kSmallestWheelZoom * std::min(sensitivity, 1.0f);

  const std::vector<Touch>& touches = Input::Touches();
  if (zoom || touches.size() != 2) return;
  if (touches[0].phase != TouchPhase::moved || touches[1].phase != TouchPhase::moved) return;
  const float apart = Distance(touches[0].position, touches[1].position);
  // The earlier distance is rebuilt from the deltas, so no state is kept between frames. Fingers
  // going from 280 to 300 pixels apart on a screen 1000 high give 20 * 50 / 1000 = 1 at
  // sensitivity 1.
  const float before = Distance(touches[0].position - touches[0].delta, touches[1].position - touches[1].delta);
  zoomVal = (apart - before) * kPinchZoom / MUI_Screen::height() * sensitivity;
  zoom = true;
}

void MUI_Input::TrackDrag() {
  drag = false;
  const std::vector<Touch>& touches = Input::Touches();
  if (touches.size() > 1) {
    // This ends the drag for good: a finger that stays behind drags nothing until a new press sets
    // dragStart.
    dragStart.x = -1;
    dragDistance = 0;
    return;
  }
  if (const std::optional<Vec2> pressed = PressPoint()) {
    dragStart = *pressed;
    dragDistance = 0;
    return;
  }
  if (dragStart.x < 0) return;

  if (!touches.empty()) {
    if (touches[0].phase == TouchPhase::moved) DragTo(touches[0].position, 0);
  } else if (Input::IsHeld(Key::Mouse0)) {
    const bool scrolling = MUI_Scroll::IsAnyScrollActive() && !moveSlider && !moveScrollbar;
    DragTo(Input::MousePosition(), scrolling ? kScrollDeadZone : 0);
  }
  // The travel is summed along the path, so moving to and fro counts too. On a screen 1000 pixels
  // high, the press is dropped after more than 50.
  if (dragDistance / MUI_Screen::height() > kClickTravel) {
    if (!moveSlider && !moveScrollbar && !extMessages) CancelPress();
    dragDistance = 0;
  }
}

void MUI_Input::DragTo(Vec2 pointer, float deadZoneSquared) {
  vDrag = pointer - dragStart;
  // The start follows the pointer even inside the dead zone, so vDrag is one frame's movement, and
  // slow trembling does not add up to a drag.
  dragStart = pointer;
  drag = LengthSquared(vDrag) > deadZoneSquared;
  if (drag) dragDistance += Length(vDrag);
}

void MUI_Input::Press(Vec2 tapPos) {
  const std::optional<RayHit> hit = Probe(tapPos);
  if (!hit) return ProbeWorld(tapPos);
  if (IsContinuous(hit)) return;

  // An object may still be held from an earlier press, and is let go before the new one takes its
  // place.
  Tell("Up");
  if (extMessages) Tell("UpExt", *hit);
  MUIObject = hit->object;
  moveSlider = hit->object->Get<MUI_SliderBase>();
  moveScrollbar = hit->object->Get<MUI_ClippedScroll_Bar>();
  hitPointMUI = hit->point;
  Tell("Down");

  SendMessageParams question;
  Tell("RequiresExtInput", question);
  extMessages = question.bret1;
  if (extMessages) Tell("DownExt", *hit);
}

void MUI_Input::MovePress(Vec2 tapPos) const {
  const std::optional<RayHit> hit = Probe(tapPos);
  // The receiver may have been released since the press, for instance by CancelPress.
  if (!hit || IsContinuous(hit) || !MUIObject) return;
  if (moveSlider) {
    hitPointMUI = hit->point;
    Tell("MoveSlider");
  } else {
    Tell("DragExt", *hit);
  }
}

void MUI_Input::Release(Vec2 tapPos) const {
  Tell("Up");
  const std::optional<RayHit> hit = Probe(tapPos);
  if (IsContinuous(hit)) return;

  const bool clicked = hit && MUIObject && hit->object == MUIObject;
  if (clicked || (hit && MUIObject && extMessages)) {
    hitPointMUI = hit->point;
    Tell(clicked ? "Click" : "Up");
    if (extMessages) Tell(clicked ? "ClickExt" : "UpExt", *hit);
  }
  // A release off the UI has no hit, so the receiver gets an empty one.
  if (extMessages) Tell("UpExt", hit.value_or(RayHit{}));
  MUIObject = nullptr;
}

void MUI_Input::ProbeWorld(Vec2 tapPos) {
  if (!pCamera || layerMask.IsEmpty()) return;
  const bool ownCamera = pCamera2 && pCamera2 != pCamera;
  // Only a separate world camera needs the pixel conversion: with a multiplier of 0.5, a tap at
  // (800, 600) becomes (400, 300).
  const Ray ray =
      ownCamera ? pCamera2->ScreenPointToRay(tapPos * camera2ResolutionMul) : pCamera->ScreenPointToRay(tapPos);
  if (const std::optional<RayHit> hit = Physics::Raycast(ray, kWorldRayLength, layerMask)) {
    hitObject = hit->object;
    hitPoint = hit->point;
  }
}

void MUI_Continous::Update() {
  for (const Touch& touch : Input::Touches()) {
    // Stopping at the first match gives one "Click" a frame, even with two fingers on the object.
    if (ClickIfUnder(touch.position)) return;
  }
  if (Input::Touches().empty() && Input::IsHeld(Key::Mouse0)) ClickIfUnder(Input::MousePosition());
}

bool MUI_Continous::ClickIfUnder(Vec2 pointer) {
  const std::optional<RayHit> hit = MUI_Input::Probe(pointer);
  // Something lying in front takes the hit, and then the object gets no "Click".
  if (!hit || hit->object != object) return false;
  object->SendRequired("Click");
  MUI_Input::blockZoom = kZoomBlockWhileHeld;
  return true;
}
