/*
 * Sends Click to the first marked button in the form whose click effect is enabled or absent, and
 * returns what Send reports.
 */
#include "ui/buttons/MUI_sendButton.h"

#include "ui/buttons/MUI_click_Effect.h"

COMPONENT(MUI_sendButton);

bool MUI_sendButton::PressIn(const Object& form) {
  for (const MUI_sendButton* button : form.GetAllInChildren<MUI_sendButton>()) {
    const auto* effect = button->object->Get<MUI_click_Effect>();
    if (!effect || effect->IsEnabled()) return button->object->Send("Click");
  }
  return false;
}
