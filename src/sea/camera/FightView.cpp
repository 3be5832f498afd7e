#include "sea/camera/FightView.h"

#include "sea/batteryDirection.h"
#include "sea/camera/CameraMovement.h"
#include "sea/command/ShipControl.h"
#include "ships/Ship.h"

namespace {

/// On the beam the camera looks a little forward of the target, or the ship's own sails would hide it. In degrees.
constexpr float kBeamView = 55;
/// Across both decks, from her bow towards the enemy.
constexpr float kBoardingView = 62;
constexpr float kBoardingCloseness = 1.7f;

CameraMovement& Lens() { return CameraMovement::t->Require<CameraMovement>(); }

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

void FightView::BeginBoarding(const Ship& own, const Ship& enemy) {
  if (!CameraMovement::t) return;
  const bool toStarboard = Dot(enemy.object->Position() - own.object->Position(), own.object->Right()) > 0;
  const float heading = own.object->EulerAngles().y + (toStarboard ? kBoardingView : -kBoardingView);
  CameraMovement::TurnOrbitTo(DeltaAngle(ShipControl::GetShipCameraCenter()->EulerAngles().y, heading));
  CameraMovement::FrameShip(own);
  Lens().zoom /= kBoardingCloseness;
  Lens().freeCameraRotator->SetLocalScale(Vec3(Lens().zoom));
}

void FightView::EndBoarding(const Ship& own) {
  CameraMovement::FrameShip(own);
  Recentre();
}
