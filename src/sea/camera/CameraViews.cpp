// The sea camera's views.
#include <utility>

#include "engine/input/Input.h"
#include "engine/render/Camera.h"
#include "engine/render/Screen.h"
#include "engine/render/SunShadows.h"
#include "sea/camera/CameraMovement.h"
#include "sea/camera/LockGameInput.h"
#include "sea/command/ShipControl.h"
#include "ships/Ship.h"
#include "state/Player.h"
#include "ui/input/MUI_Input.h"
#include "ui/keyboard/KeyboardShortcuts.h"

namespace {

constexpr float kFieldOfView = 60;  // Degrees, like all angles here.
constexpr float kNarrowestSpyglass = 3;
constexpr float kOrbitLowest = 0, kOrbitHighest = 50, kOrbitLookUp = -30;
constexpr float kTownLowest = 25, kTownHighest = 80;

constexpr float kZoomStep = 0.2f;
constexpr float kZoomMaxAtSea = 3.2f;
constexpr float kZoomMaxInPort = 3;
constexpr float kFramedLengthPerZoom = 20;  // Metres of hull.
constexpr float kFramedZoomMin = 1.3f;
constexpr float kTownZoomMin = 1, kTownZoomMax = 2.5f;
/// The zoom may sink this far below the step on deck, so that one notch of the wheel leads out again.
constexpr float kZoomOnDeck = 0.1f;

/// In port his ships lie so close that from astern of one the next would fill a third of the picture.
constexpr float kNeighbourDistance = 60;
constexpr float kStandOff = 10.5f;  // Metres at zoom 1, on a square screen.
constexpr float kStandOffRate = 3;

constexpr float kFlySpeed = 5, kFlySpeedFast = 25;  // Metres a second.

/// A drag over the whole height of the screen turns the view by 100 degrees.
Vec2 DragToDegrees(Vec2 pixels) { return pixels * (100.0f / float(Screen::Height())); }

Vec2 PointerPlace() { return Input::MousePosition() / Screen::Size(); }

/// The zoom below which the camera steps on deck.
float DeckZoom(const Ship& ship) { return ship.sizeV.z * 0.45f / 35; }

void Turn(Object& eye, Vec2 degrees) {
  eye.RotateInWorld(kUp, degrees.x);
  eye.Rotate(-degrees.y, 0, 0);
}

void LimitPitch(Object& eye, float up, float down) {
  const Vec3 angles = eye.LocalEuler();
  eye.SetLocalEuler(WithX(angles, Clamp(DeltaAngle(0, angles.x), -up, down)));
}

void SetPitch(Object& part, float degrees) { part.SetLocalEuler(WithX(part.LocalEuler(), degrees)); }

void AddYaw(Object& part, float degrees) { part.SetEulerAngles(part.EulerAngles() + Vec3(0, degrees, 0)); }

/// 1 if the next ship of his lies to starboard of this one in port, -1 if to port, and 0 if none or both do.
float SideOfNeighbour(const Ship& ship) {
  if (!ship.anchored) return 0;
  bool starboard = false, port = false;
  for (const Ship* other : ShipControl::GetShips()) {
    if (!other || other == &ship || Distance(other->object->Position(), ship.object->Position()) > kNeighbourDistance)
      continue;
    (Dot(other->object->Position() - ship.object->Position(), ship.object->Right()) > 0 ? starboard : port) = true;
  }
  return float(starboard) - float(port);
}

/// A place at the masthead, leaning out in a direction given in the masthead's frame.
Vec3 Lookout(const Ship& ship, float x, float z) {
  const Vec3 offset = CameraMovement::topViewOffset;
  return ship.GetTopViewPoint()->Position() +
         ship.GetTopViewPoint()->Rotation() * Vec3(x * offset.x, offset.y, z * offset.x);
}

float KeyAxis(KbdShortcut first, KbdShortcut second) {
  return KeyboardShortcuts::GetKey(first) ? 1.0f : KeyboardShortcuts::GetKey(second) ? -1.0f : 0.0f;
}

/// Sideways, up and forward.
Vec3 FlightByKeys() {
  using enum KbdShortcut;
  const bool fast = KeyboardShortcuts::GetKey(FreeCameraFast1) || KeyboardShortcuts::GetKey(FreeCameraFast2);
  const Vec3 axes(-KeyAxis(FreeCameraLeft, FreeCameraRight), KeyAxis(FreeCameraUp, FreeCameraDown),
                  KeyAxis(FreeCameraForward, FreeCameraBackward));
  return axes * (fast ? kFlySpeedFast : kFlySpeed) * Time::RealDelta();
}

}  // namespace

