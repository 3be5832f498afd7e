/*
 * Adapts objects to the current language or to a keyboard, and lets a button store a language. The
 * display condition is checked at creation if the object may be destroyed, and again whenever it
 * is enabled. Pictures are chosen once, at the start, by the language code that ends their names.
 */
#include "ui/text/LanguageComponents.h"

#include "engine/render/Renderer.h"
#include "engine/render/Texture.h"
#include "engine/services/Prefs.h"
#include "frame/config/GameConfig.h"
#include "frame/platform/Platform.h"
#include "ui/text/Trl.h"

COMPONENT(ShowLanguageCondition, FIELDS(showForLanguage, reverseShowCondition, destroyIfNotShow));
COMPONENT(ChangedTexture,
          FIELDS(localizedTextures, localizedMaterials, keyboardAvailableTexture, keyboardAvailableMaterial));
COMPONENT(ForceLanguage, FIELDS(language), MESSAGES(Force));

namespace {

bool IsCurrentLanguage(std::string_view code) { return Str::EqualsIgnoreCase(code, Trl::GetLanguage()); }

const std::string* FindForLanguage(const std::vector<std::string>& names) {
  for (const std::string& name : names) {
    // "logo_RU" is compared by "RU". A name without an underscore is compared whole, as `npos` + 1
    // wraps to 0.
    if (IsCurrentLanguage(name.substr(name.rfind('_') + 1))) return &name;
  }
  return nullptr;
}

}  // namespace

void ShowLanguageCondition::OnCreated() {
  if (destroyIfNotShow) UpdateShow(true);
}

void ShowLanguageCondition::UpdateShow(bool atCreation) {
  // The flag inverts the match: with RU listed and EN current, the object shows only if
  // `reverseShowCondition` is set. An empty list matches no language.
  const bool shown = std::ranges::any_of(showForLanguage, IsCurrentLanguage) != reverseShowCondition;
  if (!shown && destroyIfNotShow) return object->Destroy();
  // Hiding is left to `OnEnabled`; at creation the object is either destroyed or left alone.
  if (!atCreation) EnableCollidersAndRenderers(shown);
}

void ChangedTexture::Start() {
  Renderer& renderer = object->Require<Renderer>();
  // The first case that applies wins: keyboard before language, and texture before material within
  // each.
  if (keyboardAvailableTexture && Platform::keyboardAvailable()) {
    renderer.OwnMaterial()->SetTexture("_MainTex", keyboardAvailableTexture);
  } else if (keyboardAvailableMaterial && Platform::keyboardAvailable()) {
    renderer.SetMaterial(keyboardAvailableMaterial);
  } else if (const std::string* texture = FindForLanguage(localizedTextures)) {
    renderer.OwnMaterial()->SetTexture("_MainTex", Texture::Load(*texture));
  } else if (const std::string* material = FindForLanguage(localizedMaterials)) {
    renderer.SetMaterial(Material::Load(*material));
  }
}

void ChangedTexture::Verify() const {
  // Tries the names for all languages, not just the current one, so a missing picture is reported
  // whichever language is running.
  for (const std::string& name : localizedTextures) {
    if (!Texture::Load(name)) ReportProblem("there is no texture \"" + name + "\"");
  }
  for (const std::string& name : localizedMaterials) {
    if (!Material::Load(name)) ReportProblem("there is no material \"" + name + "\"");
  }
}

void ForceLanguage::Force() const {
  Prefs::SetString(GameConfig::languagePlayerProfileKey, language);
  Prefs::Save();
}
