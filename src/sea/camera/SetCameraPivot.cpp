/*
 * Sets or clears the camera's shared town on enabling; with both flags, clearing wins.
 */
#include "sea/camera/SetCameraPivot.h"

#include "sea/camera/CameraMovement.h"

COMPONENT(SetCameraPivot, FIELDS(town, ship));

void SetCameraPivot::OnEnabled() {
  if (Object* centre = town ? Scene::Find("TownCenter") : nullptr) CameraMovement::town = centre;
  if (ship) CameraMovement::town = nullptr;
}
