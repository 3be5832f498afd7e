#include "sea/camera/FightView.h"

#include "sea/batteryDirection.h"
#include "sea/camera/CameraMovement.h"
#include "sea/command/ShipControl.h"
#include "ships/Ship.h"

namespace {

/// On the beam the camera looks a little forward of the target, or the ship's own sails would hide it. In degrees.
constexpr float kBeamView = 55;
/// Down on the two rails, from astern and a little from the side.
constexpr float kBoardingView = 14, kBoardingPitch = 34;
constexpr float kBoardingCloseness = 3;
constexpr float kBoardingSidestep = 8;  // Metres at zoom 1.

CameraMovement& Lens() { return CameraMovement::t->Require<CameraMovement>(); }

/// Of the whole orbit: one of its two joints is always straight.
float Pitch() { return Lens().view + Lens().view2; }

float YawOver(batteryDirection guns) {
  switch (guns) {
    case batteryDirection::right: return kBeamView;
    case batteryDirection::left: return -kBeamView;
    case batteryDirection::front: return 0;
    default: return 180;
  }
}

}  // namespace

void FightView::Face(Object& pivot, std::optional<batteryDirection> guns) {
  const float yaw = guns ? YawOver(*guns) : 0;
  // Only a change of side turns the camera, so that the player can look elsewhere meanwhile.
  if (std::abs(DeltaAngle(pivot.LocalEuler().y, yaw)) < 1) return;
  pivot.SetLocalEuler({0, yaw, 0});
  Recentre();
}

void FightView::Recentre() {
  if (!CameraMovement::t) return;
  Object& rotator = *Lens().freeCameraRotator;
  const float turned = rotator.LocalEuler().y;
  rotator.SetLocalEuler(WithY(rotator.LocalEuler(), 0));
  // The rig's pivot takes the turn over, and loses it on its way back.
  Lens().pointsGO->Rotate(0, turned, 0);
}

FightView::Stance FightView::BeginBoarding(const Ship& own, const Ship& enemy) {
  if (!CameraMovement::t) return {};
  const Stance before{Lens().zoom, Pitch(), CameraMovement::IsTopViewOn()};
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
  CameraMovement::TurnOrbitTo(Lens().freeCameraRotator->LocalEuler().y);
  Recentre();
  Lens().SetZoom(before.zoom);
  Lens().TiltOrbit(before.pitch - Pitch());
  if (before.atMasthead) CameraMovement::SwitchTopView();
}
