/*
 * Passes the mortar's reload progress to the bar's material once a frame; without a match, a ship
 * or a mortar it counts as 1.
 */
#include "sea/weapons/MortarReloadProgress.h"

#include "engine/render/Renderer.h"
#include "match/MultiplayerGame.h"
#include "sea/command/ShipControl.h"
#include "sea/weapons/Mortar.h"
#include "ships/Ship.h"

COMPONENT(MortarReloadProgress);

void MortarReloadProgress::OnCreated() { r = &object->Require<Renderer>(); }

void MortarReloadProgress::LateUpdate() {
  const Ship* ship = MultiplayerGame::instance ? ShipControl::GetShip() : nullptr;
  const float progress = ship && ship->mortar ? ship->mortar->GetFireProgress() : 1;
  Material& bar = *r->OwnMaterial();
  // Progress is mapped onto the texture's own section: with offset 0.5 and scale 0.25, half loaded
  // gives 0.625.
  bar.SetFloat("_ProgressPos", bar.GetTextureOffset().x + progress * bar.GetTextureScale().x);
}
