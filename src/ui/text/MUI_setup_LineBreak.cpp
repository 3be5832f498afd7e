#include "ui/text/MUI_setup_LineBreak.h"

#include "engine/render/Text.h"
#include "ui/UI.h"
#include "ui/text/MUI_setup_TextArea.h"
#include "ui/text/TextSize.h"

COMPONENT(MUI_setup_LineBreak,
          FIELDS(wantedWidth, removeLineBreaks, removeSingleLineBreaks, leaveFirstNbreaks, justifyLines,
                 breakLongWords),
          MESSAGES(BreakNow, TextChanged));

void MUI_setup_LineBreak::Update() {
  if (breakLine) BreakNow();
}

void MUI_setup_LineBreak::BreakNow() {
  breakLine = false;
  Wrap();
}

void MUI_setup_LineBreak::Wrap() {
  // Lines are broken at the designed size, however small the last text had to be made.
  auto* area = object->Get<MUI_setup_TextArea>();
  if (area) area->RestoreScale();
  Text& label = object->Require<Text>();
  if (label.text != wrapped) whole = label.text;
  // A text that is too tall for its box is made smaller, and then there is room for longer lines.
  constexpr float kStep = 1.05f, kLongest = 3;
  float length = 1;
  WrapTo(wantedWidth);
  while (area && length < kLongest && area->IsTooTallAt(1 / length)) WrapTo(wantedWidth * (length *= kStep));
  wrapped = label.text;
  if (area) area->TextChanged();
  UI::ContentsChanged(object);
}

void MUI_setup_LineBreak::WrapTo(float lineWidth) {
  Text& label = object->Require<Text>();
  label.text = whole;
  TextSize size(&label);
  const float width = lineWidth * UI::ParentScale(*object).x;
  if (breakLongWords) size.BreakLongWords(width);
  size.FitToWidth(width, removeLineBreaks, removeSingleLineBreaks, leaveFirstNbreaks, justifyLines);
}
