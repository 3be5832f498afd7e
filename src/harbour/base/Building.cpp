#include "harbour/base/Building.h"

#include "sea/camera/CameraMovement.h"
#include "state/Player.h"

COMPONENT(Building, FIELDS(type, building, place));
COMPONENT(BuildingsManager);

namespace {

/// The camera aims to the right of a building, to keep it clear of the window, and high enough to see over the street
/// in front.
constexpr float kAimBesideMetres = 13;
constexpr float kAimAboveMetres = 10;

}  // namespace

void Building::ShowBuilt(bool built) { SetActive(building, built); }

void Building::Update() {
  const bool watched = CameraMovement::lookAtBuilding == type && CameraMovement::town;
  if (watched) {
    const Vec3 aim = CameraMovement::t->Right() * kAimBesideMetres + kUp * kAimAboveMetres;
    CameraMovement::town->SetPosition(object->Position() + aim);
  }
  SetActive(place, watched && !Player::GetBuildingManifestInThisBase(type));
}

void BuildingsManager::Update() {
  if (Time::Now() < float(time)) return;
  time = TruncateToInt(Time::Now() + 1);
  const auto standing = Player::GetBuildingsInThisBase();
  for (Building* site : object->GetAllInChildren<Building>()) site->ShowBuilt(standing[size_t(site->type)] != nullptr);
}
