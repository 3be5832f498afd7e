// The sea camera's input, its choice of view and the floating origin. The views are in CameraViews.cpp.
#include "sea/camera/CameraMovement.h"

#include <utility>

#include "engine/input/Input.h"
#include "engine/render/Camera.h"
#include "engine/render/Graphics.h"
#include "engine/render/Screen.h"
#include "engine/render/SunShadows.h"
#include "frame/components/SceneHelpers.h"
#include "sea/MatchQueries.h"
#include "sea/command/ShipControl.h"
#include "ships/Ship.h"
#include "state/Player.h"
#include "state/bases/eBuilding.h"
#include "ui/input/MUI_Input.h"
#include "ui/keyboard/KeyboardShortcuts.h"
#include "ui/settings/MUI_data.h"
#include "ui/widgets/MUI_Fade.h"
#include "world/weather/Weather.h"

COMPONENT(CameraMovement, FIELDS(cubemap, pointsGO, freeCameraRotator, freeCameraPos, point, MUI_Camera, zoom, view),
          MESSAGES(NextCamera));

eBuilding CameraMovement::lookAtBuilding = eBuilding::num;

namespace {

/// How far the camera may stray from the scene's origin, along x or z, before the world is shifted.
constexpr float kRecentreDistance = 350;
constexpr float kFarClip = 1100;
constexpr float kFarClipInOpenWorld = 2100;
constexpr float kDetailDistance = 200;  // At the lowest quality; twice that at the highest.
constexpr float kPivotHeight = 5;       // At zoom 1.

bool HasLookout() {
  const Ship* ship = ShipControl::GetShip();
  return ship && ship->GetTopViewPoint();
}

bool IsDraggingScreen() { return MUI_Input::drag && !MUI_Input::moveSlider; }

void ZoomByKeys() {
  const bool in = KeyboardShortcuts::GetKey(KbdShortcut::ZoomIn);
  if (!in && !KeyboardShortcuts::GetKey(KbdShortcut::ZoomOut)) return;
  const float step = CameraMovement::kbdZoomSpeed * MUI_data::GetZoomSensitivity() * Time::RealDelta();
  // Zooming in wins when both keys are held.
  MUI_Input::zoomVal += in ? step : -step;
  MUI_Input::zoom = true;
}

/// Fingers at the edges of the screen are on the HUD's controls.
bool TurnsCamera(Vec2 touch) {
  const Vec2 place = touch / Screen::Size();
  if (MUI_data::GetNS(eCheckNotSaved::freeCamera)) return place.x < 0.75f && place.y > 0.3f;
  return place.x < 0.95f && place.y > 0.05f;
}

}  // namespace

void CameraMovement::OnCreated() {
  // The exchange empties the static offset, so it serves one scene only. Standing off by its
  // negative makes the first ResetWorldToZero() restore it: an offset of x = -1000, with the
  // camera otherwise at 0, puts it at 1000, and the shift adds -1000 to worldOffset.
  object->Move(-std::exchange(backFromTreasureIslandWorldOffset, kZero));
  t = object;
  pointsGO->SetParent(nullptr);
  myCamera = &object->Require<Camera>();
  myCamera->farClip = Player::openWorld ? kFarClipInOpenWorld : kFarClip;
  MUI_data::SetNS(eCheckNotSaved::freeCamera, false);
  // Statics outlive the component, so the last scene's views are switched off here.
  topView = false;
  spyglass = false;
}

void CameraMovement::Start() {
  worldOffset = kZero;
  for (Object* marker : point) HideMarker(marker);
  freeCameraRotator->SetLocalEuler(WithX(freeCameraRotator->LocalEuler(), view));
  SetZoom(zoom);
}

void CameraMovement::SpyglassOn() {
  spyglass = true;
  // Set before LateUpdate(), 2 falls to 1 in this frame and to 0 in the next, so other components
  // see the change whatever their order of updating.
  spyglassChanged = 2;
}

void CameraMovement::SpyglassOff() {
  spyglass = false;
  spyglassChanged = 2;
}

void CameraMovement::SwitchTopView() { topView = HasLookout() && !topView; }

bool CameraMovement::IsTopViewOn() { return topView && HasLookout(); }

bool CameraMovement::LOD(Vec3 pos) {
  // Without a camera nothing counts as far. Squares are compared, which spares a root: at quality
  // 0, 300 m gives 90000 > 40000.
  if (spyglass || !t) return false;
  const float limit = kDetailDistance * (1 + MUI_data::GetFloat(eSlider::graphicsQuality));
  return DistanceSquared(t->Position(), pos) > Square(limit);
}