bool CameraMovement::IsUnlocked() { return moveEnabled && !LockGameInput::IsLockedCamera(); }

bool CameraMovement::IsDraggingView() const {
  const bool onWheel = PointerPlace().x >= 0.75f && PointerPlace().y <= 0.25f;
  return drag && IsUnlocked() && !onWheel;
}

void CameraMovement::SetZoom(float value) {
  zoom = value;
  freeCameraRotator->SetLocalScale(Vec3(zoom));
}

void CameraMovement::FrameShip(const Ship& ship, float closeness) {
  if (!t) return;
  const float whole = Clamp(ship.sizeV.z / kFramedLengthPerZoom, kFramedZoomMin, kZoomMaxInPort);
  auto& camera = t->Require<CameraMovement>();
  camera.SetZoom(std::max(whole / closeness, DeckZoom(ship)));
  camera.zoomMax = std::max(camera.zoomMax, camera.zoom);
}

void CameraMovement::TurnOrbitTo(float yaw, float sidestep) {
  if (!t) return;
  auto& camera = t->Require<CameraMovement>();
  camera.isTurned = true;
  camera.freeCameraRotator->SetLocalEuler(WithY(camera.freeCameraRotator->LocalEuler(), yaw));
  camera.freeCameraPos->SetLocalPosition(WithX(camera.freeCameraPos->LocalPosition(), sidestep));
}

void CameraMovement::SetLens(float fieldOfView, float sideMargin) {
  myCamera->fieldOfView = fieldOfView;
  myCamera->viewport = {sideMargin, 0, 1 - 2 * sideMargin, 1};
}

void CameraMovement::StandOnRig() {
  object->SetPosition(freeCameraPos->Position());
  object->SetRotation(freeCameraPos->Rotation());
}

void CameraMovement::ShipCamera(Ship& ship, bool spectator) {
  const float deckZoom = DeckZoom(ship);
  if (spectator && zoom < deckZoom) SetZoom(deckZoom);
  topView = IsTopViewOn();
  if (std::exchange(resetFirstPerson, false) && firstPerson) SetZoom(deckZoom + (zoomMax - deckZoom) / 3);

  if (!spectator && spyglass) {
    SpyglassCamera(ship);
  } else if (spectator || (zoom >= deckZoom && !topView)) {
    OrbitCamera(ship, spectator);
  } else {
    FirstPersonCamera(ship);
  }
}

void CameraMovement::AimSpyglass() {
  const Vec2 turn = MUI_Input::vDrag / float(Screen::Height()) * myCamera->fieldOfView * 3.0f;
  object->Rotate(0, turn.x, 0);
  object->Rotate(-turn.y, 0, 0);
  LimitPitch(*object, 20, topView ? 30 : 20);
  spyglassDir = object->Forward();
  ShipControl::UpdateLunetaLooker(spyglassDir);
}

void CameraMovement::SpyglassCamera(Ship& ship) {
  // The eye point goes down with its ship.
  if (!zoomFrom) {
    zoomFrom = ShipControl::instance->Looker();
    ShipControl::UpdateLunetaLooker(spyglassDir);
  }
  const Vec3 level = Normalize(WithY(spyglassDir, 0));
  const Vec3 eye = topView ? Lookout(ship, level.x, level.z) : zoomFrom->Position();
  object->SetPosition(eye);
  object->LookAt(eye + spyglassDir);

  const Vec2 screen = Screen::Size();
  SetLens(Lerp(kFieldOfView, kNarrowestSpyglass, zoomSpyglass), (screen.x - screen.y) / (2 * screen.x) * 0.8f);
  if (MUI_Input::zoom) zoomSpyglass = Clamp01(zoomSpyglass + MUI_Input::zoomVal * 0.1f);
}

