#include "harbour/base/Building.h"

#include "sea/camera/CameraMovement.h"
#include "state/Player.h"

COMPONENT(Building, FIELDS(type, building, place));
COMPONENT(BuildingsManager);

void Building::ShowBuilt(bool built) { SetActive(building, built); }

void Building::Update() {
  const bool watched = CameraMovement::lookAtBuilding == type && CameraMovement::town;
  if (watched) CameraMovement::town->SetPosition(object->Position());
  SetActive(place, watched && !Player::GetBuildingManifestInThisBase(type));
}

void BuildingsManager::Update() {
  if (Time::Now() < float(time)) return;
  time = TruncateToInt(Time::Now() + 1);
  const auto standing = Player::GetBuildingsInThisBase();
  for (Building* site : object->GetAllInChildren<Building>()) site->ShowBuilt(standing[size_t(site->type)] != nullptr);
}
