/*
 * Writes the translation over the text that held the key, so the key is kept in oryginalText.
 * After a change of language, TranslateAll updates these texts before it broadcasts the news.
 */
#include "ui/text/Translate.h"

#include "engine/render/Text.h"
#include "ui/UI.h"
#include "ui/text/Trl.h"

COMPONENT(Translate, FIELDS(oryginalText), MESSAGES(TranslateText, TranslateFromStart, OnPrepareScreenshot));

void Translate::TranslateText() {
  Text* label = object->Get<Text>();
  if (!label) return;
  if (oryginalText.empty()) oryginalText = label->text;
  label->text = Trl::Get(oryginalText);
  UI::TextChanged(*label);
}

void Translate::TranslateFromStart() {
  // Without this the old key would win over the new one in the text.
  oryginalText.clear();
  TranslateText();
}

void Translate::TranslateAll() {
  for (Translate* translate : Scene::FindComponents<Translate>(true)) translate->TranslateText();
  for (Object* root : Scene::Roots()) root->Broadcast("LanguageChanged");
}

void Translate::Verify() const {
  const Text* label = object->Get<Text>();
  UI::VerifyKey(*this, oryginalText.empty() && label ? label->text : oryginalText);
}
