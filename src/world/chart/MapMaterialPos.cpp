/*
 * Derives the offsets and scales of both textures from the sheet's local position and scale, so
 * UpdateMaterial has to run again whenever these change.
 */
#include "world/chart/MapMaterialPos.h"

#include "engine/render/Renderer.h"

COMPONENT(MapMaterialPos, FIELDS(pos, mapScale), MESSAGES(UpdateMaterial));

void MapMaterialPos::UpdateMaterial() const {
  constexpr float kGrainTiling = 0.2f;
  const Vec2 reach = object->LocalScale();
  const Vec2 corner = Vec2(object->LocalPosition()) - reach;
  const float texturePerReach = mapScale / 100;
  const Vec2 grain = pos + corner / kGrainTiling;

  Material& material = *object->Require<Renderer>().OwnMaterial();
  material.SetTextureOffset("_MainTex", pos + texturePerReach * corner / 2.0f);
  // A side spans two reaches: with a mapScale of 1.5 and a reach of 10, its 20 units show 0.15 of
  // the texture.
  material.SetTextureScale("_MainTex", texturePerReach * reach);
  material.SetTextureOffset("_MainTex2", {std::fmod(grain.x, 1.0f), std::fmod(grain.y, 1.0f)});
  material.SetTextureScale("_MainTex2", kGrainTiling * reach);
}
