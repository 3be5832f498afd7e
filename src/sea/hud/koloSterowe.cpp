/*
 * Turns the on-screen wheel and passes its angle to the controlled ship as rudder. A held side
 * goes before tilt, and tilt before pointer and keys, which work together. All of these change the
 * shared `angle`, kept within maxAngle on both sides, and Update then applies it to the wheel and
 * the ship. A second component swaps the wheel's material while tilt steering is active.
 */
#include "sea/hud/koloSterowe.h"

#include "engine/input/Input.h"
#include "engine/physics/Physics.h"
#include "engine/render/Camera.h"
#include "engine/render/Material.h"
#include "engine/render/Renderer.h"
#include "sea/camera/LockGameInput.h"
#include "sea/command/ShipControl.h"
#include "sea/command/Tilt.h"
#include "ships/Ship.h"
#include "state/Player.h"
#include "ui/keyboard/KeyboardShortcuts.h"
#include "ui/settings/MUI_data.h"

COMPONENT(koloSterowe, FIELDS(pCamera, kolo, arrows, matGreenArrow, matGrayArrow, accelerometer),
          MESSAGES(KeepRight, KeepLeft));
COMPONENT(SteerWheelMaterial, FIELDS(mat));

namespace {

constexpr float kFullRudder = 40;  // Degrees, at the wheel's stop.
constexpr float kKeyRate = 80;     // Degrees a second.
constexpr float kTiltGain = 4;
// The shares of the way that the wheel eases in a second.
constexpr float kHoldRate = 5;
constexpr float kTiltRate = 2;
constexpr float kReturnRate = 3;

std::vector<Vec2> Pointers() {
  std::vector<Vec2> pointers;
  for (const Touch& touch : Input::Touches()) pointers.push_back(touch.position);
  if (Input::IsHeld(Key::Mouse0)) pointers.push_back(Input::MousePosition());
  return pointers;
}

}  // namespace

void koloSterowe::ShowButtons() {
  const bool wanted = MUI_data::Get(eCheck::wheelControlButtons);
  for (Renderer* arrow : arrows) SetActive(arrow, wanted);
  SetActive(accelerometer, wanted && Tilt::IsPossible());
}

void koloSterowe::ToggleHold(bool& side) {
  // Read before both sides are cleared, since `side` may be one of them. With left held, pressing
  // either button lets go; with none held, it holds its own side.
  const bool holding = left || right;
  left = right = false;
  side = !holding;
  arrows[0]->SetMaterial(left ? matGreenArrow : matGrayArrow);
  arrows[1]->SetMaterial(right ? matGreenArrow : matGrayArrow);
}

void koloSterowe::Update() {
  ShowButtons();
  // While input is locked the wheel and the rudder keep their last angle.
  if (LockGameInput::IsLockedInputKeys() || Player::IsInBaseOrTown()) return;
  if (right || left) {
    EaseTo(right ? -maxAngle : maxAngle, kHoldRate);
  } else if (Tilt::IsActive()) {
    EaseTo(-maxAngle * Tilt::Deflection(kTiltGain), kTiltRate);
  } else {
    FollowPointer();
    // Must follow FollowPointer, whose `drag` tells whether the wheel is still held and may not
    // swing back.
    FollowKeys();
  }
  kolo->SetLocalEuler({0, 0, angle});
  // The signs are opposite: the wheel at -maxAngle gives +40 degrees of rudder, and at half of
  // that +20.
  if (Ship* ship = ShipControl::GetShip()) ship->SetStern(-angle / maxAngle * kFullRudder);
}

// Covers a share of what is left, so it slows near the target: at rate 5 and 0.02 s a frame, the
// way from 0 to 100 goes 10, 19, 27.1.
void koloSterowe::EaseTo(float target, float rate) { angle = Lerp(angle, target, rate * Time::Delta()); }

void koloSterowe::FindPoint() {
  hasPoint = false;
  for (Vec2 pointer : Pointers()) {
    const auto hit = Physics::Raycast(pCamera->ScreenPointToRay(pointer), pCamera->farClip, pCamera->layers);
    // The wheel must be the first thing the ray meets. Other pointers are passed over, so one
    // finger can steer while another is elsewhere.
    if (!hit || hit->object != kolo) continue;
    point = hit->point;
    hasPoint = true;
    return;
  }
}

void koloSterowe::FollowPointer() {
  FindPoint();
  if (hasPoint && drag) {
    const Vec3 from = WithZ(startPoint - object->Position(), 0);
    const Vec3 to = WithZ(point - object->Position(), 0);
    // The turn since the last frame, seen from the wheel's centre, with the cross product giving
    // its direction. Small steps add up past half a turn, and at the stop a move back takes effect
    // at once.
    angle = Clamp(angle + Sign(Cross(from, to).z) * AngleBetween(from, to), -maxAngle, maxAngle);
  }
  // Without a hit this is an old point, but `drag` is then false, so the next touch starts afresh
  // and the wheel does not jump.
  startPoint = point;
  drag = hasPoint;
}

void koloSterowe::FollowKeys() {
  // Both keys together cancel out and count as none.
  const int turn =
      KeyboardShortcuts::GetKey(KbdShortcut::SteerLeft) - KeyboardShortcuts::GetKey(KbdShortcut::SteerRight);
  if (turn != 0) {
    angle = Clamp(angle + float(turn) * kKeyRate * Time::Delta(), -maxAngle, maxAngle);
  } else if (!drag) {
    EaseTo(0, kReturnRate);
  }
}

void SteerWheelMaterial::OnCreated() { r = object->Get<Renderer>(); }

void SteerWheelMaterial::Update() {
  // The flag is the index: entry 0 is the plain look and entry 1 the one for tilt, so `mat` needs
  // both.
  if (const auto& look = mat[Tilt::IsActive()]; r->SharedMaterial() != look) r->SetMaterial(look);
}
