#include "ui/text/MUI_cut_TextArea.h"

#include "engine/render/Text.h"

COMPONENT(MUI_cut_TextArea, FIELDS(W, cutSuffix), MESSAGES(Calculate, TextChanged));

void MUI_cut_TextArea::Calculate() {
  Text* label = object->Get<Text>();
  if (!label) return;
  const float room = W / object->LocalScale().x;
  float width = label->Measure(label->text);
  if (width <= room) return;

  std::u32string kept = Str::Decode(label->text);
  for (width += label->Measure(cutSuffix); width > room && !kept.empty(); kept.pop_back()) {
    width -= label->Measure(Str::Encode(kept.back()));
  }
  label->text = Str::Encode(kept) + cutSuffix;
}
