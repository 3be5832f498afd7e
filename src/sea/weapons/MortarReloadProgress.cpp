#include "sea/weapons/MortarReloadProgress.h"

COMPONENT(MortarReloadProgress);

void MortarReloadProgress::OnCreated() { r = &object->Require<Renderer>(); }

void MortarReloadProgress::LateUpdate() {
  const Ship* ship = MultiplayerGame::instance ? ShipControl::GetShip() : nullptr;
  const float progress = ship && ship->mortar ? ship->mortar->GetFireProgress() : 1;
  Material& bar = *r->OwnMaterial();
  bar.SetFloat("_ProgressPos", bar.GetTextureOffset().x + progress * bar.GetTextureScale().x);
}