void CameraMovement::OrbitCamera(Ship& ship, bool spectator) {
  firstPerson = false;
  SetLens(kFieldOfView);
  const float deckZoom = DeckZoom(ship);

  if (IsDraggingView()) {
    const Vec2 turn = DragToDegrees(vDrag);
    AddYaw(*freeCameraRotator, turn.x);
    isTurned |= turn.x != 0;
    zoomMax = kZoomMaxAtSea;
    if (Player::IsInBaseOrTown()) {
      // With its back to the town the camera must stay close, or it would stand among the houses.
      zoomMax = deckZoom + (kZoomMaxInPort - deckZoom) * (1 - freeCameraRotator->Forward().z);
      if (zoom >= zoomMax) SetZoom(zoomMax);
    }
    TiltOrbit(-turn.y);
  }
  if (!topView && MUI_Input::zoom && IsUnlocked()) {
    SetZoom(Clamp(zoom - kZoomStep * MUI_Input::zoomVal, spectator ? deckZoom : deckZoom - kZoomOnDeck, zoomMax));
    if (zoom < deckZoom) ShipControl::UpdateLunetaLooker(ship.object->Right());
  }
  StandOnRig();
  // Only over her stern is there somebody to keep clear of; seen from elsewhere she is in the middle.
  const float overStern = std::max(0.0f, Dot(freeCameraRotator->Forward(), ship.object->Forward()));
  const float aside = kStandOff * float(Screen::Width()) / float(Screen::Height());
  standOff = Lerp(standOff, -SideOfNeighbour(ship) * aside, kStandOffRate * Time::Delta());
  object->Move(object->Right() * (standOff * overStern * zoom));
}

void CameraMovement::TiltOrbit(float degrees) {
  const float pitch = (lookDown ? view : view2) + degrees;
  lookDown = lookDown ? pitch >= kOrbitLowest : pitch > kOrbitLowest;
  view = Clamp(pitch, kOrbitLowest, kOrbitHighest);
  view2 = Clamp(pitch, kOrbitLookUp, kOrbitLowest);
  SetPitch(*freeCameraRotator, view);
  SetPitch(*freeCameraPos, view2);
}

void CameraMovement::FirstPersonCamera(Ship& ship) {
  firstPerson = true;
  SunShadows::closeUp = !topView;
  ShipControl::instance->UpdateLooker(object->Forward());
  object->RotateInWorld(kUp, ship.turnSpeed * Time::Delta());
  if (IsDraggingView()) {
    Turn(*object, DragToDegrees(vDrag));
    LimitPitch(*object, 70, topView ? 70 : 50);
  }

  if (topView) {
    const float bearing = Ship::AngleDifference(object->EulerAngles().y, ship.object->EulerAngles().y) * kDegToRad;
    object->SetPosition(Lookout(ship, std::sin(bearing), std::cos(bearing)));
  } else {
    object->SetPosition(ShipControl::instance->Looker()->Position());
    if (MUI_Input::zoom && IsUnlocked()) {
      zoom = Clamp(zoom - kZoomStep * MUI_Input::zoomVal, DeckZoom(ship) - kZoomOnDeck, kZoomMaxInPort);
    }
  }
  SetLens(kFieldOfView);
}

void CameraMovement::TownCamera() {
  follow = town;
  view2 = 0;
  lookDown = true;
  SetPitch(*freeCameraPos, view2);
  pointsGO->SetPosition(Lerp(pointsGO->Position(), town->Position(), Clamp(3 * Time::Delta(), 0.1f, 1)));
  pointsGO->SetRotation(Lerp(pointsGO->Rotation(), town->Rotation(), Time::Delta()));
  if (zoom < kTownZoomMin || zoom > kTownZoomMax) SetZoom(kTownZoomMin);
  SetLens(kFieldOfView);

  if (drag && IsUnlocked() && PointerPlace().x < 0.75f) {
    const Vec2 turn = DragToDegrees(vDrag);
    AddYaw(*freeCameraRotator, turn.x);
    view = Clamp(view - turn.y, kTownLowest, kTownHighest);
    SetPitch(*freeCameraRotator, view);
  }
  if (MUI_Input::zoom && IsUnlocked())
    SetZoom(Clamp(zoom - kZoomStep * MUI_Input::zoomVal, kTownZoomMin, kTownZoomMax));
  StandOnRig();
}

void CameraMovement::FreeCamera() {
  Vec3 flight = FlightByKeys();
  if (drag && moveEnabled) {
    // Where the drag began decides what it does: climb on the left, advance on the right, slide at the bottom.
    const Vec2 start = vStartDrag / Screen::Size();
    const Vec2 metres = vDrag * (70.0f / float(Screen::Height()));
    if (start.x < 0.3f) {
      flight.y += metres.y;
    } else if (start.x > 0.7f) {
      flight.z += metres.y;
    } else if (start.y < 0.3f) {
      flight.x += metres.x;
    } else {
      Turn(*object, DragToDegrees(vDrag));
    }
  }
  const Vec3 place =
      object->Position() + Normalize(WithY(object->Forward(), 0)) * flight.z + object->Right() * flight.x;
  object->SetPosition(WithY(place, std::max(place.y + flight.y, 1.0f)));
}
