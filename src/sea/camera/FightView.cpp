#include "sea/camera/FightView.h"

#include "sea/batteryDirection.h"
#include "sea/camera/CameraMovement.h"
#include "sea/command/ShipControl.h"
#include "ships/Ship.h"
#include "ships/ShipsManager.h"

namespace {

/// Where the guns of each side point, and the view with them: on the beam it keeps a little forward, or the ship's own
/// sails would hide the target. In degrees.
struct Side {
  float guns, view;
};
constexpr Side kSides[] = {{90, 55}, {-90, -55}, {0, 0}, {180, 180}};

/// Down on the two rails, from astern and a little from the side.
constexpr float kBoardingView = 14, kBoardingPitch = 34;
constexpr float kBoardingCloseness = 3;
constexpr float kBoardingSidestep = 8;  // Metres at zoom 1.

CameraMovement& Lens() { return CameraMovement::t->Require<CameraMovement>(); }

/// Of the whole orbit: one of its two joints is always straight.
float Pitch() { return Lens().view + Lens().view2; }
float Yaw() { return Lens().freeCameraRotator->LocalEuler().y; }

/// The rig's pivot takes the turn over, and loses it on its way back.
void TurnTo(float yaw, bool isTurned) {
  Lens().pointsGO->Rotate(0, Yaw() - yaw, 0);
  CameraMovement::TurnOrbitTo(yaw);
  Lens().isTurned = isTurned;
}

}  // namespace

bool FightView::Face(const Ship& own, std::optional<batteryDirection> guns) {
  const Side side = guns ? kSides[size_t(*guns)] : Side{};
  const bool found =
      guns && ShipsManager::FindEnemyBefore(own, own.object->Rotation() * Euler(0, side.guns, 0) * kForward);
  if (CameraMovement::t && !Lens().isTurned && (found || !guns)) TurnTo(side.view, false);
  return found;
}

FightView::Stance FightView::BeginBoarding(const Ship& own, const Ship& enemy) {
  if (!CameraMovement::t) return {};
  const Stance before{Lens().zoom, Pitch(), Yaw(), Lens().isTurned, CameraMovement::IsTopViewOn()};
  if (before.atMasthead) CameraMovement::SwitchTopView();
  const float side = Dot(enemy.object->Position() - own.object->Position(), own.object->Right()) > 0 ? 1.0f : -1.0f;
  const float heading = own.object->EulerAngles().y + side * kBoardingView;
  CameraMovement::TurnOrbitTo(DeltaAngle(ShipControl::GetShipCameraCenter()->EulerAngles().y, heading),
                              side * kBoardingSidestep);
  CameraMovement::FrameShip(own, kBoardingCloseness);
  Lens().TiltOrbit(kBoardingPitch - Pitch());
  return before;
}

void FightView::EndBoarding(Stance before) {
  if (!CameraMovement::t) return;
  TurnTo(before.yaw, before.isTurned);
  Lens().SetZoom(before.zoom);
  Lens().TiltOrbit(before.pitch - Pitch());
  if (before.atMasthead) CameraMovement::SwitchTopView();
}