void CameraMovement::NextCamera(int a) {
  // Adding count - 1 steps back without a negative remainder: with 4 points, index 0 goes to (0 +
  // 3) % 4 = 3.
  if (const int count = int(point.size()); count > 0) index = (index + (a > 0 ? 1 : count - 1)) % count;
}

// Input.

void CameraMovement::Update() {
  if (IsUnlocked() && !topView) ZoomByKeys();
  ResetWorldToZero();
  UpdatePalmDirectionAndLight();
  // A change of ship may have taken the lookout away, so the flag is renewed before AimSpyglass()
  // picks its pitch limit by it.
  topView = IsTopViewOn();
  if (spyglass && IsDraggingScreen()) return AimSpyglass();
  ReadDrag();
}

void CameraMovement::ReadDrag() {
  drag = false;
  vDrag = {};
  const auto add = [this](Vec2 movement, Vec2 position) {
    drag = true;
    vDrag += movement;
    // Only a gesture's first position is kept, since FreeCamera() chooses the movement by where
    // the drag began.
    if (vStartDrag == Vec2()) vStartDrag = position;
  };

  if (IsDraggingScreen()) return add(MUI_Input::vDrag, MUI_Input::dragStart);
  if (Input::Touches().empty() && !Input::IsHeld(Key::Mouse0)) vStartDrag = {};
  if (MUI_Input::moveSlider) return;
  // One finger may look around while another holds the wheel.
  for (const Touch& touch : Input::Touches()) {
    if (touch.phase == TouchPhase::moved && TurnsCamera(touch.position)) add(touch.delta, touch.position);
  }
}

void CameraMovement::ResetWorldToZero() {
  // Heights stay as they are. A camera at x = 400 gives a shift of -400, and what stood at 500 now
  // stands at 100.
  const Vec3 shift = -WithY(object->Position(), 0);
  if (std::abs(shift.x) < kRecentreDistance && std::abs(shift.z) < kRecentreDistance) return;
  worldOffset += shift;
  for (Object* root : Scene::Roots()) {
    // Children move with their roots, so only the roots are shifted.
    if (root->IsActive() && root->Layer() != MUI_Camera->Layer()) root->Move(shift);
  }
  Player::OnOffsetPositions(shift);
}

void CameraMovement::UpdatePalmDirectionAndLight() {
  // Maps the cosine from -1..1 to 0..1: looking along a level sunDir gives 1, across it 0.5 and
  // against it 0.
  const float backlight = 0.5f * Dot(Weather::sunDir, Normalize(WithY(object->Forward(), 0))) + 0.5f;
  Graphics::globals.SetVector("_CameraRight", Vec4(object->Right(), 0));
  Graphics::globals.SetColor("_PalmLight", Graphics::ambientLight + Weather::sunColor * backlight);
}

// Placement.

void CameraMovement::LateUpdate() {
  if (spyglassChanged > 0) --spyglassChanged;
  const bool spectator = IsWatchingMatch();
  Ship* ship = spectator ? MultiplayerGame::instance->GetOtherTeamShipToFollow() : ShipControl::GetShip();
  if (!ship) return;
  SunShadows::closeUp = false;
  if (MUI_data::GetNS(eCheckNotSaved::freeCamera) && !MUI_Fade::IsFading()) return FreeCamera();

  if (town) {
    topView = false;
    TownCamera();
  } else {
    // The pivot goes first, since the orbit view copies its place from the rig below it.
    MovePivot(spectator ? *ship->object : *ShipControl::GetShipCameraCenter());
    ShipCamera(*ship, spectator);
    // Cleared only here, so a reset asked for during a town view or free flight waits for the next
    // ship view.
    resetLerp = Reset::none;
  }
  if (cubemap) cubemap->SetPosition(object->Position());
}

void CameraMovement::MovePivot(Object& target) {
  const bool reset = resetLerp != Reset::none;
  if (reset) TurnOrbitTo(resetLerp == Reset::intoShipBook ? 270 : 0);
  follow = &target;
  const Vec3 goal = follow->Position() + kUp * (zoom * kPivotHeight);
  if (reset || Time::Scale() < 0.1f) {
    pointsGO->SetPosition(goal);
  } else if (Time::Delta() > 0) {
    // The last stretch is taken faster, so that the pivot settles instead of creeping.
    const float rate = 10 / DistanceSquared(pointsGO->Position(), goal) + 3;
    // At 10 m the rate is 3.1, at 1 m it is 13. At the goal it is infinite and the clamp makes it
    // 1; a delta of zero would give NaN there, hence the test above.
    pointsGO->SetPosition(Lerp(pointsGO->Position(), goal, Clamp(Time::Delta() * rate, 0.1f, 1)));
  }
  pointsGO->SetRotation(Lerp(pointsGO->Rotation(), follow->Rotation(), reset ? 1 : Time::Delta()));
}
