/*
 * Builds a line of orders for each spawned ship, one frame after the screen is enabled. An order
 * for the whole fleet is handed to every line, which decides for itself whether to take it. The
 * camera stays still until ShipList::OnDisabled frees it.
 */
#include "harbour/fleet/Ship_UI_AI_Control.h"

#include "harbour/fleet/Ship_UI_AI_ShipLine.h"
#include "sea/camera/CameraMovement.h"
#include "ships/Ship.h"
#include "state/Player.h"

COMPONENT(Ship_UI_AI_Control, FIELDS(height, linePrefab), MESSAGES(SetAIType, SetAmmo));

void Ship_UI_AI_Control::OnEnabled() {
  CameraMovement::moveEnabled = false;
  StartTask(BuildList());
}

Task Ship_UI_AI_Control::BuildList() {
  co_await NextFrame();
  for (const Ship* ship : Player::GetSpawnedShipsInThisArea())
    AddLine()->Require<Ship_UI_AI_ShipLine>().Init(ship->manifest);
}

void Ship_UI_AI_Control::SetAIType(int i) {
  for (Object* row : line) row->Require<Ship_UI_AI_ShipLine>().SetAIType(i);
}

void Ship_UI_AI_Control::SetAmmo(int i) {
  for (Object* row : line) row->Require<Ship_UI_AI_ShipLine>().SetAmmo(i);
}
