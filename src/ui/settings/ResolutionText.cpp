/*
 * Asks ColorSetup for the size each frame, but rewrites the label only when the answer differs
 * from the last.
 */
#include "ui/settings/ResolutionText.h"

#include "engine/render/Text.h"
#include "ui/colour/ColorSetup.h"
#include "ui/text/Trl.h"

COMPONENT(ResolutionText);

void ResolutionText::OnEnabled() {
  // Forgets the last size, so the label is written afresh in the current language.
  prevText.clear();
  Update();
}

void ResolutionText::Update() {
  if (!ColorSetup::instance) return;
  const std::string size = ColorSetup::instance->GetResolutionText();
  if (size == prevText) return;
  prevText = size;
  object->Require<Text>().text = Trl::Get("tResolution") + " " + size;
}
