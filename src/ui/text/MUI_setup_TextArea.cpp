/*
 * Measures the text's bounds at the designed scale and sets that scale times one factor for every
 * axis. TextChanged fits at once and starts the countdown by which Update fits once more.
 */
#include "ui/text/MUI_setup_TextArea.h"

#include "engine/render/Text.h"
#include "ui/UI.h"

COMPONENT(MUI_setup_TextArea, FIELDS(W, H, scaleOrg), MESSAGES(Calculate, TextChanged));

namespace {
constexpr int kSettleFrames = 2;
}

void MUI_setup_TextArea::TextChanged() {
  if (!IsEnabled()) return;
  Calculate();
  delay = kSettleFrames;
}

void MUI_setup_TextArea::Update() {
  if (delay >= 0 && delay-- == 0) Calculate();
}

void MUI_setup_TextArea::RestoreScale() {
  if (scaleOrg) object->SetLocalScale(*scaleOrg);
}

bool MUI_setup_TextArea::IsTooTallAt(float scale) const {
  return object->Require<Text>().LocalBounds().Size().y * scaleOrg.value_or(object->LocalScale()).y * scale > H;
}

void MUI_setup_TextArea::Calculate() {
  const Text* label = object->Get<Text>();
  if (!label) return;
  if (!scaleOrg) scaleOrg = object->LocalScale();
  const Vec3 size = label->LocalBounds().Size() * *scaleOrg;
  // A text 1.8 by 1 in a box 0.9 by 1 gets 0.5 on every axis.
  const float shrink = std::min(size.x > W ? W / size.x : 1, size.y > H ? H / size.y : 1);
  object->SetLocalScale(*scaleOrg * shrink);
  UI::ContentsChanged(object);
}
