/*
 * Shows or hides the info line, with colour and icon following the warning state.
 */
#include "cloud/screens/CloudSave_InfoMessage.h"

#include "engine/render/Text.h"
#include "ui/UI.h"

COMPONENT(CloudSave_InfoMessage, FIELDS(text, warningIcon, textColorInfo, textColorWarning));

void CloudSave_InfoMessage::ShowText(const std::string& txt, bool warning) {
  shown = txt;
  isWarning = warning && !txt.empty();
  object->SetActive(!txt.empty());
  text->color = isWarning ? textColorWarning : textColorInfo;
  UI::SetText(text, txt);
  SetActive(warningIcon, isWarning);
  // Sent last, so that the icon is placed against the new text.
  if (warningIcon) warningIcon->Send("AdjustToText");
}
