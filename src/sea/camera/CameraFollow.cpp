/*
 * Trails a target at a fixed offset, turns with a drag and scales with the zoom. At the start and
 * on each drag it sends the target, as UpdateDir, the one of four axis directions nearest to its
 * view.
 */
#include "sea/camera/CameraFollow.h"

#include "engine/render/Screen.h"
#include "ui/input/MUI_Input.h"

COMPONENT(CameraFollow, FIELDS(target, offset, zoom));

namespace {

constexpr float kFirstPitch = 40, kLowestPitch = 10, kHighestPitch = 60;  // Degrees.
constexpr Vec2 kDegreesPerScreen{150, 100};
constexpr float kFollowRate = 3;
constexpr float kCos45 = 0.71f;

}  // namespace

void CameraFollow::Start() {
  object->SetPosition(target->Position() + offset);
  object->SetLocalEuler(WithX(object->LocalEuler(), kFirstPitch));
  SendDirection();
}

void CameraFollow::Update() {
  if (MUI_Input::zoom) {
    zoom = Clamp(zoom - MUI_Input::zoomVal, 1, 3);
    object->SetLocalScale(Vec3(zoom));
  }
  if (MUI_Input::drag) {
    const Vec2 turn = MUI_Input::vDrag * kDegreesPerScreen / float(Screen::Height());
    const Vec3 angles = object->LocalEuler();
    object->SetLocalEuler({Clamp(angles.x - turn.y, kLowestPitch, kHighestPitch), angles.y + turn.x, angles.z});
    SendDirection();
  }
  object->SetPosition(Lerp(object->Position(), target->Position() + offset, kFollowRate * Time::Delta()));
}

void CameraFollow::SendDirection() {
  const float east = Normalize(WithY(object->Forward(), 0)).x;
  // A flat view of (0.8, 0, 0.6) gives kRight, and (-0.8, 0, 0.6) its opposite. With (0.6, 0, 0.8)
  // the view lies nearer to the z axis, and the sign of Right().x picks forward or back.
  if (std::abs(east) > kCos45) {
    dir = kRight * Sign(east);
  } else {
    dir = object->Right().x > 0 ? kForward : -kForward;
  }
  target->Send("UpdateDir", dir);
}
