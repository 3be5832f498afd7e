/*
 * Shortens a label by dropping characters from its end until the rest fits together with the
 * suffix.
 */
#include "ui/text/MUI_cut_TextArea.h"

#include "engine/render/Text.h"

COMPONENT(MUI_cut_TextArea, FIELDS(W, cutSuffix), MESSAGES(Calculate, TextChanged));

std::string MUI_cut_TextArea::Cut(const Text& label, const std::string& line, float room, const std::string& suffix) {
  float width = label.Measure(line);
  if (width <= room) return line;

  // Decoded first, so that a character of several bytes is dropped whole.
  std::u32string kept = Str::Decode(line);
  for (width += label.Measure(suffix); width > room && !kept.empty(); kept.pop_back()) {
    width -= label.Measure(Str::Encode(kept.back()));
  }
  return Str::Encode(kept) + suffix;
}

void MUI_cut_TextArea::Calculate() {
  // A `W` of 0.9 at a scale of 0.5 leaves room for 1.8 label units.
  if (Text* label = object->Get<Text>()) label->text = Cut(*label, label->text, W / object->LocalScale().x, cutSuffix);
}
