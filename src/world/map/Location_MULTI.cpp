/*
 * Gives a base or town its badge and scale whenever it is enabled, going by its own fields alone.
 */
#include "world/map/Location_MULTI.h"

#include "engine/render/Renderer.h"
#include "world/map/MapIcons.h"

COMPONENT(Location_MULTI, FIELDS(lName, type, party, area));

// OnEnabled has no badge for a mission spot, so such an object removes itself.
void Location_MULTI::OnCreated() {
  if (type == eLoc::mission) object->Destroy();
}

void Location_MULTI::OnEnabled() {
  Renderer& badge = object->Require<Renderer>();
  if (type == eLoc::isBase) badge.SetMaterial(MapIcons::Load(eLocIcon::isBase));
  if (type == eLoc::town) badge.SetMaterial(MapIcons::Load(MapIcons::OfTown(party)));
  object->SetLocalScale(Vec3(MapIcons::kPlaceScale));
}
