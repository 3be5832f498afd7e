/*
 * Each time the icon is enabled, it counts the owned ships of its class and sets picture, material
 * and caption to match.
 */
#include "sea/hud/ShipTypeIcon.h"

#include "engine/render/Material.h"
#include "engine/render/Text.h"
#include "models/ships/ShipProfile.h"
#include "state/Player.h"
#include "state/fleet/ShipData.h"
#include "ui/UI.h"

COMPONENT(ShipTypeIcon, FIELDS(type, materialOK, text));

void ShipTypeIcon::OnCreated() {
  r = &object->Require<Renderer>();
  // The material it starts with is the look for a class not owned, so it is kept before OnEnabled
  // can replace it.
  materialNO = r->SharedMaterial();
}

void ShipTypeIcon::OnEnabled() {
  const int owned = Player::CountShipOfType(type);
  ShipProfile::Show(r.get(), ShipData::GetIDByType(type));
  r->SetMaterial(owned > 0 ? materialOK : materialNO);
  UI::SetText(text, ShipData::GetClassName(type) + (owned > 0 ? fmt::format(" x{}", owned) : ""));
}
