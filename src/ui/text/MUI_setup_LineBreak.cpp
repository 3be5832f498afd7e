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
  TextSize size(&object->Require<Text>());
  const float width = wantedWidth * UI::ParentScale(*object).x;
  if (breakLongWords) size.BreakLongWords(width);
  size.FitToWidth(width, removeLineBreaks, removeSingleLineBreaks, leaveFirstNbreaks, justifyLines);
  if (area) area->TextChanged();
  UI::ContentsChanged(object);
}
