/*
 * Checks the language on every update and, when the wanted picture changes, sets it for both
 * texture properties of the object's own material; OnCreated keeps the original texture for the
 * way back and turns the component off where Platform::inappsForGold is false.
 */
#include "ui/colour/ReplaceTextureForInappsForGoldCH.h"

#include "engine/render/Renderer.h"
#include "engine/render/Texture.h"
#include "frame/platform/Platform.h"
#include "ui/text/Trl.h"

COMPONENT(ReplaceTextureForInappsForGoldCH, FIELDS(texCH));

void ReplaceTextureForInappsForGoldCH::OnCreated() {
  texOrg = object->Require<Renderer>().SharedMaterial()->GetTexture();
  if (!Platform::inappsForGold) Enable(false);
}

void ReplaceTextureForInappsForGoldCH::Update() {
  const std::string language = Trl::GetCurrentLanguageCode();
  const bool wantsOrg = language != "CH" && language != "ZH";
  if (wantsOrg == currentOrg) return;
  currentOrg = wantsOrg;
  Material& material = *object->Require<Renderer>().OwnMaterial();
  for (const char* property : {"_MainTex", "_AlphaTex"}) material.SetTexture(property, currentOrg ? texOrg : texCH);
}
